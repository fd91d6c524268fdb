/*
 * Holds `SmoothLine` to its promise on uneven points, with a steep rise, a flat stretch and a
 * fall, where a plain spline could swing past its neighbours.
 */
import { expect, test } from 'vitest'
import { SmoothLine } from './SmoothLine'

const lineOf = (...values: [x: number, y: number][]) => new SmoothLine(values.map(([x, y]) => ({ x, y })))

test('a line turns only at its points, and passes through all of them', () => {
  const points: [number, number][] = [
    [0, 3],
    [1, 3.1],
    [1.2, 9],
    [3, 9],
    [3.5, -2],
    [8, -1],
  ]
  const line = lineOf(...points)
  for (const [x, y] of points) expect(line.at(x)).toBeCloseTo(y)
  for (let x = 0; x < 8; x += 0.01) {
    // As x runs from 0 to below 8, a point to its right is always found, and i is at least 1. At x
    // = 2, both bounds are 9.
    const i = points.findIndex(point => point[0] > x)
    const [low, high] = [points[i - 1]![1], points[i]![1]].sort((a, b) => a - b)
    expect(line.at(x)).toBeGreaterThanOrEqual(low! - 1e-9)
    expect(line.at(x)).toBeLessThanOrEqual(high! + 1e-9)
  }
  expect(line.path).toMatch(/^M0.00,3.00C.* 8.00,-1.00$/)
})

test('nothing can be read off beyond its ends, nor off a line without length', () => {
  expect([-0.1, 2.1].map(x => lineOf([0, 1], [2, 5]).at(x))).toEqual([undefined, undefined])
  expect([lineOf([0, 1]).at(0), lineOf().at(0), lineOf().path]).toEqual([undefined, undefined, ''])
})

/*
 * Checks where the points of a route land in a picture of 100 by 50.
 */
import { expect, test } from 'vitest'
import { placeRoute } from './placeRoute'

const rounded = (points: { lat: number; lng: number }[]) =>
  placeRoute(points, 100, 50).map(({ x, y }) => [Math.round(x), Math.round(y)])

test('a route fills the picture with north up', () => {
  const route = [
    { lat: 24.4, lng: 118 },
    { lat: 24.5, lng: 118.2 },
    { lat: 24.45, lng: 118.1 },
  ]
  expect(rounded(route)).toEqual([
    [8, 40],
    [92, 9],
    [50, 25],
  ])
})

test('a route that stays in place lies in the lower left corner', () => {
  // Both spans are 0 and are raised to leastSpan, so the division gives 0, not NaN.
  const place = { lat: 24.4, lng: 118 }
  expect(rounded([place, place])).toEqual([
    [8, 40],
    [8, 40],
  ])
})

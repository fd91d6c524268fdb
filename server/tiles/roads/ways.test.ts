/*
 * Looks for loose ends in `roads`: each end of a line must come within `near` units of another
 * road, a district, a town or a harbour. Ends are turned from degrees into plane units before
 * measuring.
 */
import { expect, test } from 'vitest'
import { districts } from '../../world/geography/districts'
import { landmarks, roads } from '../../world/geography/landmarks'
import { type Point, toPlane } from '../frame'

type Line = [number, number][]

const near = 30
const onPlane = ([lng, lat]: [number, number]) => toPlane(lng, lat)

/** Where the roads of the country round about begin, and the boats. */
const nodes = [
  ...districts.map(({ position }) => position),
  ...landmarks.filter(({ kind }) => kind === 'town' || kind === 'harbour').map(({ position }) => position),
].map(({ lng, lat }) => toPlane(lng, lat))

function distanceToLine(point: Point, line: Line): number {
  const points = line.map(onPlane)
  const distances = points.slice(1).map((b, i) => {
    const a = points[i]!
    const [dx, dy] = [b.x - a.x, b.y - a.y]
    // The point's place along the segment, 0 at a and 1 at b. Clamped below, so that 1.4 counts as
    // b itself.
    const along = ((point.x - a.x) * dx + (point.y - a.y) * dy) / (dx * dx + dy * dy)
    const t = Math.min(1, Math.max(0, along))
    return Math.hypot(a.x + dx * t - point.x, a.y + dy * t - point.y)
  })
  return Math.min(...distances)
}

test('every road leads to another one, a town or a harbour', () => {
  const isLoose = (end: [number, number], own: Line) => {
    const point = onPlane(end)
    // Compared by identity, since a road lies at distance 0 from its own ends and would meet
    // itself.
    const meets = roads.some(({ line }) => line !== own && distanceToLine(point, line) < near)
    return !meets && !nodes.some(({ x, y }) => Math.hypot(x - point.x, y - point.y) < near)
  }
  const loose = roads.flatMap(({ name, line }) =>
    [line[0]!, line.at(-1)!].filter(end => isLoose(end, line)).map(end => `${name} ${end}`),
  )
  expect(loose).toEqual([])
})

import { clamp } from '../base/numbers'

/** Of a line in a plane, or of degrees where they are few. */
type Point = readonly number[]

/** Leaves out points that lie no farther than `tolerance` from the line between those that stay. */
export function simplifyLine<P extends Point>(line: readonly P[], tolerance: number): P[] {
  const kept = new Uint8Array(line.length)
  kept[0] = kept[line.length - 1] = 1
  const spans: [number, number][] = [[0, line.length - 1]]
  for (let span = spans.pop(); span; span = spans.pop()) {
    const [start, end] = span
    let farthest = start
    let most = tolerance
    for (let index = start + 1; index < end; index++) {
      const distance = distanceToSegment(line[index]!, line[start]!, line[end]!)
      if (distance <= most) continue
      most = distance
      farthest = index
    }
    if (farthest === start) continue
    kept[farthest] = 1
    spans.push([start, farthest], [farthest, end])
  }
  return line.filter((_, index) => kept[index])
}

/** Whether a closed line runs round a point: it then crosses the way to the east an odd number of times. */
export function surrounds(ring: readonly Point[], [x = 0, y = 0]: Point): boolean {
  let inside = false
  for (let index = 1; index < ring.length; index++) {
    const [[ax = 0, ay = 0], [bx = 0, by = 0]] = [ring[index - 1]!, ring[index]!]
    if (ay > y !== by > y && x < ax + ((y - ay) / (by - ay)) * (bx - ax)) inside = !inside
  }
  return inside
}

export function distanceToSegment(point: Point, from: Point, to: Point) {
  const along = wayAlongSegment(point, from, to)
  const [[x = 0, y = 0], [ax = 0, ay = 0], [bx = 0, by = 0]] = [point, from, to]
  return Math.hypot(x - ax - along * (bx - ax), y - ay - along * (by - ay))
}

/** How far along a segment, from 0 to 1, it comes closest to a point. */
export function wayAlongSegment(
  [x = 0, y = 0]: Point,
  [ax = 0, ay = 0]: Point,
  [bx = 0, by = 0]: Point,
): number {
  const dx = bx - ax
  const dy = by - ay
  const length = dx * dx + dy * dy
  return length === 0 ? 0 : clamp(((x - ax) * dx + (y - ay) * dy) / length, 0, 1)
}

import { clamp } from '../../../src/common/numbers'

type Position = [lng: number, lat: number]

/** Leaves out points that lie closer than `tolerance` degrees to the line between those that stay. */
export function simplifyLine(line: Position[], tolerance: number): Position[] {
  if (line.length < 3) return line
  const keep = new Uint8Array(line.length)
  keep[0] = keep[line.length - 1] = 1
  const open: [number, number][] = [[0, line.length - 1]]
  for (let span = open.pop(); span; span = open.pop()) {
    const [first, last] = span
    let farthest = first
    let distance = tolerance
    for (let i = first + 1; i < last; i++) {
      const away = distanceTo(line[i]!, line[first]!, line[last]!)
      if (away > distance) [farthest, distance] = [i, away]
    }
    if (farthest === first) continue
    keep[farthest] = 1
    open.push([first, farthest], [farthest, last])
  }
  return line.filter((_, i) => keep[i])
}

/** A ring stays closed and keeps an inside; one that is too small to see is gone. */
export function simplifyRing(ring: Position[], tolerance: number): Position[] | undefined {
  const half = Math.floor(ring.length / 2)
  const simple = [
    ...simplifyLine(ring.slice(0, half + 1), tolerance),
    ...simplifyLine(ring.slice(half), tolerance).slice(1),
  ]
  return simple.length >= 4 ? simple : undefined
}

export function distanceTo([x, y]: Position, [x1, y1]: Position, [x2, y2]: Position): number {
  const [dx, dy] = [x2 - x1, y2 - y1]
  const length = dx * dx + dy * dy
  const t = length === 0 ? 0 : clamp(((x - x1) * dx + (y - y1) * dy) / length, 0, 1)
  return Math.hypot(x - x1 - t * dx, y - y1 - t * dy)
}

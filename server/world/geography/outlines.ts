import { type Wgs84, wgs84 } from '../../../src/base/coordinates'
import { distanceToSegment, surrounds, wayAlongSegment } from '../../../src/shared/lines'

type Line = readonly [lng: number, lat: number][]

interface Extent {
  west: number
  south: number
  east: number
  north: number
}

const extents = new WeakMap<Line, Extent>()

/** How far a line reaches, measured once. */
export function extentOf(line: Line): Extent {
  const known = extents.get(line)
  if (known) return known
  const lngs = line.map(([lng]) => lng)
  const lats = line.map(([, lat]) => lat)
  const extent = {
    west: Math.min(...lngs),
    east: Math.max(...lngs),
    south: Math.min(...lats),
    north: Math.max(...lats),
  }
  extents.set(line, extent)
  return extent
}

/** Whether a closed line runs round a point. */
export function isInside(ring: Line, lng: number, lat: number): boolean {
  const { west, south, east, north } = extentOf(ring)
  const isNear = lng >= west && lng <= east && lat >= south && lat <= north
  return isNear && surrounds(ring, [lng, lat])
}

/** Whether an area covers a place; rings within the first one are islands or holes. */
export const covers = (rings: readonly Line[], { lat, lng }: Wgs84): boolean =>
  rings.filter(ring => isInside(ring, lng, lat)).length % 2 === 1

/** Where any of these lines comes closest to a place. */
export function closestOn(lines: readonly Line[], { lat, lng }: Wgs84): Wgs84 {
  const shrink = Math.cos((lat * Math.PI) / 180)
  const flat = ([x, y]: Line[number]): [number, number] => [(x - lng) * shrink, y - lat]
  let [closest, least] = [wgs84(lat, lng), Number.POSITIVE_INFINITY]
  for (const line of lines) {
    for (let i = 1; i < line.length; i++) {
      const [from, to] = [line[i - 1]!, line[i]!]
      const along = wayAlongSegment([0, 0], flat(from), flat(to))
      const at: Line[number] = [from[0] + along * (to[0] - from[0]), from[1] + along * (to[1] - from[1])]
      const distance = Math.hypot(...flat(at))
      if (distance < least) [closest, least] = [wgs84(at[1], at[0]), distance]
    }
  }
  return closest
}

/** Degrees of latitude in a metre. */
const metre = 1 / 111_000

/**
 * Metres from a place to a line. One that keeps farther off than `most` need not be measured and counts as endless,
 * as do steps of more than `longestStep` degrees.
 */
export function metresToLine(
  { lat, lng }: Wgs84,
  line: Line,
  most: number,
  longestStep = Number.POSITIVE_INFINITY,
): number {
  const { west, south, east, north } = extentOf(line)
  const reach = most * metre
  if (lng < west - 2 * reach || lng > east + 2 * reach || lat < south - reach || lat > north + reach)
    return Number.POSITIVE_INFINITY
  const shrink = Math.cos((lat * Math.PI) / 180)
  const flat = ([x, y]: Line[number]): [number, number] => [(x - lng) * shrink, y - lat]
  let least = Number.POSITIVE_INFINITY
  for (let i = 1; i < line.length; i++) {
    const [from, to] = [line[i - 1]!, line[i]!]
    if (Math.abs(to[0] - from[0]) + Math.abs(to[1] - from[1]) > longestStep) continue
    least = Math.min(least, distanceToSegment([0, 0], flat(from), flat(to)))
  }
  return least / metre
}

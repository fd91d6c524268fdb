import type { FeatureCollection, MultiPolygon, Polygon, Position } from 'geojson'
import { toPlane } from '../frame'

/** A closed line on the plane, x and y in turn. */
export type Ring = number[]

export interface Box {
  west: number
  north: number
  east: number
  south: number
}

/** All run the same way round, and their holes the other way: so areas that overlap have no hole there. */
export function ringsOf(collection: FeatureCollection<Polygon | MultiPolygon>): Ring[] {
  return collection.features.flatMap(({ geometry }) =>
    (geometry.type === 'Polygon' ? [geometry.coordinates] : geometry.coordinates).flatMap(polygon =>
      polygon.map((line, i) => toRing(runsEastwards(line) === (i === 0) ? line : line.toReversed())),
    ),
  )
}

/** Along its south. */
const runsEastwards = (line: Position[]) =>
  line.reduce((sum, [x, y], i) => {
    const [nextX, nextY] = line[(i + 1) % line.length]!
    return sum + x! * nextY! - nextX! * y!
  }, 0) > 0

/** From longitudes and latitudes. */
export function toRing(positions: Position[]): Ring {
  const ring: Ring = []
  for (const [lng, lat] of positions) {
    const { x, y } = toPlane(lng!, lat!)
    ring.push(x, y)
  }
  return ring
}

/** Without points that lie closer to the one before than a view can show. */
export function thinned(ring: Ring, least: number): Ring {
  const out: Ring = [ring[0]!, ring[1]!]
  for (let i = 2; i < ring.length; i += 2) {
    const [x, y] = [ring[i]!, ring[i + 1]!]
    const away = Math.abs(x - out[out.length - 2]!) + Math.abs(y - out[out.length - 1]!)
    if (away > least) out.push(x, y)
  }
  return out
}

/** What of the rings lies in the box. */
export function clipRings(rings: Ring[], { west, north, east, south }: Box): Ring[] {
  return rings.flatMap(ring => {
    const [first, last] = [bounds(ring, 0), bounds(ring, 1)]
    if (first.max < west || first.min > east || last.max < north || last.min > south) return []
    let rest = ring
    if (first.min < west) rest = cutAt(rest, 0, west, 1)
    if (first.max > east) rest = cutAt(rest, 0, east, -1)
    if (last.min < north) rest = cutAt(rest, 1, north, 1)
    if (last.max > south) rest = cutAt(rest, 1, south, -1)
    return rest.length >= 6 ? [rest] : []
  })
}

/** What of the rings lies outside the box. */
export function clipAround(rings: Ring[], { west, north, east, south }: Box): Ring[] {
  const far = Number.POSITIVE_INFINITY
  return [
    ...clipRings(rings, { west: -far, north: -far, east: far, south: north }),
    ...clipRings(rings, { west: -far, north: south, east: far, south: far }),
    ...clipRings(rings, { west: -far, north, east: west, south }),
    ...clipRings(rings, { west: east, north, east: far, south }),
  ]
}

function bounds(ring: Ring, axis: 0 | 1) {
  let min = Number.POSITIVE_INFINITY
  let max = Number.NEGATIVE_INFINITY
  for (let i = axis; i < ring.length; i += 2) {
    const value = ring[i]!
    if (value < min) min = value
    if (value > max) max = value
  }
  return { min, max }
}

/** The part of a ring beyond a line across an axis: towards greater values with `side` 1, smaller ones with -1. */
function cutAt(ring: Ring, axis: 0 | 1, line: number, side: 1 | -1): Ring {
  const out: Ring = []
  for (let i = 0; i < ring.length; i += 2) {
    const next = (i + 2) % ring.length
    const from = (ring[i + axis]! - line) * side
    const to = (ring[next + axis]! - line) * side
    if (from >= 0) out.push(ring[i]!, ring[i + 1]!)
    if (from >= 0 !== to >= 0) {
      const t = from / (from - to)
      out.push(ring[i]! + (ring[next]! - ring[i]!) * t, ring[i + 1]! + (ring[next + 1]! - ring[i + 1]!) * t)
    }
  }
  return out
}

import type { Path2D } from '@napi-rs/canvas'
import { wgs84 } from '../../../src/base/coordinates'
import { citiesOfDistricts } from '../../world/geography/cities'
import { districts } from '../../world/geography/districts'
import { landmarks, roads } from '../../world/geography/landmarks'
import { covers } from '../../world/geography/outlines'
import { lakes } from '../../world/geography/waters'
import { type Point, type TileFrame, toDegrees, toPlane } from '../frame'
import { landShare } from '../ground/surroundings'
import { chance } from '../noise'

export interface Way {
  name?: string
  kind: 'road' | 'bridge' | 'tunnel' | 'causeway'
  /** 1 is a motorway, 4 a street. */
  rank: number
  points: Point[]
  west: number
  north: number
  east: number
  south: number
}

/** Drawn by hand; the made-up country roads end before they reach it. */
const island = { ...toPlane(118.125, 24.495), reach: 9000 }

export const waysOn = ({ origin, width }: TileFrame, reach: number) =>
  ways.filter(
    ({ west, north, east, south }) =>
      west < origin.x + width + reach &&
      east > origin.x - reach &&
      north < origin.y + width + reach &&
      south > origin.y - reach,
  )

/** The lines of those ways that are wanted, in pixels of the tile. */
export const lineOf = (frame: TileFrame, ways: Way[], isWanted: (way: Way) => boolean): Path2D =>
  frame.pathOf(ways.filter(isWanted).map(({ points }) => points))

function way(kind: Way['kind'], rank: number, points: Point[], name?: string): Way {
  return { ...(name && { name }), kind, rank, points, ...boundsOf(points, 0) }
}

/** A road of which only the ends are known until a tile needs the rest. */
function windingWay(rank: number, [a, b]: [Point, Point]): Way {
  let points: Point[] | undefined
  return {
    kind: 'road',
    rank,
    get points() {
      points ??= winding(a, b)
      return points
    },
    ...boundsOf([a, b], distance(a, b) * 0.2),
  }
}

function boundsOf(points: Point[], margin: number) {
  const xs = points.map(point => point.x)
  const ys = points.map(point => point.y)
  return {
    west: Math.min(...xs) - margin,
    north: Math.min(...ys) - margin,
    east: Math.max(...xs) + margin,
    south: Math.max(...ys) + margin,
  }
}

function countryRoads(): Way[] {
  const seats = districts.map(({ position }) => toPlane(position.lng, position.lat))
  const towns = landmarks
    .filter(({ kind }) => kind === 'town' || kind === 'city')
    .map(({ position }) => toPlane(position.lng, position.lat))
  const cities = citiesOfDistricts.map(({ position }) => toPlane(position.lng, position.lat))
  return [
    ...neighbours(cities).map(ends => windingWay(1, ends)),
    ...neighbours([...seats, ...towns]).map(ends => windingWay(3, ends)),
  ]
}

const farthest = 400000
const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)

/** Pairs of places with no third one between them, over land and outside the island. */
function neighbours(places: Point[]): [Point, Point][] {
  const sorted = places.filter(place => !onIsland(place)).sort((a, b) => a.x - b.x)
  return sorted.flatMap((a, i) => {
    const near = nearestOf(sorted, i).filter(b => !crossesLake(a, b))
    return near
      .filter(b => b.x > a.x || (b.x === a.x && b.y > a.y))
      .filter(
        b => !near.some(c => c !== b && distance(a, c) < distance(a, b) && distance(c, b) < distance(a, b)),
      )
      .filter(b => isOverLand(a, b))
      .map((b): [Point, Point] => [a, b])
  })
}

/** The nine nearest to one of the places, which are sorted from west to east. */
function nearestOf(sorted: Point[], index: number): Point[] {
  const place = sorted[index]!
  const found: { point: Point; away: number }[] = []
  let limit = farthest
  const look = (from: number, step: 1 | -1) => {
    for (let i = from; sorted[i] && Math.abs(sorted[i]!.x - place.x) <= limit; i += step) {
      const point = sorted[i]!
      const away = distance(place, point)
      // Two records of one town are no neighbours.
      if (away <= 800 || away >= limit) continue
      found.push({ point, away })
      found.sort((a, b) => a.away - b.away).splice(9)
      if (found.length === 9) limit = found[8]!.away
    }
  }
  look(index + 1, 1)
  look(index - 1, -1)
  return found.map(({ point }) => point)
}

function onIsland(point: Point): boolean {
  return distance(point, island) < island.reach
}

function isOverLand(a: Point, b: Point): boolean {
  const steps = 16
  return Array.from({ length: steps - 1 }, (_, i) => (i + 1) / steps).every(
    t => landShare(a.x + (b.x - a.x) * t, a.y + (b.y - a.y) * t) > 0.35,
  )
}

/** Square kilometres of a lake that a road goes round. */
const greatLake = 50
/** Units of open water that a bridge still spans. */
const longestBridge = 2500

const greatLakes = lakes
  .filter(({ areaKm2 }) => areaKm2 >= greatLake)
  .map(({ rings }) => {
    const corners = rings[0]!.map(([lng, lat]) => toPlane(lng, lat))
    return { rings, ...boundsOf(corners, 0) }
  })

function crossesLake(a: Point, b: Point): boolean {
  const { west, north, east, south } = boundsOf([a, b], distance(a, b) * 0.2)
  const near = greatLakes.filter(
    lake => lake.west < east && lake.east > west && lake.north < south && lake.south > north,
  )
  if (near.length === 0) return false
  const isWet = (point: Point) => {
    const { lng, lat } = toDegrees(point)
    return near.some(({ rings }) => covers(rings, wgs84(lat, lng)))
  }
  return winding(a, b, longestBridge).some((point, i, way) => i > 0 && isWet(point) && isWet(way[i - 1]!))
}

/** Half-way points moved aside again and again, as valleys and hills would have it. */
function winding(a: Point, b: Point, longest = 900): Point[] {
  const length = Math.hypot(b.x - a.x, b.y - a.y)
  if (length < longest) return [a, b]
  const aside = (chance(Math.round(a.x + b.x), Math.round(a.y + b.y), 71) - 0.5) * 0.22
  const middle = {
    x: (a.x + b.x) / 2 + (b.y - a.y) * aside,
    y: (a.y + b.y) / 2 - (b.x - a.x) * aside,
  }
  return [...winding(a, middle, longest), ...winding(middle, b, longest).slice(1)]
}

/** The roads of the sample world: real ones round 厦门, elsewhere the likely ones between neighbouring towns. */
export const ways: Way[] = [
  ...roads.map(({ name, kind, rank, line }) =>
    way(
      kind,
      rank,
      line.map(([lng, lat]) => toPlane(lng, lat)),
      name,
    ),
  ),
  ...countryRoads(),
].sort((a, b) => b.rank - a.rank)

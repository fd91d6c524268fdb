import { LRUCache } from 'lru-cache'
import { type Wgs84, wgs84 } from '../../../src/base/coordinates'
import { allCoasts, isOnSea } from './land'
import { extentOf, metresToLine } from './outlines'

/** Degrees of latitude in a metre. */
const metre = 1 / 111_000

/** Metres of open water over which wind and swell build up the waves that wash people off a shore. */
const open = 15_000

/** Waves come round land that ends so near, and the map draws shores up to some hundred metres beside their places. */
const nearby = 2000

/** Degrees from one direction to the next in which one looks out. */
const step = 5

/** A bay lets in the open sea over fewer degrees. */
const wide = 60

/** Reckons once for all positions that are alike on a grid with so many points in a degree. */
function onGrid<T extends object>(points: number, reckon: (at: Wgs84) => T) {
  const known = new LRUCache<string, T>({ max: 10_000 })
  return ({ lat, lng }: Wgs84): T => {
    const at = wgs84(Math.round(lat * points) / points, Math.round(lng * points) / points)
    const key = `${at.lat},${at.lng}`
    const found = known.get(key) ?? reckon(at)
    known.set(key, found)
    return found
  }
}

/** Some hundred metres apart. */
const fine = 500

const openness = onGrid(fine, at => ({ degrees: opennessAt(at) }))

/** Whether a place lies by the open sea, and not in a bay or inland. */
export const isByOpenSea = (at: Wgs84) => openness(at).degrees >= wide

/** Metres from the sea within which whoever fishes means its fish. */
const bySea = 1000

const coastal = onGrid(fine, at => ({
  isThere: isOnSea(at) || allCoasts().some(line => metresToLine(at, line, bySea, longestSegment) < bySea),
}))

/** Whether a place lies by the sea. In a river's mouth both are there, and whoever asks decides which goes first. */
export const isByTheSea = (at: Wgs84) => coastal(at).isThere

type Point = readonly [x: number, y: number]

/** Over how many degrees there is nothing but sea for so far. */
function opennessAt(at: Wgs84): number {
  if (!nearestSea(at)) return 0
  const reach = open * metre
  const shrink = Math.cos((at.lat * Math.PI) / 180)
  const coast = allCoasts()
    .filter(line => {
      const { west, south, east, north } = extentOf(line)
      const [above, beside] = [
        Math.max(south - at.lat, at.lat - north),
        Math.max(west - at.lng, at.lng - east),
      ]
      return above < reach && beside * shrink < reach
    })
    .map(line => line.map(([lng, lat]): Point => [(lng - at.lng) * shrink, lat - at.lat]))
  if (coast.length === 0) return isOnSea(at) ? 360 : 0
  const isOpen = (angle: number) => {
    const [x, y] = [Math.sin(angle), Math.cos(angle)]
    const isFree = coast.every(line =>
      line.every((to, i) => i === 0 || !crosses([x, y], line[i - 1]!, to, nearby * metre, reach)),
    )
    return isFree && isOnSea(wgs84(at.lat + (y * reach) / 2, at.lng + (x * reach) / 2 / shrink))
  }
  const angles = Array.from({ length: 360 / step }, (_, i) => (i * step * Math.PI) / 180)
  return angles.filter(isOpen).length * step
}

/** Degrees; longer ones lead along the edge of a map. */
const longestSegment = 0.1

/** Whether the way out in a direction meets a piece of coast between these distances. */
function crosses([x, y]: Point, [ax, ay]: Point, [bx, by]: Point, least: number, most: number): boolean {
  const [asideA, asideB] = [ax * y - ay * x, bx * y - by * x]
  if (asideA > 0 === asideB > 0 || Math.abs(ax - bx) + Math.abs(ay - by) > longestSegment) return false
  const share = asideA / (asideA - asideB)
  const ahead = (ax + share * (bx - ax)) * x + (ay + share * (by - ay)) * y
  return ahead > least && ahead < most
}

/** Points of a degree, as services tell of waves. */
const coarse = 10

/** Metres within which a place on land has waves of the sea; the shores of a bay have them from farther out. */
const ashore = 15_000
const outOfBay = 30_000

const sea = onGrid(coarse, at => ({ isThere: isOnSea(at) }))

/**
 * The nearest sea to a place, to a tenth of a degree: of many a reef the rounded position lies on land, where nobody
 * tells of waves. None far inland.
 */
export const nearestSea = (at: Wgs84) => seas(at).nearest

const seas = onGrid(fine, at => ({ nearest: findSea(at) }))

const findSea = (at: Wgs84) =>
  pointsAround(at, ashore).find(isSea) ??
  (isByTheSea(at) ? pointsAround(at, outOfBay).find(isSea) : undefined)

/** Whether a point of that grid lies at sea. */
export const isSea = (at: Wgs84) => sea(at).isThere

/** To a tenth of a degree, the nearest first. */
export function pointsAround({ lat, lng }: Wgs84, metres: number): Wgs84[] {
  const shrink = Math.cos((lat * Math.PI) / 180)
  const most = Math.ceil((metres * metre * coarse) / shrink)
  const steps = Array.from({ length: 2 * most + 1 }, (_, i) => i - most)
  const [row, column] = [Math.round(lat * coarse), Math.round(lng * coarse)]
  const away = (at: Wgs84) => Math.hypot(at.lat - lat, (at.lng - lng) * shrink)
  return steps
    .flatMap(north => steps.map(east => wgs84((row + north) / coarse, (column + east) / coarse)))
    .filter(at => away(at) < metres * metre)
    .sort((a, b) => away(a) - away(b))
}

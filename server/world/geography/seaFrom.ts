import { LRUCache } from 'lru-cache'
import { type Wgs84, wgs84 } from '../../../src/base/coordinates'
import { haversineMeters } from '../../../src/shared/distance'
import { addressAt } from './addresses'
import { isClosed } from './banZones'
import { allCoasts, isOnSea } from './land'
import { isSea, pointsAround } from './openSea'
import { closestOn, metresToLine } from './outlines'
import { waterAt } from './waterAt'
import { rivers } from './waters'

/** Metres to the sea within which a place is at its shore. */
const ashore = 500

/** Metres; nobody goes to the sea from farther away for an evening. */
const dayTrip = 100_000

/** Metres from a great river in which the sea still is its mouth. */
const mouth = 32_000

const known = new LRUCache<string, { coast?: Wgs84 }>({ max: 10_000 })

/**
 * Where somebody catches a sea fish who asks at a place on that day of China: there, or off the nearest coast of his
 * country that is open. Missing far inland.
 */
export function seaFrom(place: Wgs84, day: string): Wgs84 | undefined {
  if (isAtOpenShore(place, day)) return place
  const key = [place.lat.toFixed(2), place.lng.toFixed(2), day].join()
  const found = known.get(key) ?? { coast: nearestCoast(place, day) }
  known.set(key, found)
  return found.coast
}

function isAtOpenShore(place: Wgs84, day: string): boolean {
  if (waterAt(place)) return false
  if (isOnSea(place)) return !isClosed(place, day)
  const near = allCoasts().filter(line => metresToLine(place, line, ashore, 0.1) < ashore)
  return near.length > 0 && !isClosed(closestOn(near, place), day)
}

const isInChina = (at: Wgs84) => addressAt(at).province !== ''

function nearestCoast(from: Wgs84, day: string): Wgs84 | undefined {
  const isHome = isInChina(from)
  const isFree = (at: Wgs84) =>
    isOnSea(at) && !isInMouth(at) && !isClosed(at, day) && !waterAt(at) && isInChina(at) === isHome
  const coast = Math.min(...allCoasts().map(line => metresToLine(from, line, dayTrip, 0.1)))
  // No sea lies nearer than its coast, and to look for it on land takes long.
  const beyond =
    coast < dayTrip ? pointsAround(from, dayTrip).filter(at => haversineMeters(at, from) > 0.99 * coast) : []
  const offshore = beyond.find(at => isSea(at) && isFree(at))
  if (!offshore) return undefined
  // On the way back ashore.
  const steps = Math.round(haversineMeters(offshore, from) / 500)
  const onTheWay = Array.from({ length: steps }, (_, i) =>
    wgs84(
      offshore.lat + ((from.lat - offshore.lat) * i) / steps,
      offshore.lng + ((from.lng - offshore.lng) * i) / steps,
    ),
  )
  const ashore = onTheWay.findIndex(at => !isFree(at))
  return onTheWay[ashore - 1] ?? offshore
}

const isInMouth = (at: Wgs84) =>
  rivers.some(({ rank, line }) => rank <= 2 && metresToLine(at, line, mouth) < mouth)

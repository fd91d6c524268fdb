import { dayMs, midnightOf } from '../../src/base/chinaTime'
import type { Wgs84 } from '../../src/base/coordinates'
import { placeKind } from '../../src/shared/placeKind'
import { isFlood } from '../../src/shared/sky/flood'
import type { Place, Places } from '../places/places'
import { shoreOf } from '../places/shores'
import { nearest } from '../world/geography/districts'
import { isOnSea } from '../world/geography/land'
import { isByOpenSea } from '../world/geography/openSea'
import { metresToLine } from '../world/geography/outlines'
import { waterAt } from '../world/geography/waterAt'
import { rivers } from '../world/geography/waters'
import type { Setting } from '../world/sky/Sky'
import { isReservoir, lastReading, waterOf } from '../world/stations/waterLevels'

/** Metres within which a place has the ground of a spot. */
const atSpot = 500

/** Metres of a river for which its gauge speaks. */
const ofGauge = 30_000

/** Metres around a gauge that stands at a water without a name. */
const atGauge = 2000

/** Metres at a gauge, as it was read at a time. */
export type LevelAt = (gauge: string, time: number) => number | undefined

/** What is known of a place on a day of China beside its air, as far as it is known by now. */
export function settingAt(places: Places, levelAt: LevelAt, at: Wgs84, day: string, now: number): Setting {
  const spot = nearestOf(places, placeKind.spot, at, atSpot)
  const isReef = spot ? shoreOf(spot).isReef || isWashedOver(spot.position) : isOnSea(at) && isWashedOver(at)
  const readAt = lastReading(Math.min(now, midnightOf(day) + dayMs - 1))
  const gauge = gaugeFor(places, at)
  const isRead = gauge !== undefined && levelAt(gauge.name, readAt) !== undefined
  return {
    ground: isReef ? 'reef' : 'shore',
    floodUntil: isRead && isInFlood(levelAt, gauge.name, readAt) ? new Date(readAt + dayMs) : undefined,
    river: isAtRiver(at) ? { readAt: isRead ? readAt : undefined } : undefined,
  }
}

/** Metres from a river as the map draws it; the real one often lies beside it. */
const atRiver = 1500

function isAtRiver(at: Wgs84): boolean {
  const water = waterAt(at)
  if (water) return 'line' in water
  return !isOnSea(at) && rivers.some(({ line }) => metresToLine(at, line, atRiver) < atRiver)
}

export interface RiverNearby {
  name: string
  isInFlood: boolean
}

/** To which somebody may go who is away from any water; one that is in flood comes first. */
export function riverNear(places: Places, levelAt: LevelAt, at: Wgs84, now: number): RiverNearby | undefined {
  if (waterAt(at) || isAtRiver(at)) return undefined
  const flooded = nearestOf(places, placeKind.levelStation, at, ofGauge, ({ name }) => {
    return !isReservoir(name) && isInFlood(levelAt, name, lastReading(now))
  })
  if (flooded) return { name: waterOf(flooded.name) ?? '江河', isInFlood: true }
  let [name, distance] = ['', ofGauge]
  for (const river of rivers) {
    const away = river.name ? metresToLine(at, river.line, distance) : distance
    if (away < distance) [name, distance] = [river.name, away]
  }
  return name ? { name, isInFlood: false } : undefined
}

/** Whoever is on land and at no spot may choose a sheltered shore. */
const isWashedOver = (at: Wgs84) => !waterAt(at) && isByOpenSea(at)

function nearestOf(places: Places, kind: number, at: Wgs84, metres: number, isMeant = (_: Place) => true) {
  const around = places.around(at, metres).filter(place => place.kind === kind && isMeant(place))
  const found = nearest(around, at)
  return found && found.metres <= metres ? found.item : undefined
}

/** A reservoir's gauge speaks for that water alone, a river's for all of it nearby. */
function gaugeFor(places: Places, at: Wgs84): Place | undefined {
  const gaugeOf = (metres: number, isMeant: (gauge: Place) => boolean) =>
    nearestOf(places, placeKind.levelStation, at, metres, isMeant)
  if (!gaugeOf(ofGauge, () => true)) return undefined
  const water = waterAt(at)
  return water
    ? gaugeOf(ofGauge, ({ name }) => waterOf(name) === water.name)
    : gaugeOf(atGauge, ({ name }) => !isReservoir(name))
}

function isInFlood(levelAt: LevelAt, gauge: string, reading: number): boolean {
  const levels = Array.from({ length: 7 }, (_, i) => levelAt(gauge, reading - (6 - i) * dayMs) ?? [])
  const known = levels.flat()
  const [before, latest] = known.slice(-2)
  return isFlood({
    levels: known,
    change: before === undefined || latest === undefined ? undefined : latest - before,
    isRiver: !isReservoir(gauge),
  })
}

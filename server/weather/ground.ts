import { dayMs, midnightOf } from '../../src/base/chinaTime'
import type { Wgs84 } from '../../src/base/coordinates'
import { placeKind } from '../../src/shared/placeKind'
import type { Ground } from '../../src/shared/sky/danger'
import { isFlood } from '../../src/shared/sky/flood'
import type { Place, Places } from '../places/places'
import { shoreOf } from '../places/shores'
import { nearest } from '../world/geography/districts'
import { isOnSea } from '../world/geography/land'
import { isByOpenSea } from '../world/geography/openSea'
import { waterAt } from '../world/geography/waterAt'
import { isReservoir, lastReading, waterOf } from '../world/stations/waterLevels'

/** Metres within which a place has the ground of a spot. */
const atSpot = 500

/** Metres of a river for which its gauge speaks. */
const ofGauge = 30_000

/** Metres around a gauge that stands at a water without a name. */
const atGauge = 2000

/** Metres at a gauge, as it was read at a time. */
export type LevelAt = (gauge: string, time: number) => number | undefined

/** What the ground of a place adds to its weather on a day of China, as far as it is known by now. */
export function groundAt(places: Places, levelAt: LevelAt, at: Wgs84, day: string, now: number): Ground {
  const spot = nearestOf(places, placeKind.spot, at, atSpot)
  const reading = lastReading(Math.min(now, midnightOf(day) + dayMs - 1))
  const gauge = gaugeFor(places, at)
  return {
    isExposed: spot ? shoreOf(spot).isReef || isWashedOver(spot.position) : isOnSea(at) && isWashedOver(at),
    floodUntil: gauge && isInFlood(levelAt, gauge.name, reading) ? new Date(reading + dayMs) : undefined,
  }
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

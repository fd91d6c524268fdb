import { dayMs, dayOf, hourMs, midnightOf } from '../../../src/base/chinaTime'
import { clamp, meanOf } from '../../../src/base/numbers'
import { scoreIn } from '../../../src/shared/sky/judgement'
import { hPa, kmh } from '../../../src/shared/unitFactors'
import type { Species } from '../fish/species'
import { dayWarmth, type SkyPlace, sunHeight } from '../sky/climate'
import type { Sky, SkyHour } from '../sky/Sky'
import { step } from '../smooth'
import { highWatersOf } from '../tides/tidePredictions'
import { tideStationFor } from '../tides/tideStations'

/** How well fish bite at the beginning of an hour, and whether anybody should be there until it ends. */
export interface BiteHour {
  /** Hour of the day in China. */
  hour: number
  /** 0..100 */
  score: number
  sky: SkyHour
  isSafe: boolean
}

/** The fish that an angler has in mind who names none. */
const anyFish: Pick<Species, 'warmth' | 'light' | 'likesWaves' | 'bitesUnderIce' | 'sea'> = {
  warmth: [5, 15, 27, 34],
  bitesUnderIce: true,
  light: { night: 0.45, twilight: 1, day: 0.7 },
}
type Habits = typeof anyFish

/**
 * The 24 hours of a day of China, nothing when its weather isn't known.
 * @param species missing for fish in general
 */
export function biteDay(sky: Sky, day: string, species?: Species): BiteHour[] | undefined {
  const tide = species?.sea && tideFavour(sky.place, day)
  return sky.hoursOn(day)?.map((air, hour) => {
    const isSafe = sky.isSafe(air.time, new Date(air.time.getTime() + hourMs))
    const score = scoreOf(sky, air, species ?? anyFish, tide?.(air.time))
    return { hour, sky: air, isSafe, score: scoreIn(isSafe, score) }
  })
}

/** What the whole day is worth: its better half, as nobody fishes through the hours without a bite. */
export function dayIndex(hours: readonly BiteHour[]): number {
  const best = hours.map(hour => hour.score).sort((a, b) => b - a)
  const better = best.slice(0, Math.ceil(best.length / 2))
  return Math.round(meanOf(better))
}

/** @param tide how much the tide helps, 0..1; missing where there is none, or none is known */
function scoreOf(sky: Sky, air: SkyHour, habits: Habits, tide?: number): number {
  const yesterday = sky.at(air.time.getTime() - dayMs) ?? air
  const light = lightFavour(sky.place, air, habits)
  const hour = tide === undefined ? light : 0.6 * light + 0.4 * tide
  const weather =
    0.4 * pressureFavour(air.pressure, air.pressure - yesterday.pressure) +
    0.25 * windFavour(air.windSpeed, habits) +
    0.15 * rainFavour(air) +
    0.2 * (1 - step(1, 6, Math.abs(air.temperature - yesterday.temperature)))
  const appetite = appetiteIn(sky, air, habits)
  // Each can spoil the hour alone; only with everything in its favour it comes near 100.
  return Math.round(clamp(100 * hour ** 1.1 * weather ** 1.8 * (0.1 + 0.9 * appetite), 1, 99))
}

/** A cold-blooded animal eats as much as its warmth allows. */
export function appetiteAt(water: number, { warmth }: Habits): number {
  const [coldest, goodFrom, goodTo, hottest] = warmth
  return Math.min(step(coldest, goodFrom, water), 1 - step(goodTo, hottest, water))
}

/** Of fish that go on feeding under ice, as soon as it carries those who fish for them. */
const appetiteUnderIce = 0.6

export function appetiteIn(sky: Sky, air: SkyHour, habits: Habits): number {
  const water = air.waterTemperature
  const ice = habits.bitesUnderIce ? sky.iceOn(dayOf(air.time)) : 'none'
  const isUnderIce = ice === 'thick' || (ice === 'unknown' && water < 2)
  return isUnderIce ? appetiteUnderIce : appetiteAt(water, habits)
}

/** In cold weather the warm early afternoon beats the dawn, in hot water the cool hours are best. */
function lightFavour(place: SkyPlace, sky: SkyHour, habits: Habits): number {
  const sun = sunHeight(place, sky.time)
  const { night, twilight, day } = habits.light
  const [coldest, goodFrom, goodTo] = habits.warmth
  const middle = (goodFrom + goodTo) / 2
  // Shallow fresh water follows the air within hours, the sea doesn't.
  const felt = habits.sea ? sky.waterTemperature : (sky.waterTemperature + sky.temperature) / 2
  const chill = step(0, middle - coldest, middle - felt)
  const heat = step(0, (goodTo - middle) * 1.3, felt - middle)

  const daylight = step(-0.1, 0.1, sun)
  const lowSun = (1 - step(0.08, 0.45, Math.abs(sun - 0.04))) * (1 - 0.6 * chill)
  const steady = night + (day - night) * daylight + 0.12 * sky.cloud * daylight
  const usual = steady + (twilight - steady) * lowSun
  return clamp(usual + (0.45 * chill - 0.2 * heat) * dayWarmth(place, sky.time), 0, 1)
}

/**
 * Steady or rising pressure is good; a falling one takes the air out of the water. The change is that of a
 * whole day, since the pressure has small tides of its own.
 */
export function pressureFavour(pressure: number, change: number): number {
  const turn = step(-6 * hPa, 1.5 * hPa, change) - 0.3 * step(6 * hPa, 12 * hPa, change)
  return 0.35 * step(998 * hPa, 1013 * hPa, pressure) + 0.65 * turn
}

/** A ripple hides the angler and stirs the water. */
export function windFavour(speed: number, { likesWaves }: Pick<Species, 'likesWaves'>): number {
  const [tooMuch, storm] = likesWaves ? [26 * kmh, 50 * kmh] : [15 * kmh, 36 * kmh]
  return (0.6 + 0.4 * step(1 * kmh, 7 * kmh, speed)) * (1 - step(tooMuch, storm, speed))
}

const rainFavour = ({ precipitation }: SkyHour) =>
  0.8 + 0.2 * step(0, 0.5, precipitation) - step(1.5, 8, precipitation)

/** High waters of a day of China; none where no port is near whose tides are known. */
export function highWaters(place: SkyPlace, day: string): Date[] {
  const station = tideStationFor(place)
  return station ? highWatersOf(station, day) : []
}

/** Sea fish follow the last of the flood inshore and leave with the ebb. Missing where the tide is unknown. */
function tideFavour(place: SkyPlace, day: string): ((time: Date) => number) | undefined {
  // The neighbouring days' high waters reach into the first and the last hours.
  const highs = [-1, 0, 1]
    .flatMap(shift => highWaters(place, dayOf(midnightOf(day) + shift * dayMs)))
    .map(high => high.getTime() - hourMs / 2)
  if (highs.length === 0) return undefined
  return time => {
    const hoursAway = Math.min(...highs.map(high => Math.abs(time.getTime() - high))) / hourMs
    return 1 - 0.85 * step(1, 4.5, hoursAway)
  }
}

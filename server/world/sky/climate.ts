import { getPosition } from 'suncalc'
import { dayMs, hourMs } from '../../../src/base/chinaTime'
import type { System } from '../../../src/base/coordinates'
import { step } from '../smooth'

export interface SkyPlace {
  lat: number
  lng: number
  /** WGS-84 when missing. */
  system?: System
}

/** Sea-level air by latitude: mean of the year and how far July lies above it, in °C, as on the coast of East Asia. */
const airByLatitude: [latitude: number, mean: number, swing: number][] = [
  [0, 27, 0.5],
  [10, 27.3, 1.5],
  [18, 25.6, 4.5],
  [24.5, 21.2, 7.6],
  [31, 16.9, 11.6],
  [36, 13.4, 12.8],
  [40, 12, 14.5],
  [46, 4.6, 20],
  [55, -1, 20],
  [90, -20, 16],
]

/** High country, in metres, falling off round its middle: without it Lhasa would be as warm as Shanghai. */
const highlands = [
  { lat: 32.5, lng: 88, radius: 7.5, height: 4600 },
  { lat: 25.5, lng: 102, radius: 3, height: 1900 },
  { lat: 37, lng: 104, radius: 4.5, height: 1400 },
  { lat: 44, lng: 111, radius: 3.5, height: 1100 },
]

function groundHeight({ lat, lng }: SkyPlace): number {
  const heights = highlands.map(
    land =>
      land.height * step(0, 0.9, 1.5 - Math.hypot(lat - land.lat, (lng - land.lng) * 0.8) / land.radius),
  )
  return Math.max(...heights)
}

/** The year's course, 1 in the warmest days and -1 in the coldest; `lag` in days after the solstice. */
export function summerness({ lat }: SkyPlace, time: Date, lag = 30): number {
  const day = (time.getTime() - Date.UTC(time.getUTCFullYear(), 5, 21)) / dayMs
  return Math.cos(((day - lag) / 365.25) * 2 * Math.PI) * (lat < 0 ? -1 : 1)
}

function seaLevelAir(lat: number): { mean: number; swing: number } {
  const latitude = Math.abs(lat)
  const above = Math.max(
    1,
    airByLatitude.findIndex(([bound]) => bound >= latitude),
  )
  const [south, north] = [airByLatitude[above - 1]!, airByLatitude[above]!]
  const share = (latitude - south[0]) / (north[0] - south[0])
  return {
    mean: south[1] + (north[1] - south[1]) * share,
    swing: south[2] + (north[2] - south[2]) * share,
  }
}

/** The mean temperature of the season. */
export function usualTemperature(place: SkyPlace, time: Date): number {
  const { mean, swing } = seaLevelAir(place.lat)
  return mean + swing * summerness(place, time) - groundHeight(place) * 0.0028
}

/** Water follows the air late and by less, and doesn't get colder than ice. */
export const usualWaterTemperature = (place: SkyPlace, time: Date) =>
  waterTemperature(place, summerness(place, time, 52))

export const winterWaterTemperature = (place: SkyPlace) => waterTemperature(place, -1)

function waterTemperature(place: SkyPlace, summerness: number): number {
  const { mean, swing } = seaLevelAir(place.lat)
  return Math.max(0.4, mean + 0.6 + swing * 0.86 * summerness - groundHeight(place) * 0.0025)
}

/** Hours of the place's own sun: 12 when it stands highest. */
export function solarHour({ lng }: SkyPlace, time: Date): number {
  return (((time.getTime() / hourMs + lng / 15) % 24) + 24) % 24
}

/** Sine of the sun's apparent height: 0 on the horizon, 1 overhead, negative at night. */
export function sunHeight({ lat, lng }: SkyPlace, time: Date): number {
  return Math.sin((getPosition(time, lat, lng).altitude * Math.PI) / 180)
}

/** Sine of the sun's apparent height when its upper edge rises or sets. */
const horizon = -0.00609

export const isDaylight = (place: SkyPlace, time: Date) => sunHeight(place, time) > horizon

/** The day's warmth: -1 about sunrise, 1 in the early afternoon. */
export function dayWarmth(place: SkyPlace, time: Date): number {
  const [coldest, warmest] = [6, 14.3]
  const hour = (solarHour(place, time) - coldest + 24) % 24
  const warming = warmest - coldest
  return hour < warming
    ? -Math.cos((hour / warming) * Math.PI)
    : Math.cos(((hour - warming) / (24 - warming)) * Math.PI)
}

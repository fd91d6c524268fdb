/*
 * Works out wind, rain, warmth, clarity and water temperature for one place and moment, from the
 * climate of the place and the weather that drifts over it. Results build on one another: warmthAt
 * needs a northerly wind and precipitation such as windAt and rainAt return, and clarityAt needs a
 * humidity such as warmthAt returns. Nothing is kept between calls, so the caller has to hand the
 * same hour's values on.
 */
import { clamp } from '../../../src/base/numbers'
import { vapour } from '../../../src/shared/sky/apparentTemperature'
import { km, kmh } from '../../../src/shared/unitFactors'
import { step } from '../smooth'
import {
  dayWarmth,
  type SkyPlace,
  solarHour,
  summerness,
  usualTemperature,
  usualWaterTemperature,
} from './climate'
import { leastRain } from './skyCode'
import { airMass, showers, windVector } from './weatherSystems'

/** m/s, degrees that it comes from, and the part that blows from the north. */
export function windAt(place: SkyPlace, time: Date) {
  const { east, north } = windVector(place, time)
  // Both parts are negated because the direction tells where the wind comes from: east 0 and north
  // -5 give 0°, a north wind, with northerly 5. Only speed follows the time of day, by 0.82 to
  // 1.18.
  return {
    speed: Math.hypot(east, north) * (1 + 0.18 * dayWarmth(place, time)),
    direction: (Math.atan2(-east, -north) * (180 / Math.PI) + 360) % 360,
    northerly: -north,
  }
}

/** Cloud, rain and its chance all follow from how strongly the air rises, on summer afternoons more than else. */
export function rainAt(place: SkyPlace, time: Date, wet: number) {
  const shower = showers(place, time)
  const heat = step(0.3, 0.9, summerness(place, time)) * Math.max(0, dayWarmth(place, time))
  const lift = wet + shower * 0.12 + heat * 0.1 * step(0, 0.6, shower)
  const richness = 0.25 + 0.75 * step(-1, 1, summerness(place, time))
  // The cold north lets snow fall from thin cloud.
  const enough = 0.72 - 0.12 * step(32, 44, place.lat) * step(0, 1, -summerness(place, time))
  // The lower bound also keeps a negative number from the broken power, which would give NaN. With
  // enough at 0.72 and richness 1, a lift of 0.8 gives 1.12 ** 1.6, about 1.2; the cap lies near
  // 15.3.
  const rain = clamp((lift - enough) * 14, 0, 5.5) ** 1.6 * richness
  const cloud = clamp(step(0.24, 0.7, lift) + shower * 0.05, 0, 1)
  if (rain < leastRain)
    return { cloud, precipitation: 0, chanceOfRain: 0.55 * step(0.45, 0.74, lift), thundery: false }
  // Falling rain keeps cloud at 0.82 or more and its chance at 0.6 or more, above the 0.55 that a
  // dry hour can reach.
  return {
    cloud: Math.max(cloud, 0.82),
    precipitation: rain,
    chanceOfRain: 0.6 + 0.38 * step(0, 1, rain),
    thundery: rain > 0.9 && heat > 0.45,
  }
}

interface Weather {
  wet: number
  precipitation: number
}

/** Clear days swing further between noon and night than grey ones. */
export function warmthAt(place: SkyPlace, time: Date, air: Weather & { northerly: number }) {
  const { wet, northerly } = air
  const raining = step(0, 1, air.precipitation)
  const dailySwing = 1.5 + 2.6 * (1 - step(0.3, 0.72, wet))
  const ofTheDay =
    usualTemperature(place, time) + airMass(place, time) - (northerly / kmh) * 0.12 - (0.5 - wet) * 2
  const temperature = ofTheDay + dailySwing * dayWarmth(place, time) - raining * 1.8
  const dryness = 1 + 13 * (1 - step(0.1, 0.8, wet)) + 3 * step(0, 40 * kmh, northerly)
  // Staying 0.3 below the temperature keeps the humidity under 1, even in rain.
  const dewPoint = Math.min(ofTheDay - dailySwing * 0.6 - dryness * 0.5 + raining * 2.5, temperature - 0.3)
  const humidity = clamp(vapour(dewPoint) / vapour(temperature), 0.12, 0.99)
  return { temperature, dewPoint, humidity }
}

/** Still winter air in the north gathers haze, still damp air mist. */
export function clarityAt(
  place: SkyPlace,
  time: Date,
  air: Weather & { humidity: number; windSpeed: number },
) {
  const raining = step(0, 1, air.precipitation)
  const still = 1 - step(4 * kmh, 16 * kmh, air.windSpeed)
  const heating = step(26, 36, place.lat) * step(-0.2, 0.8, -summerness(place, time))
  const haze = still * heating * (1 - raining)
  const mist = step(0.93, 0.99, air.humidity) * still
  // At humidity 0.5 without haze or mist this gives 28 * 0.85 = 23.8, from which full rain takes
  // 5.
  const clear = 28 * (1 - 0.6 * air.humidity ** 2) * (1 - 0.8 * haze) * (1 - 0.95 * mist)
  return {
    visibility: clamp(clear - raining * 5, 0.4, 30) * km,
    aqi: Math.round(28 + 16 * still + 130 * haze + 14 * (1 - air.wet)),
  }
}

export function waterTemperatureAt(place: SkyPlace, time: Date): number {
  // Warmest at solar hour 16, coldest at 4.
  return usualWaterTemperature(place, time) + 0.3 * Math.sin(((solarHour(place, time) - 10) / 12) * Math.PI)
}

import { clamp } from '../../../src/common/numbers'
import {
  dayWarmth,
  rise,
  type SkyPlace,
  solarHour,
  summerness,
  usualTemperature,
  usualWaterTemperature,
} from './climate'
import { leastRain } from './skyCode'
import { airMass, showers, windVector } from './weatherSystems'

/** km/h, degrees that it comes from, and the part that blows from the north. */
export function windAt(place: SkyPlace, time: Date) {
  const { east, north } = windVector(place, time)
  return {
    speed: Math.hypot(east, north) * (1 + 0.18 * dayWarmth(place, time)),
    direction: (Math.atan2(-east, -north) * (180 / Math.PI) + 360) % 360,
    northerly: -north,
  }
}

/** Cloud, rain and its chance come from one rising of the air; summer afternoons add to it. */
export function rainAt(place: SkyPlace, time: Date, wet: number) {
  const shower = showers(place, time)
  const heat = rise(summerness(place, time), 0.3, 0.9) * Math.max(0, dayWarmth(place, time))
  const lift = wet + shower * 0.12 + heat * 0.1 * rise(shower, 0, 0.6)
  const richness = 0.25 + 0.75 * rise(summerness(place, time), -1, 1)
  // The cold north lets snow fall from thin cloud.
  const enough = 0.72 - 0.12 * rise(place.lat, 32, 44) * rise(-summerness(place, time), 0, 1)
  const rain = clamp((lift - enough) * 14, 0, 5.5) ** 1.6 * richness
  const cloud = clamp(rise(lift, 0.24, 0.7) + shower * 0.05, 0, 1)
  if (rain < leastRain)
    return { cloud, precipitation: 0, chanceOfRain: 0.55 * rise(lift, 0.45, 0.74), thundery: false }
  return {
    cloud: Math.max(cloud, 0.82),
    precipitation: rain,
    chanceOfRain: 0.6 + 0.38 * rise(rain, 0, 1),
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
  const raining = rise(air.precipitation, 0, 1)
  const dailySwing = 1.5 + 2.6 * (1 - rise(wet, 0.3, 0.72))
  const ofTheDay = usualTemperature(place, time) + airMass(place, time) - northerly * 0.12 - (0.5 - wet) * 2
  const temperature = ofTheDay + dailySwing * dayWarmth(place, time) - raining * 1.8
  const dryness = 1 + 13 * (1 - rise(wet, 0.1, 0.8)) + 3 * rise(northerly, 0, 40)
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
  const raining = rise(air.precipitation, 0, 1)
  const still = 1 - rise(air.windSpeed, 4, 16)
  const heating = rise(place.lat, 26, 36) * rise(-summerness(place, time), -0.2, 0.8)
  const haze = still * heating * (1 - raining)
  const mist = rise(air.humidity, 0.93, 0.99) * still
  const clear = 28 * (1 - 0.6 * air.humidity ** 2) * (1 - 0.8 * haze) * (1 - 0.95 * mist)
  return {
    visibility: clamp(clear - raining * 5, 0.4, 30),
    aqi: Math.round(28 + 16 * still + 130 * haze + 14 * (1 - air.wet)),
  }
}

export function waterTemperatureAt(place: SkyPlace, time: Date): number {
  return usualWaterTemperature(place, time) + 0.3 * Math.sin(((solarHour(place, time) - 10) / 12) * Math.PI)
}

/** Pressure of saturated vapour in hPa. */
const vapour = (celsius: number) => 6.112 * Math.exp((17.62 * celsius) / (243.12 + celsius))

/** What it feels like: dampness warms, wind cools. */
export function apparentTemperature(celsius: number, humidity: number, windSpeed: number): number {
  return celsius + 0.33 * humidity * vapour(celsius) - 0.42 * (windSpeed / 3.6) - 4
}

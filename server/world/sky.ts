import type { Skycon } from '../../src/weather/words'
import {
  clamp,
  dayWarmth,
  rise,
  type SkyPlace,
  solarHour,
  summerness,
  sunHeight,
  usualTemperature,
  usualWaterTemperature,
} from './climate'
import { leastRain, prevailingSky, skyCodeOf } from './skyCode'
import { airMass, pressureAt, showers, wetness, windVector } from './weatherSystems'

export type { SkyPlace }

/** The air at a place during one hour; the same each time it is asked. */
export interface SkyHour {
  /** The hour's beginning. */
  time: Date
  /** °C, as are the next two and the water. */
  temperature: number
  apparentTemperature: number
  dewPoint: number
  /** 0..1 */
  humidity: number
  /** hPa at sea level */
  pressure: number
  /** km/h */
  windSpeed: number
  gust: number
  /** Degrees that the wind comes from. */
  windDirection: number
  /** 0..1 */
  cloud: number
  /** mm/h */
  precipitation: number
  /** How likely rain was thought to be, 0..1. */
  chanceOfRain: number
  /** km */
  visibility: number
  skycon: Skycon
  /** Ultraviolet index, 0 at night. */
  uv: number
  /** Air quality index. */
  aqi: number
  waterTemperature: number
}

/** A calendar day of China at a place. */
export interface SkyDay {
  /** yyyy-MM-dd */
  day: string
  /** °C */
  lowest: number
  highest: number
  mean: number
  /** mm of the whole day */
  rain: number
  /** 0..1, of the likeliest hour */
  chanceOfRain: number
  /** The sky that marks the time from 08:00 to 20:00. */
  skycon: Skycon
  /** km/h, mean of the day, and the strongest gust */
  windSpeed: number
  gust: number
  hours: SkyHour[]
}

const hourMs = 3_600_000

/** Neighbours within some five kilometres share one air, whichever coordinate system they are given in. */
const nearest = (degrees: number) => Math.round(degrees * 20) / 20

export function skyAt(at: SkyPlace, moment: Date): SkyHour {
  const place = { lat: nearest(at.lat), lng: nearest(at.lng) }
  const time = new Date(Math.floor(moment.getTime() / hourMs) * hourMs)
  const sun = Math.max(0, sunHeight(place, time))
  const wet = wetness(place, time)
  const shower = showers(place, time)
  const { windSpeed, windDirection, northerly } = windAt(place, time)

  const convective = rise(summerness(place, time), 0.3, 0.9) * Math.max(0, dayWarmth(place, time)) * 0.1
  const lift = wet + shower * 0.12 + convective * rise(shower, 0, 0.6)
  const cloud = clamp(rise(lift, 0.24, 0.7) + shower * 0.05, 0, 1)
  const rain = clamp((lift - 0.72) * 11, 0, 5) ** 1.6 * (0.4 + 0.6 * rise(summerness(place, time), -1, 1))
  const precipitation = rain < leastRain ? 0 : rain
  const raining = rise(precipitation, 0, 1)

  const dailySwing = 1.5 + 2.6 * (1 - rise(wet, 0.3, 0.72))
  const air = usualTemperature(place, time) + airMass(place, time) - northerly * 0.12 - (0.5 - wet) * 2
  const temperature = air + dailySwing * dayWarmth(place, time) - raining * 0.8
  const spread = 1 + 13 * (1 - rise(wet, 0.1, 0.8)) + rise(northerly, 0, 40) * 3
  const dewPoint = Math.min(air - dailySwing * 0.6 - spread * 0.5 + raining * 2.5, temperature - 0.3)
  const humidity = clamp(vapour(dewPoint) / vapour(temperature), 0.12, 0.99)

  const still = 1 - rise(windSpeed, 4, 16)
  const haze = still * rise(place.lat, 26, 36) * rise(-summerness(place, time), -0.2, 0.8) * (1 - raining)
  const mist = rise(humidity, 0.93, 0.99) * still
  const visibility = clamp(
    28 * (1 - 0.6 * humidity ** 2) * (1 - 0.8 * haze) * (1 - 0.95 * mist) - raining * 5,
    0.4,
    30,
  )
  const gust = windSpeed * (1.35 + 0.25 * sun + 0.2 * raining)
  const thundery = precipitation > 0.9 && convective > 0.045

  return {
    time,
    temperature,
    apparentTemperature: apparentTemperature(temperature, humidity, windSpeed),
    dewPoint,
    humidity,
    pressure: pressureAt(place, time),
    windSpeed,
    gust,
    windDirection,
    cloud: precipitation > 0 ? Math.max(cloud, 0.82) : cloud,
    precipitation,
    chanceOfRain: precipitation > 0 ? 0.6 + 0.38 * raining : 0.55 * rise(lift, 0.45, 0.74),
    visibility,
    skycon: skyCodeOf({
      temperature,
      cloud,
      precipitation,
      visibility,
      humidity,
      gust,
      daylight: sunHeight(place, time) > -0.0145,
      thundery,
    }),
    uv: 12.5 * sun ** 1.3 * (1 - 0.7 * cloud),
    aqi: Math.round(28 + 16 * still + 130 * haze + 14 * (1 - wet)),
    waterTemperature:
      usualWaterTemperature(place, time) + 0.3 * Math.sin(((solarHour(place, time) - 10) / 12) * Math.PI),
  }
}

function windAt(place: SkyPlace, time: Date) {
  const { east, north } = windVector(place, time)
  const breeze = 1 + 0.18 * dayWarmth(place, time)
  return {
    windSpeed: Math.hypot(east, north) * breeze,
    windDirection: (Math.atan2(-east, -north) * (180 / Math.PI) + 360) % 360,
    northerly: -north,
  }
}

/** Pressure of saturated vapour in hPa. */
const vapour = (celsius: number) => 6.112 * Math.exp((17.62 * celsius) / (243.12 + celsius))

/** What it feels like: dampness warms, wind cools. */
function apparentTemperature(celsius: number, humidity: number, windSpeed: number): number {
  return celsius + 0.33 * humidity * vapour(celsius) - 0.7 * (windSpeed / 3.6) * 0.6 - 4
}

export function skyDay(place: SkyPlace, day: string): SkyDay {
  const start = Date.parse(`${day}T00:00:00+08:00`)
  const hours = Array.from({ length: 24 }, (_, hour) => skyAt(place, new Date(start + hour * hourMs)))
  const all = (value: (hour: SkyHour) => number) => hours.map(value)
  const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)
  return {
    day,
    lowest: Math.min(...all(hour => hour.temperature)),
    highest: Math.max(...all(hour => hour.temperature)),
    mean: sum(all(hour => hour.temperature)) / 24,
    rain: sum(all(hour => hour.precipitation)),
    chanceOfRain: Math.max(...all(hour => hour.chanceOfRain)),
    skycon: prevailingSky(hours.slice(8, 20)),
    windSpeed: sum(all(hour => hour.windSpeed)) / 24,
    gust: Math.max(...all(hour => hour.gust)),
    hours,
  }
}

import { dayOf, hourMs, midnightOf, nearestHour, startOfHour } from '../../../src/base/chinaTime'
import { convertCoordinates } from '../../../src/base/coordinates'
import { rounded } from '../../../src/base/numbers'
import type { Air } from '../../../src/common/sky/air'
import { apparentTemperature } from '../../../src/common/sky/apparentTemperature'
import { type Danger, dangerAhead, dangerOf } from '../../../src/common/sky/danger'
import { computeSunTimes } from '../../../src/common/sky/sun'
import type { Skycon } from '../../../src/common/sky/words'
import { hPa, km, kmh, valueIn } from '../../../src/common/units'
import { step } from '../smooth'
import { clarityAt, rainAt, warmthAt, waterTemperatureAt, windAt } from './air'
import { type SkyPlace, sunHeight } from './climate'
import { prevailingSky, skyCodeOf } from './skyCode'
import { pressureAt, wetness } from './weatherSystems'

export type { SkyPlace }

/** The air at a place at a full hour, which holds for half an hour before and after it; the same each time it is asked. */
export interface SkyHour extends Required<Air> {
  time: Date
  skycon: Skycon
  /** Why nobody should be at the water then. */
  danger?: Danger
  /** Ultraviolet index, 0 at night. */
  uv: number
  /** °C */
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
  /** Mean of the day, and the strongest gust. */
  windSpeed: number
  gust: number
  sunrise?: Date
  sunset?: Date
  hours: SkyHour[]
}

/** So many days are foretold, today among them. */
export const forecastDays = 15

/** Sine of the sun's apparent height when its upper edge rises or sets. */
const horizon = -0.00609

/** Neighbours within some five kilometres share one air. */
function gridPoint({ lat, lng, system = 'wgs84' }: SkyPlace): SkyPlace {
  const at = convertCoordinates({ lat, lng, system }, 'wgs84')
  return { lat: Math.round(at.lat * 20) / 20, lng: Math.round(at.lng * 20) / 20 }
}

/** To a tenth of the unit in which people measure it: every page writes the same digits, however it rounds further. */
const tenths = (unit: number, value: number) => rounded(valueIn(unit, value, 1) * unit, 6)

export function skyAt(at: SkyPlace, moment: Date): SkyHour {
  const place = gridPoint(at)
  const time = nearestHour(moment)
  const sun = sunHeight(place, time)
  const wind = windAt(place, time)
  const wet = wetness(place, time)
  const { cloud, precipitation, chanceOfRain, thundery } = rainAt(place, time, wet)
  const { temperature, dewPoint, humidity } = warmthAt(place, time, {
    wet,
    precipitation,
    northerly: wind.northerly,
  })
  const { visibility, aqi } = clarityAt(place, time, { wet, precipitation, humidity, windSpeed: wind.speed })
  const gust = wind.speed * (1.35 + 0.25 * Math.max(0, sun) + 0.2 * step(0, 1, precipitation))
  const daylight = sun > horizon
  const skycon = skyCodeOf({
    temperature,
    cloud,
    precipitation,
    visibility,
    humidity,
    gust,
    daylight,
    thundery,
  })
  const told = {
    time,
    temperature: rounded(temperature, 1),
    apparentTemperature: rounded(apparentTemperature(temperature, humidity, wind.speed), 1),
    dewPoint: rounded(dewPoint, 1),
    humidity: rounded(humidity, 2),
    pressure: tenths(hPa, pressureAt(place, time)),
    windSpeed: tenths(kmh, wind.speed),
    gust: tenths(kmh, gust),
    windDirection: rounded(wind.direction, 0) % 360,
    cloud: rounded(cloud, 2),
    precipitation: rounded(precipitation, 2),
    chanceOfRain: rounded(chanceOfRain, 2),
    visibility: tenths(km, visibility),
    skycon,
    uv: rounded(12.5 * Math.max(0, sun) ** 2 * (1 - 0.7 * cloud), 1),
    aqi,
    waterTemperature: rounded(waterTemperatureAt(place, time), 1),
  }
  return { ...told, danger: dangerOf(told) }
}

/** The present hour, and those of its day that are still to come. */
export function restOfDay(at: SkyPlace, now: Date): SkyHour[] {
  const present = skyAt(at, now)
  return [present, ...skyDay(at, dayOf(now)).hours.filter(({ time }) => time > present.time)]
}

/** What the rest of the day threatens with, in words. */
export const dangerToday = (at: SkyPlace, now: Date): string =>
  dangerAhead([...endingHour(at, now), ...restOfDay(at, now)], nearestHour(now))

/** In the second half of an hour the weather of the next one holds, but the danger of this one isn't over yet. */
export const endingHour = (at: SkyPlace, now: Date): SkyHour[] =>
  startOfHour(now) < nearestHour(now) ? [skyAt(at, startOfHour(now))] : []

export function skyDay(at: SkyPlace, day: string): SkyDay {
  const place = gridPoint(at)
  const start = midnightOf(day)
  const hours = Array.from({ length: 24 }, (_, hour) => skyAt(place, new Date(start + hour * hourMs)))
  const all = (value: (hour: SkyHour) => number) => hours.map(value)
  const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)
  return {
    day,
    lowest: Math.min(...all(hour => hour.temperature)),
    highest: Math.max(...all(hour => hour.temperature)),
    mean: rounded(sum(all(hour => hour.temperature)) / 24, 1),
    rain: rounded(sum(all(hour => hour.precipitation)), 1),
    chanceOfRain: Math.max(...all(hour => hour.chanceOfRain)),
    skycon: prevailingSky(hours.slice(8, 20)),
    windSpeed: tenths(kmh, sum(all(hour => hour.windSpeed)) / 24),
    gust: Math.max(...all(hour => hour.gust)),
    ...computeSunTimes(new Date(start + 8 * hourMs), place.lat, place.lng),
    hours,
  }
}

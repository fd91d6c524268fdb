import { clockOf, dayMs, dayOf, hourMs, midnightText } from '../../src/base/chinaTime'
import { convertCoordinates, type Position } from '../../src/base/coordinates'
import { meanOf, rounded } from '../../src/base/numbers'
import { writeAir } from '../../src/common/sky/air'
import { km, kmh, valueIn } from '../../src/common/units'
import type { ServerParts } from '../api'
import { addressAt } from '../world/geography/addresses'
import { home } from '../world/home'
import { forecastSentence } from '../world/sky/forecastSentence'
import { lifeIndices } from '../world/sky/lifeIndices'
import { endingHour, forecastDays, type SkyDay, type SkyHour, skyAt, skyDay } from '../world/sky/sky'

export function weatherRoutes({ api }: ServerParts) {
  api.post('/v1/map/weather', ({ params, now }) => forecast(params.position() ?? home, now))
}

function forecast(place: Position, now: number) {
  const hours = Array.from({ length: 48 }, (_, i) => skyAt(place, new Date(now + i * hourMs)))
  const days = Array.from({ length: forecastDays }, (_, i) => skyDay(place, dayOf(now + i * dayMs)))
  return {
    realtime: writeAir('realtime', hours[0]!),
    hourly: hourly(hours),
    daily: { ...daily(days), life_index: lifeIndices(days) },
    alert: { adcodes: regionsOf(place).map(name => ({ name })) },
    forecast_keypoint: forecastSentence(hours, days, endingHour(place, new Date(now))),
  }
}

/** A series for each quantity, with an entry for each hour. */
function hourly(hours: SkyHour[]) {
  const told = hours.map(hour => writeAir('hourly', hour) as Record<string, object>)
  const quantities = new Set(told.flatMap(hour => Object.keys(hour)))
  const seriesOf = (quantity: string) =>
    hours.map(({ time }, i) => ({ datetime: `${dayOf(time)}T${clockOf(time)}+08:00`, ...told[i]![quantity] }))
  return Object.fromEntries([...quantities].map(quantity => [quantity, seriesOf(quantity)]))
}

function daily(days: SkyDay[]) {
  const series = <T extends object>(entry: (day: SkyDay) => T) =>
    days.map(day => ({ date: midnightText(day.day), ...entry(day) }))
  const range = (value: (hour: SkyHour) => number, write: (value: number) => number = rounded) =>
    series(({ hours }) => {
      const values = hours.map(value)
      return { min: write(Math.min(...values)), max: write(Math.max(...values)), avg: write(meanOf(values)) }
    })
  return {
    temperature: range(hour => hour.temperature),
    apparent_temperature: range(hour => hour.apparentTemperature),
    humidity: range(hour => hour.humidity),
    pressure: range(hour => hour.pressure, Math.round),
    visibility: range(
      hour => hour.visibility,
      metres => valueIn(km, metres, 2),
    ),
    gust: series(day => ({ max: valueIn(kmh, day.gust) })),
    wind: series(({ hours }) => windRange(hours)),
    wind_08h_20h: series(({ hours }) => windRange(hours.slice(8, 20))),
    skycon: series(day => ({ value: day.skycon })),
    precipitation: series(day => ({
      max: Math.max(...day.hours.map(hour => hour.precipitation)),
      avg: rounded(day.rain / 24),
      probability: day.chanceOfRain,
    })),
    astro: series(day => ({ sunrise: { time: clock(day.sunrise) }, sunset: { time: clock(day.sunset) } })),
    air_quality: {
      aqi: series(({ hours }) => ({ avg: { chn: Math.round(meanOf(hours.map(hour => hour.aqi))) } })),
    },
  }
}

const clock = (time?: Date) => time && clockOf(time)

/** The weakest, the strongest and the mean wind; the mean has the direction of the strongest. */
function windRange(hours: SkyHour[]) {
  const bySpeed = hours.toSorted((a, b) => a.windSpeed - b.windSpeed)
  const wind = (hour: SkyHour, speed = hour.windSpeed) => ({
    speed: valueIn(kmh, speed, 2),
    direction: hour.windDirection,
  })
  const [weakest, strongest] = [bySpeed[0]!, bySpeed.at(-1)!]
  return {
    min: wind(weakest),
    max: wind(strongest),
    avg: wind(strongest, meanOf(hours.map(hour => hour.windSpeed))),
  }
}

/** Province, city and district, as far as they are known. */
function regionsOf(place: Position): string[] {
  const { province, city, district } = addressAt(convertCoordinates(place, 'wgs84'))
  return [...new Set([province, city, district])].filter(name => name !== '')
}

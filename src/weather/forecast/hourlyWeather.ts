import { nearestIndex } from '../../base/numbers'
import { type LooseRecord, number, text, wholeNumber } from '../../base/readers'
import { presentTime } from '../../common/days'
import { readTime } from '../../common/format'
import { apparentTemperature } from '../../common/sky/apparentTemperature'
import { fromKilometres } from '../../common/units'
import { gather, metresPerSecond, type Series } from './weatherSeries'

/** One hour; what a series doesn't tell is missing. Speeds in m/s, pressure in Pa, visibility in metres. */
export interface HourlyWeather {
  time: Date
  skycon?: string
  temperature?: number
  apparentTemperature?: number
  /** 0..1 */
  humidity?: number
  windSpeed?: number
  gust?: number
  pressure?: number
  visibility?: number
  /** 0..1 */
  cloudRate?: number
  /** mm/h */
  precipitation?: number
  /** Whole percent. */
  precipitationProbability?: number
}

const hourlySeries: Series<HourlyWeather> = [
  ['skycon', entry => ({ skycon: text(entry.value) })],
  ['humidity', entry => ({ humidity: number(entry.value) })],
  ['temperature', entry => ({ temperature: number(entry.value) })],
  ['apparent_temperature', entry => ({ apparentTemperature: number(entry.value) })],
  ['wind', entry => ({ windSpeed: metresPerSecond(entry.speed) })],
  ['pressure', entry => ({ pressure: number(entry.value) })],
  ['gust', entry => ({ gust: metresPerSecond(entry.value) })],
  ['cloudrate', entry => ({ cloudRate: number(entry.value) })],
  ['visibility', entry => ({ visibility: fromKilometres(entry.value) })],
  [
    'precipitation',
    entry => ({
      precipitation: number(entry.value),
      precipitationProbability: wholeNumber(entry.probability),
    }),
  ],
]

/** All hours of the answer, the earliest first. */
export function buildHourlyWeather(section: LooseRecord | undefined): HourlyWeather[] {
  const hours = gather<HourlyWeather>(new Map(), section, hourlySeries, entry => text(entry.datetime) ?? '')
  return [...hours]
    .flatMap(([key, values]) => {
      const time = readTime(key)
      return time ? [{ apparentTemperature: feltIn(values), ...values, time }] : []
    })
    .sort((a, b) => a.time.getTime() - b.time.getTime())
}

/** Not every server tells what it feels like. */
function feltIn({ temperature, humidity, windSpeed }: Partial<HourlyWeather>): number | undefined {
  if (temperature === undefined || humidity === undefined || windSpeed === undefined) return undefined
  return apparentTemperature(temperature, humidity, windSpeed)
}

export function nearestHourIndex(hours: { time: Date }[], now = presentTime()): number {
  return nearestIndex(
    hours.map(({ time }) => time.getTime()),
    now.getTime(),
  )
}

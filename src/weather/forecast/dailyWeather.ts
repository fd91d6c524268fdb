import { clamp } from '../../base/numbers'
import { anyRecord, type LooseRecord, number, text, wholeNumber } from '../../base/readers'
import { dayFromKey } from '../../common/days'
import { dayKeyOf, gather, metresPerSecond, type Series } from './weatherSeries'

/** One day, in the units of an hour. */
export interface DailyWeather {
  /** Its midnight in China. */
  date: Date
  skycon?: string
  temperatureMin?: number
  temperatureMax?: number
  apparentMin?: number
  apparentMax?: number
  pressure?: number
  /** 0..1 */
  humidity?: number
  windSpeed?: number
  /** Degrees that it comes from. */
  windDirection?: number
  gust?: number
  aqi?: number
  /** Whole percent. */
  precipitationProbability?: number
}

/** The names under which the series give a day's value, the mean first. */
const summaries = ['avg', 'value', 'max', 'min']

function firstOf<T>(keys: string[], read: (key: string) => T | undefined): T | undefined {
  for (const key of keys) {
    const found = read(key)
    if (found !== undefined) return found
  }
  return undefined
}

const dailyStat = (entry: LooseRecord) => firstOf(summaries, key => number(entry[key]))

/** Wind stands in the entry itself or in one of its summaries. */
function windPart(entry: LooseRecord, part: 'speed' | 'direction') {
  return firstOf(summaries, key => number(anyRecord(entry[key])?.[part])) ?? number(entry[part])
}

const dailyWind = (entry: LooseRecord) => ({
  windSpeed: metresPerSecond(windPart(entry, 'speed')),
  windDirection: windPart(entry, 'direction'),
})

function airQuality(value: unknown): number | undefined {
  const scales = anyRecord(value)
  return scales
    ? firstOf(['chn', 'CHN', 'usa', 'value'], key => wholeNumber(scales[key]))
    : wholeNumber(value)
}

const dailyAirQuality = (entry: LooseRecord) => ({
  aqi: firstOf(summaries, key => airQuality(entry[key])),
})

/** Up to 1 it is a fraction, above a percentage. */
function precipitationPercentOf(value: unknown): number | undefined {
  const chance = number(value)
  if (chance === undefined) return undefined
  return Math.round(clamp(chance <= 1 ? chance * 100 : chance, 0, 100))
}

/** Where two series tell the same, the later one counts. */
const dailySeries: Series<DailyWeather> = [
  ['temperature', entry => ({ temperatureMin: number(entry.min), temperatureMax: number(entry.max) })],
  ['skycon', entry => ({ skycon: text(entry.value) })],
  ['precipitation', entry => ({ precipitationProbability: precipitationPercentOf(entry.probability) })],
  ['apparent_temperature', entry => ({ apparentMin: number(entry.min), apparentMax: number(entry.max) })],
  ['pressure', entry => ({ pressure: dailyStat(entry) })],
  ['humidity', entry => ({ humidity: dailyStat(entry) })],
  ['gust', entry => ({ gust: metresPerSecond(dailyStat(entry)) })],
  ['wind_08h_20h', dailyWind],
  ['wind', dailyWind],
]
const airQualitySeries: Series<DailyWeather> = [
  ['aqi', dailyAirQuality],
  ['aqi_chn', dailyAirQuality],
]

/** The days after today, the nearest first. */
export function buildDailyWeather(section: LooseRecord | undefined, today: Date): DailyWeather[] {
  const days = gather<DailyWeather>(new Map(), section, dailySeries, dayKeyOf)
  gather(days, anyRecord(section?.air_quality), airQualitySeries, dayKeyOf)
  return [...days]
    .flatMap(([key, values]) => {
      const date = dayFromKey(key)
      return date && date > today ? [{ ...values, date }] : []
    })
    .sort((a, b) => a.date.getTime() - b.date.getTime())
}

import { clamp } from '../../base/numbers'
import {
  anyRecord,
  inside,
  type LooseRecord,
  listOf,
  map,
  named,
  number,
  oneOf,
  optional,
  type Reader,
  type RecordOf,
  record,
  text,
  under,
  wholeNumber,
} from '../../base/readers'
import { dayFromKey } from '../../common/days'
import { dangerKinds } from '../../shared/sky/danger'
import { kmh, numberIn, percent } from '../../shared/unitFactors'
import { byMoment, dayKeyOf } from './weatherSeries'

/** The mean first. */
const summaries = ['avg', 'value', 'max', 'min']

const inSummary = <T>(name: string, reader: Reader<T>) => named(name, optional(inside(summaries, reader)))

/** It stands in one of the day's summaries, or in the entry itself. That of the whole day comes before the daytime's. */
function dailyWind(part: 'speed' | 'direction', reader: Reader<number>) {
  const inEntry = inside(part, reader)
  const inItsSummary = inside(summaries, inEntry)
  return named(
    ['wind', 'wind_08h_20h'],
    optional((entry: unknown) => inItsSummary(entry) ?? inEntry(entry)),
  )
}

const inChineseScale = inside(['chn', 'CHN', 'usa', 'value'], wholeNumber)
const airQuality: Reader<number> = value => inChineseScale(value) ?? wholeNumber(value)

/** Up to 1 it is a fraction, above a percentage. */
const chance = map(number, value => clamp(value <= 1 ? value : value * percent, 0, 1))

/** In the units of an hour. */
const dailyWeather = {
  skycon: optional(under('skycon.value', text)),
  temperatureMin: optional(under('temperature.min', number)),
  temperatureMax: optional(under('temperature.max', number)),
  apparentMin: optional(under('apparent_temperature.min', number)),
  apparentMax: optional(under('apparent_temperature.max', number)),
  pressure: inSummary('pressure', number),
  humidity: inSummary('humidity', number),
  windSpeed: dailyWind('speed', numberIn(kmh)),
  windDirection: dailyWind('direction', number),
  gust: inSummary('gust', numberIn(kmh)),
  aqi: named(['aqi_chn', 'aqi'], optional(inside(summaries, airQuality))),
  chanceOfRain: optional(under('precipitation.probability', chance)),
  /** What closes some ground at some time of the day. */
  dangers: optional(under('danger.value', listOf(oneOf(...dangerKinds)))),
}
const readDay = record(dailyWeather)

export interface DailyWeather extends RecordOf<typeof dailyWeather> {
  /** Its midnight in China. */
  date: Date
}

/** The days after today, the nearest first. */
export function buildDailyWeather(section: LooseRecord | undefined, today: Date): DailyWeather[] {
  return [...byMoment({ ...section, ...anyRecord(section?.air_quality) }, dayKeyOf)]
    .flatMap(([key, told]) => {
      const date = dayFromKey(key)
      return date && date > today ? [{ ...readDay(told), date }] : []
    })
    .sort((a, b) => a.date.getTime() - b.date.getTime())
}

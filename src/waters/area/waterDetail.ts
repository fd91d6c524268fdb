import { dayOf, hourMs, midnightOf } from '../../base/chinaTime'
import { gcj02, positionUnder } from '../../base/coordinates'
import {
  flat,
  listOf,
  named,
  number,
  optional,
  orElse,
  type RecordOf,
  record,
  tagTexts,
  text,
  textOrEmpty,
} from '../../base/readers'
import { scoreAt } from '../../common/sky/heed'
import { fromKilometres } from '../../common/units'
import { judged, type Stretch } from '../../shared/sky/judgement'
import { kmh, numberIn } from '../../shared/unitFactors'
import { visitors } from '../activeAngler'
import { commonDetail } from '../commonDetail'
import { readGeometry } from '../onMap/waterFeature'
import { readSpeciesTrends } from './catchTrend'

const presentWeather = {
  /** The day's bite index, 0 to 100. */
  dayIndex: optional(number),
  /** °C */
  temperature: optional(number),
  skycon: named('weather', optional(text)),
  /** Degrees and m/s. */
  wind: optional(record({ direction: optional(number), speed: optional(numberIn(kmh)) })),
  /** Pascals */
  pressure: optional(number),
  /** Of what no list of dangers has, such as a river that rises. */
  warning: optional(text),
}

const waterWeather = {
  source: optional(text),
  hourlyIndex: orElse(listOf(record({ hour: textOrEmpty, index: orElse(number, 0) }), 48), []),
  ...presentWeather,
}

const waterDetail = {
  ...commonDetail,
  ...judged,
  id: optional(text),
  position: optional(flat(positionUnder(gcj02, 'centerLat', 'centerLon'))),
  /** Unlike in other answers, 0 says that the user is there. */
  distance: fromKilometres,
  reviews: named('commentNum', optional(number)),
  tags: orElse(tagTexts, []),
  ...visitors,
  /** All that were ever caught there. */
  species: named('fishTypeList', orElse(listOf(record({ fishId: text, fishName: text })), [])),
  /** Of the last thirty days. */
  trend: named('fishList', orElse(readSpeciesTrends, [])),
  geometry: optional(readGeometry),
  weather: optional(record(waterWeather)),
}

export type WaterWeather = RecordOf<typeof waterWeather>
export type WeatherNow = RecordOf<typeof presentWeather>

/** What the server tells of a lake or river. */
export type WaterDetail = RecordOf<typeof waterDetail>
export const readWaterDetail = record(waterDetail)

/** The answer without what it says of its day: the weather, and how the fish bite. */
export const withoutToday = (water: WaterDetail): WaterDetail => ({ ...water, weather: undefined })

/** What holds at this moment of what was told of the day. */
export function weatherNow(
  weather: WaterWeather | undefined,
  dangers: readonly Stretch[],
  now: Date,
): WaterWeather | undefined {
  if (!weather) return undefined
  const { dayIndex } = weather
  const midnight = midnightOf(dayOf(now))
  return {
    ...weather,
    dayIndex: dayIndex === undefined ? undefined : scoreAt(dangers, now.getTime(), dayIndex),
    hourlyIndex: weather.hourlyIndex.map(({ hour, index }) => ({
      hour,
      index: scoreAt(dangers, midnight + Number.parseInt(hour, 10) * hourMs, index),
    })),
  }
}

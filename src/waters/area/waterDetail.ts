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
  yesNo,
} from '../../base/readers'
import { throughDay } from '../../common/throughDay'
import { fromKilometres } from '../../common/units'
import { kmh, numberIn } from '../../shared/unitFactors'
import { visitors } from '../activeAngler'
import { commonDetail } from '../commonDetail'
import { readGeometry } from '../onMap/waterFeature'
import { readSpeciesTrends } from './catchTrend'

const weatherNow = {
  /** The day's bite index, 0 to 100. */
  dayIndex: optional(number),
  /** °C */
  temperature: optional(number),
  skycon: named('weather', optional(text)),
  /** Degrees and m/s. */
  wind: optional(record({ direction: optional(number), speed: optional(numberIn(kmh)) })),
  /** Pascals */
  pressure: optional(number),
  /** Of what is still to come today, such as a thunderstorm. */
  warning: optional(text),
  /** Whether it concerns whoever is there now or will be soon; missing when the server doesn't say. */
  isDangerNear: optional(yesNo),
}

const waterWeather = {
  source: optional(text),
  hourlyIndex: orElse(listOf(record({ hour: textOrEmpty, index: orElse(number, 0) }), 48), []),
  ...throughDay(weatherNow),
}

const waterDetail = {
  ...commonDetail,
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
export type WeatherNow = RecordOf<typeof weatherNow>

/** What the server tells of a lake or river. */
export type WaterDetail = RecordOf<typeof waterDetail>
export const readWaterDetail = record(waterDetail)

/** The answer without what it says of its day: the weather, and how the fish bite. */
export const withoutToday = (water: WaterDetail): WaterDetail => ({ ...water, weather: undefined })

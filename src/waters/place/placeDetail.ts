import {
  anyRecord,
  listOf,
  map,
  named,
  number,
  optional,
  type Reader,
  type RecordOf,
  record,
  text,
  wholeNumber,
  yesNo,
} from '../../common/values'
import { placePhoneText } from '../phone'
import { pictureUrls } from './placeRecords'

const range = { min: optional(number), max: optional(number) }
const spotAdvice = { score: optional(text), aiAdvice: optional(text) }
const spotWeather = { temperature: optional(record(range)), suggestion: optional(text) }
const goldenWindow = { startHour: optional(text), endHour: optional(text), avgScore: optional(text) }
const spotFigures = {
  goldenWindowList: optional(listOf(record(goldenWindow), 4)),
  catchRecordDaysFish: optional(listOf(record({ date: optional(text), count: optional(text) }), 4)),
}
const nearSpot = { id: optional(text), name: optional(text), distance: optional(number) }

/** A block in which nothing can be read is none. */
const filled = <T extends object>(reader: Reader<T>) =>
  optional(map(reader, block => (Object.keys(block).length > 0 ? block : undefined)))

const placeDetail = {
  name: optional(text),
  address: optional(text),
  lat: optional(number),
  lng: optional(named('lon', number)),
  /** Kilometres. */
  distance: optional(number),
  rating: optional(number),
  reviews: named('reviewNum', optional(number)),
  followed: optional(yesNo),
  layerDictType: optional(wholeNumber),
  sourceType: optional(text),
  feedbackTags: optional(listOf(text, 30)),
  aiAnalysis: filled(record(spotAdvice)),
  dayWeather: filled(record(spotWeather)),
  dataAnalysis: filled(record(spotFigures)),
  nearWaterSpotList: optional(listOf(record(nearSpot), 5)),
  /** Opened as they came. */
  nearbyWetMarketList: optional(listOf(anyRecord, 30)),
  pic: optional(text),
  picList: optional(pictureUrls),
  addressInfo: optional(record({ picList: optional(pictureUrls) })),
}
/** What the server tells of a spot, a bridge, a shop or a market; each has some of it. */
export type PlaceDetail = RecordOf<typeof placeDetail> & { phone?: string }
export type SpotAdvice = RecordOf<typeof spotAdvice>
export type SpotWeather = RecordOf<typeof spotWeather>
export type SpotFigures = RecordOf<typeof spotFigures>

const readFields = record(placeDetail)
export const readPlaceDetail: Reader<PlaceDetail> = map(anyRecord, answer => {
  const fields = readFields(answer)
  const phone = placePhoneText(answer)
  return fields && { ...fields, ...(phone && { phone }) }
})

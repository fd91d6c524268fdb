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
  tagTexts,
  text,
  wholeNumber,
  yesNo,
} from '../../base/values'
import { pictureUrls } from '../../common/imageUrl'
import { placePhoneText } from '../phone'
import { nearbySpot, spotAdvice, spotFigures, spotWeather } from '../spot/spotDetail'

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
  feedbackTags: optional(tagTexts),
  aiAnalysis: filled(record(spotAdvice)),
  dayWeather: filled(record(spotWeather)),
  dataAnalysis: filled(record(spotFigures)),
  nearWaterSpotList: optional(listOf(record(nearbySpot), 5)),
  /** Opened as they came. */
  nearbyWetMarketList: optional(listOf(anyRecord, 30)),
  pic: optional(text),
  picList: optional(pictureUrls),
  addressInfo: optional(record({ picList: optional(pictureUrls) })),
}
/** What the server tells of a spot, a bridge, a shop or a market; each has some of it. */
export type PlaceDetail = RecordOf<typeof placeDetail> & { phone?: string }

const readFields = record(placeDetail)
export const readPlaceDetail: Reader<PlaceDetail> = map(anyRecord, answer => {
  const fields = readFields(answer)
  const phone = placePhoneText(answer)
  return fields && { ...fields, ...(phone && { phone }) }
})

/*
 * Describes field by field how loose server records become typed places, and derives the types
 * from those descriptions. A short description serves the entries of lists, a longer one the
 * detail of a single place, which can itself contain such a list of markets.
 */
import { readGcj02 } from '../../base/coordinates'
import {
  anyRecord,
  flat,
  listOf,
  map,
  named,
  number,
  optional,
  orElse,
  type Reader,
  type RecordOf,
  record,
  text,
} from '../../base/readers'
import { picture, pictureUrls } from '../../common/imageUrl'
import { fromKilometresIfKnown } from '../../common/units'
import { commonDetail } from '../commonDetail'
import { placePhoneText } from '../phone'

const listedPlace = {
  id: text,
  name: optional(text),
  address: optional(text),
  city: named('cityname', optional(text)),
  position: optional(flat(readGcj02)),
  distance: fromKilometresIfKnown,
  rating: optional(number),
  pic: optional(text),
  picList: orElse(pictureUrls, []),
  /** Stands in for `pic`. */
  cover: optional(text),
}
/** A shop or market near another one. */
export type ListedPlace = RecordOf<typeof listedPlace>
/**
 * A list that can't be read becomes an empty one, so callers need no check for undefined.
 */
export const readListedPlaces = orElse(listOf(record(listedPlace), 30), [])

/**
 * The common fields come first, so a field of the same name below replaces the common reader.
 */
const placeDetail = {
  ...commonDetail,
  reviews: named('reviewNum', optional(number)),
  markets: named('nearbyWetMarketList', readListedPlaces),
  pic: optional(picture),
  picList: orElse(pictureUrls, []),
  tag: optional(text),
  openTime: optional(text),
  costPrice: optional(text),
  addressInfo: optional(
    record({
      picList: orElse(pictureUrls, []),
      commentImgList: orElse(pictureUrls, []),
      commentList: orElse(listOf(anyRecord), []),
    }),
  ),
}
/** What the server tells of a shop or a market; each has some of it. */
export type PlaceDetail = RecordOf<typeof placeDetail> & { phone?: string }

const readFields = record(placeDetail)
/**
 * The answer is read twice: once for the fields, and once as it came for the phone. If the fields
 * can't be read the result is empty too, without a phone; otherwise this phone replaces one among
 * the fields.
 */
export const readPlaceDetail: Reader<PlaceDetail> = map(anyRecord, answer => {
  const fields = readFields(answer)
  return fields && { ...fields, phone: placePhoneText(answer) }
})

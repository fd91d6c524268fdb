import { readGcj02 } from '../../base/coordinates'
import {
  flat,
  listOf,
  named,
  number,
  optional,
  orElse,
  type RecordOf,
  record,
  text,
  wholeMap,
  wholeNumber,
} from '../../base/readers'
import { catchTime } from '../../caught/catchTime'
import { picture } from '../../common/imageUrl'
import type { EmbeddedMapMarker } from '../../map/embeddedMapContent'
import { deployment } from '../../platform/deployment'

const catchSpot = {
  id: text,
  address: optional(text),
  province: named('provinceName', optional(text)),
  city: named('cityName', optional(text)),
  district: named('adName', optional(text)),
  position: optional(flat(readGcj02)),
  photo: named('pic', optional(picture)),
  /** Of how many catches. */
  count: named('fishingNum', optional(wholeNumber)),
  lastOuting: named('updateTime', optional(catchTime)),
}
const readCatchSpot = record(catchSpot)
/** Where the user has caught something. */
export type CatchSpot = RecordOf<typeof catchSpot>

const footprints = {
  total: optional(wholeNumber),
  spots: named('spotList', orElse(listOf(readCatchSpot, wholeMap), [])),
  /** Where he went most often. */
  top: named('spotTop', optional(readCatchSpot)),
  /** Days from one outing to the next. */
  daysBetween: named('avgDay', optional(number)),
}
export type CatchFootprints = RecordOf<typeof footprints>
export const readCatchFootprints = record(footprints)

/** Without those of which nobody knows where they are. */
export const markersOf = (spots: readonly CatchSpot[]): EmbeddedMapMarker[] =>
  spots.flatMap(({ id, address, position }) => (position ? { id, position, title: address, icon } : []))

const icon = `${deployment.imageHost}/common/map/dict/catchPoint.jpg`

/** "福建省·厦门市·思明区"; a city that is a province of its own stands once. */
export const regionOf = ({ province, city, district }: CatchSpot) =>
  [...new Set([province, city, district])].filter(Boolean).join('·')

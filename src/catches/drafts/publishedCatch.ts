import { gcj02 } from '../../base/coordinates'
import {
  anyRecord,
  listOf,
  map,
  named,
  number,
  optional,
  orElse,
  type Reader,
  record,
  text,
  textOrEmpty,
  yesNo,
} from '../../base/readers'
import { measure } from '../../caught/catchSummary'
import { catchTime } from '../../caught/catchTime'
import { type CaughtFish, readCaughtFish } from '../../fish/fishEntries'
import { type CatchDraft, newDraft } from './catchDraft'

const readPublished = record({
  catchId: named(['id', 'catchId'], text),
  /** As the server names them, to which they go back. */
  photos: named('picList', orElse(listOf(text), [])),
  fishTime: optional(map(catchTime, time => time.getTime())),
  showLocation: named('addressOpen', orElse(yesNo, true)),
  content: textOrEmpty,
  fishLength: optional(measure),
  fishWeight: optional(measure),
  waterDepth: optional(measure),
  fishLengthEs: orElse(yesNo, false),
  fishWeightEs: orElse(yesNo, false),
  isFishGuessed: named('recognised', orElse(yesNo, false)),
  isReleased: named('release', orElse(yesNo, false)),
  isShared: named('shareFriends', orElse(yesNo, false)),
})

const placeFields = record({
  lat: number,
  lng: named('lon', number),
  address: optional(text),
  adCode: optional(text),
  district: named('adName', optional(text)),
  provinceCode: optional(text),
  province: named('provinceName', optional(text)),
  cityCode: optional(text),
  city: named('cityName', optional(text)),
})
export const readPlace = map(placeFields, ({ lat, lng, ...place }) => ({
  ...place,
  position: gcj02(lat, lng),
}))

/** Without a species of its own, the answer would lend it the catch's id. */
export const readFish: Reader<CaughtFish> = answer =>
  text(anyRecord(answer)?.fishId) ? readCaughtFish(answer) : undefined

/** A published catch as a draft that would leave it as it is. */
export const readPublishedCatch: Reader<CatchDraft> = answer => {
  const published = readPublished(answer)
  if (!published) return undefined
  const { catchId } = published
  return newDraft({ ...published, id: `edit-${catchId}`, place: readPlace(answer), fish: readFish(answer) })
}

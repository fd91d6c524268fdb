import { readGcj02 } from '../../base/coordinates'
import {
  anyRecord,
  flat,
  listOf,
  map,
  named,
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

/** Without a species of its own, the answer would lend it the catch's id. */
export const readFish: Reader<CaughtFish> = answer =>
  text(anyRecord(answer)?.fishId) ? readCaughtFish(answer) : undefined

const readPlace = record({
  position: flat(readGcj02),
  address: optional(text),
  adCode: optional(text),
  district: named('adName', optional(text)),
  provinceCode: optional(text),
  province: named('provinceName', optional(text)),
  cityCode: optional(text),
  city: named('cityName', optional(text)),
})

const readPublished = record({
  catchId: named(['id', 'catchId'], text),
  /** As the server names them, to which they go back. */
  photos: named('picList', orElse(listOf(text), [])),
  stamped: named('stampedList', optional(listOf(text))),
  fishTime: optional(map(catchTime, time => time.getTime())),
  place: optional(flat(readPlace)),
  showLocation: named('addressOpen', orElse(yesNo, true)),
  fish: optional(flat(readFish)),
  isFishGuessed: named('recognised', orElse(yesNo, false)),
  content: textOrEmpty,
  fishLength: optional(measure),
  fishWeight: optional(measure),
  waterDepth: optional(measure),
  fishLengthEs: orElse(yesNo, false),
  fishWeightEs: orElse(yesNo, false),
  isReleased: named('release', orElse(yesNo, false)),
  isShared: named('shareFriends', orElse(yesNo, false)),
  withheldFor: optional(text),
})

/** A published catch as a draft that would leave it as it is. */
export const readPublishedCatch: Reader<CatchDraft> = map(readPublished, published =>
  newDraft({ ...published, id: `edit-${published.catchId}` }),
)

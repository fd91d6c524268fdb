/*
 * Translates a catch between the draft kept on the phone and the fields that the server takes and
 * sends. catchFields writes a draft out; readPublishedCatch reads a server answer back in, so that
 * an edit begins with what is published. Both directions rename the same things, such as
 * isReleased to release and province to provinceName, so a change to one usually needs its
 * counterpart in the other.
 */
import { latLon, readGcj02 } from '../../base/coordinates'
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
import { readCaughtFish } from '../../fish/fishEntries'
import type { Fields } from '../../net/signature'
import { forOwnServer } from '../../platform/deployment'
import type { CatchDraft } from './catchDrafts'

/** As the server takes a catch. */
export function catchFields(draft: CatchDraft): Fields {
  const { id, catchId, fishTime, fish, photos, place, content, isReleased, isShared } = draft
  const { fishLength, fishWeight, waterDepth, fishLengthEs, fishWeightEs } = draft
  // An edit goes out under the published id, a new catch with the draft's own id as draftId.
  // Without a place, addressOpen is 0 and the names are empty strings.
  return {
    ...(catchId ? { id: catchId } : forOwnServer({ draftId: id })),
    ...forOwnServer({ recognised: draft.isFishGuessed ? 1 : 0, fishLengthEs, fishWeightEs }),
    fishTime,
    fishId: fish?.fishId,
    fishList: photos,
    content,
    fishLength,
    fishWeight,
    waterDepth,
    addressOpen: place?.showLocation ? 1 : 0,
    ...latLon(place?.position),
    address: place?.address ?? '',
    adCode: place?.adCode ?? '',
    adName: place?.district ?? '',
    provinceCode: place?.provinceCode ?? '',
    provinceName: place?.province ?? '',
    cityCode: place?.cityCode ?? '',
    cityName: place?.city ?? '',
    release: isReleased ? 1 : 0,
    shareFriends: isShared ? 1 : 0,
  }
}

/**
 * A missing shareFriends counts as not shared, whereas a stored draft without isShared counts as
 * shared.
 */
const readPublished = record({
  catchId: named(['id', 'catchId'], text),
  /** As the server names them, to which they go back. */
  photos: named('picList', orElse(listOf(text), [])),
  fishTime: optional(map(catchTime, time => time.getTime())),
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

/**
 * Read from the same level of the answer as the catch itself, as catchFields writes it. A missing
 * addressOpen counts as shown.
 */
const readPlace = record({
  position: flat(readGcj02),
  showLocation: named('addressOpen', orElse(yesNo, true)),
  address: optional(text),
  adCode: optional(text),
  district: named('adName', optional(text)),
  provinceCode: optional(text),
  province: named('provinceName', optional(text)),
  cityCode: optional(text),
  city: named('cityName', optional(text)),
})

/** A published catch as a draft that would leave it as it is. */
export const readPublishedCatch: Reader<CatchDraft> = answer => {
  const published = readPublished(answer)
  if (!published) return undefined
  // The id follows from the catch: catch 7 gives edit-7 however often it is read. With isQueued
  // false, it is not sent until the user hands it over.
  return {
    ...published,
    id: `edit-${published.catchId}`,
    place: readPlace(answer),
    // Without a species of its own, the record would lend it the catch's id.
    fish: anyRecord(answer)?.fishId ? readCaughtFish(answer) : undefined,
    isQueued: false,
    isTried: false,
  }
}

import { latLon, readGcj02 } from '../../base/coordinates'
import {
  flat,
  map,
  optional,
  orElse,
  type RecordOf,
  record,
  text,
  textOrEmpty,
  wholeNumber,
  yesNo,
} from '../../base/readers'
import { measure } from '../../caught/catchSummary'
import { roughWeight } from '../../fish/usualSize'
import { coordinatesText, type ReverseGeocodeResult } from '../../location/placeNames'

/** Seconds; some answers have milliseconds. */
const time = map(measure, value => (value > 1e12 ? value / 1000 : value))
/** Unless the user has set the measure himself. */
const isEstimate = orElse(yesNo, true)

/** Mostly under the server's names, as a card goes back to it. */
const quickCatch = {
  /** Missing until the server has the photo. */
  id: optional(text),
  /** The photo on the phone, as a reference. */
  localImg: textOrEmpty,
  /** On the image host. */
  fishPic: optional(text),
  /** By which the photo is known again. */
  hash: textOrEmpty,
  status: orElse(wholeNumber, 0),
  fishId: optional(text),
  fishName: optional(text),
  fishImage: optional(text),
  /** "是" or "否". */
  protectedAnimal: optional(text),
  /** Centimetres. */
  fishLength: optional(measure),
  fishLengthEs: isEstimate,
  /** Kilograms. */
  fishWeight: optional(measure),
  fishWeightEs: isEstimate,
  address: optional(text),
  position: optional(flat(readGcj02)),
  adName: optional(text),
  adCode: optional(text),
  cityName: optional(text),
  provinceName: optional(text),
  cityCode: optional(text),
  /** 1 when the user wants others to see the place. */
  addressOpen: optional(wholeNumber),
  fishTime: optional(time),
  fishTimeUpdate: optional(wholeNumber),
  content: optional(text),
  release: orElse(wholeNumber, 0),
  shareFriends: orElse(wholeNumber, 1),
  systemAvatar: optional(text),
  systemNickname: optional(text),
  /** Of the catch that has become of it. */
  detailId: optional(text),
  /** How large the species grows. */
  maxFishLength: optional(measure),
  maximumWeight: optional(measure),
  /** Why the photo could not be handed over. The user can try again. */
  failure: optional(text),
}

/** A photo of a caught fish on its way to being a catch: a card of the quick record. */
export type QuickCatch = RecordOf<typeof quickCatch>
export const readQuickCatch = record(quickCatch)

/** As the server takes it and the phone keeps it. */
export const cardFields = ({ position, ...card }: QuickCatch) => ({ ...card, ...latLon(position) })

/** Kilograms; an estimate is a rough one. */
export const weightOf = ({ fishWeight, fishWeightEs }: QuickCatch) =>
  fishWeight && fishWeightEs ? roughWeight(fishWeight) : fishWeight

/** What its place is called. Out at sea only its coordinates tell. */
export const placeNameOf = ({ position, address }: QuickCatch): string | undefined =>
  position && (address ?? coordinatesText(position))

/** What a place is called, as cards have it. */
export const placeNamesOf = (names: ReverseGeocodeResult['names']) => ({
  address: names.address,
  adName: names.district,
  adCode: names.adCode,
  cityName: names.city,
  cityCode: names.cityCode,
  provinceName: names.province,
})

const status = { onItsWay: 0, beingNamed: 1, ready: 2, saved: 3, cancelled: -1 }

/** The photo has yet to be handed over. */
export const unsent = { id: undefined, status: status.onItsWay }
export const isUnsent = (card: QuickCatch) => !card.id && card.status === status.onItsWay
/** Nothing can be done with it yet. */
export const isPending = (card: QuickCatch) =>
  card.status === status.onItsWay || card.status === status.beingNamed
/** The user can correct it, and save or cancel it. */
export const isReady = (card: QuickCatch) => card.status === status.ready
export const isSaved = (card: QuickCatch) => card.status === status.saved
export const isFinished = (card: QuickCatch) => isSaved(card) || card.status === status.cancelled

export const saved = (card: QuickCatch, detailId?: string) => ({ ...card, status: status.saved, detailId })
export const cancelled = (card: QuickCatch) => ({ ...card, status: status.cancelled })

/** What the server knows of it by now; what it leaves out stays as the photo told it. */
export const answered = (card: QuickCatch, { hash, localImg, ...answer }: QuickCatch): QuickCatch => ({
  ...card,
  ...answer,
  failure: undefined,
})

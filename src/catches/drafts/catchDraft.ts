import { readGcj02 } from '../../base/coordinates'
import { readEditTimes } from '../../base/editTimes'
import { randomId } from '../../base/randomId'
import {
  anyText,
  listOf,
  number,
  oneOf,
  optional,
  orElse,
  type RecordOf,
  record,
  text,
  wholeNumber,
  yesNo,
} from '../../base/readers'
import { readCaughtFish } from '../../fish/fishEntries'
import { placeNameFields } from '../../location/locationFix'
import type { PhotoInfo } from '../../media/photoInfo'
import { referenceTo } from '../../media/picture'

const place = {
  ...placeNameFields,
  adCode: optional(text),
  provinceCode: optional(text),
  position: readGcj02,
  /** That has told it. Missing where the user has chosen the place himself. */
  photo: optional(text),
}

const state = {
  /** A queued one goes out by itself as soon as it can, and a withdrawn one is taken back from the server. */
  is: oneOf('open', 'queued', 'refused', 'published', 'withdrawn'),
  /** In words for the user. */
  why: optional(text),
}

/** Of a photo that the server looks at: it names the fish, and the user corrects what it says. */
export const card = {
  /** Of the photo as it lay in the album. */
  hash: text,
  /** Missing until the server has the photo. */
  id: optional(text),
  isNamed: orElse(yesNo, false),
  /** These go back to the server as they came. */
  fishPic: optional(text),
  fishTimeUpdate: optional(wholeNumber),
  systemAvatar: optional(text),
  systemNickname: optional(text),
  /** The photo may show a fish that nobody may take home. */
  warning: optional(text),
}

export const catchDraft = {
  /** The same for every try to publish, so that the server keeps one catch. */
  id: text,
  /** The published catch that it changes, or that has come of it. */
  catchId: optional(text),
  /** References to photos on this phone, and addresses of those that a published catch has already. */
  photos: orElse(listOf(text), []),
  /** Those of a published catch that bear a stamp with their place. */
  stamped: optional(listOf(text)),
  /** When the first photo was taken, in milliseconds. */
  fishTime: optional(number),
  place: optional(record(place)),
  /** Whether others may see the place. */
  showLocation: orElse(yesNo, false),
  fish: optional(readCaughtFish),
  /** The species was recognised on a photo, and the user has not chosen it himself. */
  isFishGuessed: orElse(yesNo, false),
  content: orElse(anyText, ''),
  /** Centimetres, kilograms and metres. */
  fishLength: optional(number),
  fishWeight: optional(number),
  waterDepth: optional(number),
  /** Nobody has measured it: it is that of a usual fish of its species. */
  fishLengthEs: orElse(yesNo, false),
  fishWeightEs: orElse(yesNo, false),
  isReleased: orElse(yesNo, false),
  isShared: orElse(yesNo, true),
  /** Why an admin lets nobody else see it. */
  withheldFor: optional(text),
  state: record(state),
  /** It was sent once, so the server may have it although no answer came. */
  isTried: orElse(yesNo, false),
  /** What the user has changed since the server knows it, or may do so. */
  edits: orElse(readEditTimes, {}),
  card: optional(record(card)),
}

/** A catch as the user fills it in, in the form or on a card. It stays on the phone until the server has it. */
export type CatchDraft = RecordOf<typeof catchDraft>

/** Where a photo was taken, as far as it tells. */
export const placeOfPhoto = ({ id, position }: PhotoInfo): CatchDraft['place'] =>
  position && { position, photo: referenceTo(id) }

export const newDraft = (changes: Partial<CatchDraft> = {}): CatchDraft => ({
  id: randomId(),
  photos: [],
  showLocation: false,
  isFishGuessed: false,
  content: '',
  fishLengthEs: true,
  fishWeightEs: true,
  isReleased: false,
  isShared: true,
  state: { is: 'open' },
  isTried: false,
  edits: {},
  ...changes,
})

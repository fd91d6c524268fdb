import { compareStructural } from 'mobx'
import { readGcj02 } from '../../base/coordinates'
import { readEditTimes } from '../../base/editTimes'
import { randomId } from '../../base/randomId'
import {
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
import { referenceTo, webAddressOf } from '../../media/picture'
import { storedFields } from '../../shared/catchFields'

const place = {
  ...placeNameFields,
  adCode: optional(text),
  provinceCode: optional(text),
  position: readGcj02,
  /** That has told it. Missing where the user has chosen the place himself. */
  photo: optional(text),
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

const words = {
  ...storedFields,
  /** References to photos on this phone, and addresses of those that a published catch has already. */
  photos: orElse(listOf(text), []),
  fish: optional(readCaughtFish),
  place: optional(record(place)),
}

/** What somebody tells of his catch. */
export type CatchWords = RecordOf<typeof words>

const version = {
  ...words,
  /** When he has decided what since the server knows the catch, or may do so. */
  edits: orElse(readEditTimes, {}),
}
/** The same at one moment, with what has come of it. */
export type Version = RecordOf<typeof version>

export const catchDraft = {
  /** The same for every try to publish, so that the server keeps one catch. */
  id: text,
  /** The published catch that it changes, or that has come of it. */
  catchId: optional(text),
  /** What the user sees: he is changing it, unless it is as he has handed it over. */
  ...version,
  /** This goes out by itself as soon as it can, whatever he begins to change. */
  handedOver: optional(record(version)),
  /** Of a published catch: as it was before this draft. */
  before: optional(record(words)),
  /**
   * It was sent once, so the server may have it although no answer came. The maker's is asked for it by the address of
   * its first photo and its hour, until that has told its number.
   */
  tried: optional(
    record({
      catchId: optional(text),
      photo: optional(text),
      fishTime: optional(number),
      /** That server's list lacked it when it was withdrawn. It may still be saving it. */
      isMissing: optional(yesNo),
    }),
  ),
  /** A finished card stays in sight for the rest of a visit, and what is withdrawn until the server has heard it. */
  end: optional(oneOf('published', 'withdrawn')),
  /** For the user: why the server has refused it, or why it has ended. */
  why: optional(text),
  /** When its decisions were made as the server has them. */
  known: orElse(readEditTimes, {}),
  /** Photos of a published catch that bear a stamp with their place. */
  stamped: optional(listOf(text)),
  /** Why an admin lets nobody else see it. */
  withheldFor: optional(text),
  card: optional(record(card)),
}

/** A catch as the user fills it in, in the form or on a card. It stays on the phone until the server has it. */
export type CatchDraft = RecordOf<typeof catchDraft>

const wordNames = Object.keys(words) as (keyof CatchWords)[]

export const wordsOf = (draft: CatchWords) =>
  Object.fromEntries(wordNames.map(name => [name, draft[name]])) as unknown as CatchWords

export const versionOf = (draft: Version): Version => ({ ...wordsOf(draft), edits: draft.edits })

/** As what the server knows it if it has arrived. */
export const triedAs = ({
  catchId,
  photos: [photo = ''],
  fishTime,
}: CatchWords & { catchId?: string }): CatchDraft['tried'] => ({
  catchId,
  photo: webAddressOf(photo),
  fishTime,
})

/** It goes out as soon as it can. */
export const isWaiting = ({ handedOver }: CatchDraft) => handedOver !== undefined

/** Whether it holds something that the user has not handed over. */
export const isBeingChanged = ({ handedOver, edits }: CatchDraft) =>
  !handedOver || !compareStructural(handedOver.edits, edits)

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
  edits: {},
  known: {},
  ...changes,
})

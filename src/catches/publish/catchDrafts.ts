import { readGcj02 } from '../../base/coordinates'
import {
  anyText,
  listOf,
  named,
  number,
  optional,
  orElse,
  type RecordOf,
  record,
  text,
  yesNo,
} from '../../base/readers'
import { readCaughtFish } from '../../fish/fishEntries'
import { roughWeight, weightAt } from '../../fish/usualSize'
import { placeNameFields } from '../../location/locationFix'
import { photosOf, removePhoto, waitingPhotos } from '../../media/uploads/waitingPhotos'
import { RecordList } from '../../store/RecordList'
import { writeRecords } from '../../store/writeRecords'

const place = {
  ...placeNameFields,
  adCode: optional(text),
  provinceCode: optional(text),
  position: readGcj02,
  /** Whether others may see it. */
  showLocation: yesNo,
}

const catchDraft = {
  /** The same for every try to publish, so that the server keeps one catch. */
  id: text,
  /** The published catch that it changes. */
  catchId: optional(text),
  /** References to photos on this phone, and addresses of those that a published catch has already. */
  photos: orElse(listOf(text), []),
  /** When the first photo was taken, in milliseconds. */
  fishTime: optional(number),
  place: optional(record(place)),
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
  /** Handed over: it goes out by itself as soon as it can. */
  isQueued: named(['isQueued', 'isSent'], orElse(yesNo, false)),
  /** It was sent once, so the server may have it although no answer came. */
  isTried: named(['isTried', 'isSent'], orElse(yesNo, false)),
  /** Why the server did not take it. */
  refusal: optional(text),
}

/** A catch as the user fills it in. It stays on the phone until the server has it. */
export type CatchDraft = RecordOf<typeof catchDraft>

/** That of a usual fish of its species and length. */
export function estimatedWeight({ fish, fishLength }: Pick<CatchDraft, 'fish' | 'fishLength'>) {
  const weight = fish && weightAt(fishLength, fish)
  return weight && roughWeight(weight)
}

export const catchDrafts = new RecordList<CatchDraft>('catch_drafts', { read: record(catchDraft) })

export const removeDraft = (id: string) =>
  writeRecords(write => {
    for (const photo of photosOf('catch', id)) removePhoto(write, photo.id)
    write.remove(catchDrafts, id)
  })

/** What the user had begun to change on a catch that is gone now. */
export async function removeEdits(goneId: string) {
  await Promise.all([catchDrafts.load(), waitingPhotos.load()])
  const edits = catchDrafts.items.filter(({ catchId }) => catchId === goneId)
  await Promise.all(edits.map(({ id }) => removeDraft(id)))
}

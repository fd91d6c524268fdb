import { type EditTimes, laterEdits } from '../../src/base/editTimes'
import {
  catchParts,
  type PartFields,
  photoPart,
  photosWithEdits,
  withEdits,
} from '../../src/shared/catchEdits'
import type { ServerParts } from '../api'
import { refuseMissing } from '../pictures/ownPictures'
import type { Catch } from './catch'
import type { NewCatch } from './catches'
import type { ToldCatch } from './toldCatch'

const fields: PartFields<NewCatch> = {
  fish: ['speciesId', 'isRecognised'],
  fishTime: ['caughtAt'],
  content: ['content'],
  fishLength: ['length', 'isLengthEstimated'],
  fishWeight: ['weight', 'isWeightEstimated'],
  waterDepth: ['depth'],
  place: ['position', 'address'],
  showLocation: ['isPlaceHidden'],
  isReleased: ['isReleased'],
  isShared: ['isShared'],
}

type Stores = Pick<ServerParts, 'catches' | 'pictures'>

export function publishCatch({ catches, pictures }: Stores, told: NewCatch): number {
  refuseMissing(pictures, told.pictures ?? [])
  return catches.publish(told)
}

export function removeCatch({ catches, pictures }: Stores, { id, userId, pictures: shown }: Catch) {
  catches.remove(id)
  pictures.remove(shown, userId)
}

/** Earlier than any change, for phones that tell a new catch again without saying what was changed since. */
export const atPublication = 1

/**
 * Takes over what was changed later than here, so that a state which comes late or twice undoes nothing. Phones that
 * don't say what was changed tell all of it as of `untimed`.
 */
export function changeCatch(stores: Stores, known: Catch, told: ToldCatch, untimed: number) {
  const edits = told.edits ?? allEdits(toldBefore(known), told, stores.catches.editsOf(known.id), untimed)
  takeOver(stores, known, told, edits)
}

/** The same for another state of the catch, such as that of a server before a backup was put back. */
export const mergeCatch = (stores: Stores, known: Catch, other: Catch, edits: EditTimes) =>
  takeOver(stores, known, toldBefore(other), edits)

function takeOver(
  { catches, pictures }: Stores,
  known: Catch,
  told: NewCatch & Pick<Catch, 'pictures'>,
  edits: EditTimes,
) {
  const before = toldBefore(known)
  const times = catches.editsOf(known.id)
  const later = laterEdits(times, edits)
  if (Object.keys(later).length === 0) return
  const wanted = photosWithEdits(before.pictures, told.pictures, later)
  // Two phones may have taken off one photo each.
  const shown = wanted.length > 0 ? wanted : before.pictures
  const [added, gone] = [without(shown, before.pictures), without(before.pictures, shown)]
  refuseMissing(pictures, added)
  catches.edit(known.id, {
    ...withEdits<NewCatch>(before, { ...told, ...measuresTaken(before, told) }, later, fields),
    pictures: shown,
    edits: { ...times, ...later },
  })
  pictures.remove(gone, known.userId)
}

const without = (all: readonly string[], some: readonly string[]) => all.filter(each => !some.includes(each))

const toldBefore = ({ place, ...known }: Catch) => ({
  ...known,
  isShared: known.isSharingWished,
  position: place!.position,
  address: place!.text,
  depth: place!.depth,
})

const measures = [
  ['length', 'isLengthEstimated'],
  ['weight', 'isWeightEstimated'],
] as const

/** Those that somebody has taken, where only an estimate is told. */
const measuresTaken = (before: NewCatch, told: NewCatch) =>
  Object.fromEntries(
    measures
      .filter(([measure, isEstimated]) => told[isEstimated] && before[measure] && !before[isEstimated])
      .flatMap(names => names.map(name => [name, before[name]])),
  )

/** Such a phone doesn't know which photos were taken off, and repeats who may see the catch without a thought. */
function allEdits(
  before: NewCatch & Pick<Catch, 'pictures'>,
  told: ToldCatch,
  times: EditTimes,
  time: number,
) {
  const added = told.pictures.filter(each => !(photoPart(each) in times))
  const repeated = [
    ...(told.isPlaceHidden === before.isPlaceHidden ? ['showLocation'] : []),
    ...(told.isShared === before.isShared ? ['isShared'] : []),
  ]
  const parts = [...catchParts, ...[...before.pictures, ...added].map(photoPart)]
  return Object.fromEntries(without(parts, repeated).map(part => [part, time]))
}

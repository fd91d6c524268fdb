import { type EditTimes, laterEdits, notAfter } from '../../src/base/editTimes'
import {
  decisions,
  type OwnFields,
  photoDecision,
  photoIn,
  withDecisions,
} from '../../src/shared/catchFields'
import { refuse } from '../answers'
import type { ServerParts } from '../api'
import { refuseMissing } from '../pictures/ownPictures'
import type { Catch } from './catch'
import type { NewCatch } from './catches'
import type { ToldCatch } from './toldCatch'

/** Where the server has what the table of fields leaves open. */
const ownFields: OwnFields<WithPhotos> = { fish: ['speciesId'], place: ['position', 'address'] }

type Stores = Pick<ServerParts, 'catches' | 'pictures'>

export function publishCatch({ catches, pictures }: Stores, told: NewCatch): number {
  refuseMissing(pictures, told.photos ?? [])
  return catches.publish(told)
}

export function removeCatch({ catches, pictures }: Stores, { id, userId, photos }: Catch) {
  catches.remove(id)
  pictures.remove(photos, userId)
}

/** Earlier than any change, for phones that tell a new catch again without saying what was changed since. */
export const atPublication = 1

/**
 * Takes over what was changed later than here, so that a state which comes late or twice undoes nothing. Phones that
 * don't say what was changed tell all of it as of `untimed`. Who is banned may still let others see less.
 */
export function changeCatch(
  stores: Stores & Pick<ServerParts, 'anglers'>,
  known: Catch,
  told: ToldCatch,
  untimed: number,
) {
  const times = stores.catches.editsOf(known.id)
  const edits = told.edits
    ? notAfter(stores.catches.now(), told.edits, times)
    : allEdits(toldBefore(known), told, times, untimed)
  if (stores.anglers.silenceOf(known.userId) !== 'banned') return takeOver(stores, known, told, edits)
  const [less, more] = [true, false].map(isLess =>
    Object.fromEntries(Object.entries(edits).filter(([each]) => showsLess(told, each) === isLess)),
  ) as [EditTimes, EditTimes]
  takeOver(stores, known, told, less)
  if (Object.keys(laterEdits(times, more)).length > 0)
    refuse('您已被封禁，只能隐藏位置、取消分享或删除照片，其他修改没有保存')
}

/** Whether others see no more than before by what is told of this. */
function showsLess(told: ToldCatch, decision: string): boolean {
  if (decision === 'showLocation' || decision === 'isShared') return !told[decision]
  const photo = photoIn(decision)
  return photo === undefined ? decision === 'place' && !told.showLocation : !told.photos.includes(photo)
}

/** The same for another state of the catch, such as that of a server before a backup was put back. */
export const mergeCatch = (stores: Stores, known: Catch, other: Catch, edits: EditTimes) =>
  takeOver(stores, known, toldBefore(other), edits)

function takeOver({ catches, pictures }: Stores, known: Catch, told: WithPhotos, edits: EditTimes) {
  const before = toldBefore(known)
  const times = catches.editsOf(known.id)
  const later = laterEdits(times, edits)
  if (Object.keys(later).length === 0) return
  const merged = withDecisions(before, { ...told, ...measuresTaken(before, told) }, later, ownFields)
  const { photos } = merged
  const [added, gone] = [without(photos, before.photos), without(before.photos, photos)]
  refuseMissing(pictures, added)
  catches.edit(known.id, { ...merged, edits: { ...times, ...later } })
  pictures.remove(gone, known.userId)
}

type WithPhotos = NewCatch & Pick<Catch, 'photos'>

const without = (all: readonly string[], some: readonly string[]) => all.filter(each => !some.includes(each))

const toldBefore = ({ place, ...known }: Catch): WithPhotos => ({
  ...known,
  position: place!.position,
  address: place!.text,
})

const measures = [
  ['fishLength', 'fishLengthEs'],
  ['fishWeight', 'fishWeightEs'],
] as const

/** Those that somebody has taken, where only an estimate is told. */
const measuresTaken = (before: NewCatch, told: NewCatch) =>
  Object.fromEntries(
    measures
      .filter(([measure, isEstimated]) => told[isEstimated] && before[measure] && !before[isEstimated])
      .flatMap(names => names.map(name => [name, before[name]])),
  )

/** Such a phone doesn't know which photos were taken off, and repeats who may see the catch without a thought. */
function allEdits(before: WithPhotos, told: ToldCatch, times: EditTimes, time: number) {
  const added = told.photos.filter(each => !(photoDecision(each) in times))
  const repeated = (['showLocation', 'isShared'] as const).filter(name => told[name] === before[name])
  const decided = [...decisions, ...[...before.photos, ...added].map(photoDecision)]
  // Later than what its user has seen, also where this server's clock was ahead for a while.
  const dated = (each: string) => (time === atPublication ? time : Math.max(time, (times[each] ?? 0) + 1))
  return Object.fromEntries(without(decided, repeated).map(each => [each, dated(each)]))
}

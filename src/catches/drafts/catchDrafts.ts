import { observable, runInAction } from 'mobx'
import { recordWriter } from '../../base/readers'
import { tellUnsaved } from '../../common/popups/attempt'
import {
  loadPhotos,
  loseAddresses,
  photosOf,
  removePhoto,
  retryPhotos,
} from '../../media/uploads/waitingPhotos'
import { RecordList } from '../../store/RecordList'
import { type RecordWrite, writeRecords } from '../../store/writeRecords'
import { type CatchDraft, catchDraft } from './catchDraft'
import { changedDraft } from './changedDraft'
import { readStoredDraft } from './formerDrafts'

export const catchDrafts = new RecordList<CatchDraft>('catch_drafts', {
  read: readStoredDraft,
  write: recordWriter(catchDraft),
})

export const loadDrafts = () => Promise.all([catchDrafts.load(), loadPhotos()])

/** Those of the form, which are neither published nor given up. */
export const formDrafts = () =>
  catchDrafts.items.filter(({ card, state }) => !card && state.is !== 'withdrawn')

/** Those of the quick record, one for each photo. */
export const quickCards = () => catchDrafts.items.filter(({ card }) => card)

export const isFinished = ({ state }: CatchDraft) => state.is === 'published' || state.is === 'withdrawn'

/** The user changes it, and hears of it when the phone can't keep that. One that isn't stored yet is so then. */
export const changeDraft = (draft: CatchDraft, changes: Partial<CatchDraft>): Promise<void> =>
  catchDrafts.put(changedDraft(catchDrafts.get(draft.id) ?? draft, changes)).catch(tellUnsaved)

/** Open in the form. In memory alone: one that was only looked at still goes out if the app ends. */
const held = observable.set<string>()

/** It doesn't go out while the user is at it. */
export const holdDraft = ({ id }: CatchDraft) => runInAction(() => held.add(id))
export const releaseDraft = ({ id }: CatchDraft) => runInAction(() => held.delete(id))
export const isHeld = ({ id }: CatchDraft) => held.has(id)

/** From here on a service publishes it, whatever becomes of the page. Photos that were refused go again, too. */
export async function queueDraft(draft: CatchDraft) {
  await retryPhotos('catch', draft.id)
  await catchDrafts.put({ ...(catchDrafts.get(draft.id) ?? draft), state: { is: 'queued' } })
  releaseDraft(draft)
}

/** Takes it off the phone, with its photos. */
export function forgetDraft(write: RecordWrite, { id }: CatchDraft) {
  for (const photo of photosOf('catch', id)) removePhoto(write, photo.id)
  write.remove(catchDrafts, id)
}

/** Whether the server may hold something that would go with the draft. Of an edit only the changes go. */
export const isToldOf = ({ catchId, isTried, card }: CatchDraft) =>
  catchId === undefined && (isTried || card?.id !== undefined)

/**
 * The user wants it no more. The wish stays on the phone until the server has heard it, also when the draft has gone
 * out while he was asked.
 */
export function withdrawDraft(draft: CatchDraft) {
  const present = catchDrafts.get(draft.id) ?? { ...draft, isTried: true }
  return isToldOf(present) || present.card
    ? catchDrafts.put({ ...present, state: { is: 'withdrawn' } })
    : writeRecords(write => forgetDraft(write, present))
}

/** A card whose photo the server doesn't have yet. */
export const isUnsentCard = ({ card }: CatchDraft) => card !== undefined && card.id === undefined

export async function handOverAgain(draft: CatchDraft) {
  await retryPhotos('catch', draft.id)
  if (draft.state.is !== 'queued') await catchDrafts.put({ ...draft, state: { is: 'open' } })
}

/** The server knows nothing of the card any more, and maybe of its photo. */
export const loseCard = (draft: CatchDraft) =>
  writeRecords(write => {
    loseAddresses(write, 'catch', draft.id)
    const card = { ...draft.card!, id: undefined }
    write.put(catchDrafts, { ...draft, card, state: { is: 'refused', why: '保存失败' } })
  })

/** What the user had begun to change on a catch that is gone now. */
export async function forgetEdits(goneId: string) {
  await loadDrafts()
  const edits = catchDrafts.items.filter(({ catchId, card }) => catchId === goneId && !card)
  await writeRecords(write => {
    for (const edit of edits) forgetDraft(write, edit)
  })
}

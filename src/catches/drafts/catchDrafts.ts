import { observable, runInAction } from 'mobx'
import { record, recordWriter } from '../../base/readers'
import { tellUnsaved } from '../../common/popups/attempt'
import { waitingPhotoOf } from '../../media/picture'
import {
  loadPhotos,
  loseAddresses,
  photosOf,
  removePhoto,
  retryPhotos,
} from '../../media/uploads/waitingPhotos'
import { serverNow } from '../../net/serverClock'
import { RecordList } from '../../store/RecordList'
import { type RecordWrite, writeRecords } from '../../store/writeRecords'
import { type CatchDraft, catchDraft, triedAs, versionOf } from './catchDraft'
import { changedDraft } from './changedDraft'
import { hidingIn, noteHidden } from './hiddenLately'
import { takenBack } from './takenBack'

export const catchDrafts = new RecordList<CatchDraft>('catch_drafts', {
  read: record(catchDraft),
  write: recordWriter(catchDraft),
})

export const loadDrafts = () => Promise.all([catchDrafts.load(), loadPhotos()])

/** Those of the form, which are neither published nor given up. */
export const formDrafts = () => catchDrafts.items.filter(({ card, end }) => !card && !end)

/** Those of the quick record, one for each photo. */
export const quickCards = () => catchDrafts.items.filter(({ card }) => card)

export const isFinished = ({ end }: CatchDraft) => end !== undefined

/** Changes a draft as it is by then, unless it has gone, and lets go of photos that it shows no more. */
function updateDraft(write: RecordWrite, id: string, change: (draft: CatchDraft) => CatchDraft) {
  const present = catchDrafts.get(id)
  if (!present) return
  write.update(catchDrafts, id, change)
  const { photos, handedOver } = change(present)
  const shown = new Set([...photos, ...(handedOver?.photos ?? [])].map(waitingPhotoOf))
  for (const photo of photosOf('catch', id)) if (!shown.has(photo.id)) removePhoto(write, photo.id)
}

/** The same for one that may not be stored yet. */
export function storeDraft(write: RecordWrite, draft: CatchDraft, change: (draft: CatchDraft) => CatchDraft) {
  if (catchDrafts.get(draft.id)) updateDraft(write, draft.id, change)
  else write.put(catchDrafts, change(draft))
}

export const rewriteDraft = (id: string, change: (draft: CatchDraft) => CatchDraft) =>
  writeRecords(write => updateDraft(write, id, change))

/** What the user hides goes out ahead of the draft, which may wait for its photos or for others. */
async function hideAhead({ id }: CatchDraft) {
  const draft = catchDrafts.get(id)
  const isWithdrawn = draft?.end === 'withdrawn'
  const told = isWithdrawn || draft?.card ? draft : draft?.handedOver
  if (!draft || !told) return
  const isGone = isWithdrawn && draft.catchId === undefined && isToldOf(draft)
  await noteHidden(draft.catchId ?? id, isGone ? { isShared: serverNow() } : hidingIn(told))
}

/** The user changes it, and hears of it when the phone can't keep that. */
export async function changeDraft(draft: CatchDraft, changes: Partial<CatchDraft>) {
  try {
    await writeRecords(write => storeDraft(write, draft, present => changedDraft(present, changes)))
    // What is changed on a waiting card goes out with it.
    if (draft.card) await hideAhead(draft)
  } catch (error) {
    tellUnsaved(error)
  }
}

/** Open in the form. In memory alone: what was handed over still goes out if the app ends. */
const held = observable.set<string>()

/** Nothing goes out while the user is at it. */
export const holdDraft = ({ id }: CatchDraft) => runInAction(() => held.add(id))
export const releaseDraft = ({ id }: CatchDraft) => runInAction(() => held.delete(id))
export const isHeld = ({ id }: CatchDraft) => held.has(id)

/** From here on a service publishes it, whatever becomes of the page. Photos that were refused go again, too. */
export async function handOver(draft: CatchDraft) {
  await retryPhotos('catch', draft.id)
  await writeRecords(write =>
    storeDraft(write, draft, present => ({
      ...present,
      handedOver: versionOf(present),
      end: undefined,
      why: undefined,
    })),
  )
  releaseDraft(draft)
  await hideAhead(draft)
}

/** What was handed over stays so. Without that, all of the draft goes. */
export const dropChanges = (draft: CatchDraft) =>
  catchDrafts.get(draft.id)?.handedOver
    ? rewriteDraft(draft.id, present => ({ ...present, ...versionOf(present.handedOver!) }))
    : withdrawDraft(catchDrafts.get(draft.id) ?? draft)

/** Takes it off the phone, with its photos. */
export function forgetDraft(write: RecordWrite, { id }: CatchDraft) {
  for (const photo of photosOf('catch', id)) removePhoto(write, photo.id)
  write.remove(catchDrafts, id)
}

/** Whether the server may hold something that would go with the draft. */
export const isToldOf = ({ tried, card, catchId }: CatchDraft) =>
  tried !== undefined || (card?.id !== undefined && catchId === undefined)

/**
 * The user wants it no more, as it was when he was asked. If it has gone out since, the catch goes, too. The wish stays
 * on the phone until the server has heard it.
 */
export async function withdrawDraft(asked: CatchDraft) {
  const unwanted = (draft: CatchDraft): CatchDraft =>
    asked.catchId === undefined && draft.catchId !== undefined
      ? { ...draft, catchId: undefined, tried: { ...triedAs(draft), catchId: draft.catchId } }
      : draft
  const present = catchDrafts.get(asked.id) ?? { ...asked, tried: triedAs(asked) }
  await writeRecords(write =>
    isToldOf(unwanted(present)) || present.card
      ? storeDraft(write, present, draft => takenBack(unwanted(draft)))
      : forgetDraft(write, present),
  )
  await hideAhead(asked)
  if (!catchDrafts.get(asked.id)) await dropHiding(present)
}

/** What it alone would have hidden stays as it was. */
async function dropHiding({ catchId, before, handedOver }: CatchDraft) {
  if (!catchId || !handedOver) return
  const hidden = (['showLocation', 'isShared'] as const).filter(each => before?.[each] && !handedOver[each])
  await noteHidden(catchId, Object.fromEntries(hidden.map(each => [each, 0])))
}

/** A card whose photo the server doesn't have yet. */
export const isUnsentCard = ({ card }: CatchDraft) => card !== undefined && card.id === undefined

export async function retryDraft({ id }: CatchDraft) {
  await retryPhotos('catch', id)
  await rewriteDraft(id, draft => ({ ...draft, why: undefined }))
}

/** The server knows nothing of the card any more, and maybe of its photo. */
export const loseCard = ({ id }: CatchDraft) =>
  writeRecords(write => {
    loseAddresses(write, 'catch', id)
    updateDraft(write, id, draft => ({
      ...draft,
      card: { ...draft.card!, id: undefined },
      handedOver: undefined,
      why: '保存失败',
    }))
  })

/** What the user had begun to change on a catch that is gone now. */
export async function forgetEdits(goneId: string) {
  await loadDrafts()
  const edits = catchDrafts.items.filter(({ catchId, card }) => catchId === goneId && !card)
  await writeRecords(write => {
    for (const edit of edits) forgetDraft(write, edit)
  })
}

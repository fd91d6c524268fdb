/*
 * Watches the stored drafts and starts for each the one task that its state calls for: naming the
 * fish of a card, publishing or withdrawing. `taskOf` derives that task from the state alone, and
 * `begin` runs it only while `taskOf` still gives the same one. The tasks write their outcome back
 * to the draft, from which the next task follows. `underWay` keeps two tasks from the same draft
 * or catch, and `putOff` holds back withdrawals that would otherwise start again at once.
 */
import { observable, runInAction } from 'mobx'
import { minuteMs } from '../../base/chinaTime'
import { pause } from '../../common/pause'
import { showToast } from '../../common/popups/toast'
import { referenceTo, webAddressOf } from '../../media/picture'
import { photosOf, type WaitingPhoto, waitingPhotos } from '../../media/uploads/waitingPhotos'
import { isGone, mayPass } from '../../net/errors'
import { keepTrying } from '../../net/keepTrying'
import { sendInTurn, whileWanted } from '../../net/sendInTurn'
import { serverNow } from '../../net/serverClock'
import { deployment } from '../../platform/deployment'
import { logError, logWarning } from '../../platform/log'
import { session } from '../../store/session'
import { writeRecords } from '../../store/writeRecords'
import { deleteCatch, withdrawCatch } from '../api'
import { answered } from './cardAnswer'
import { cancelCard, handOverPhoto } from './cardApi'
import type { CatchDraft } from './catchDraft'
import {
  catchDrafts,
  forgetDraft,
  isFinished,
  isHeld,
  isToldOf,
  isUnsentCard,
  loadDrafts,
  retryDraft,
  rewriteDraft,
} from './catchDrafts'
import { hiddenBy, noteHidden } from './hiddenLately'
import { findPublished } from './makerCatches'
import { namedPlace, publishDraft, refuse, tell } from './publishDraft'

/**
 * Does what is due for each draft, whenever its owner is signed in. None waits for another, unless both are about the same
 * catch.
 */
export async function sendDrafts(signal: AbortSignal) {
  runInAction(() => putOff.clear())
  await loadDrafts()
  for (const draft of catchDrafts.items)
    if (isUnsentCard(draft) && !isFinished(draft)) await retryDraft(draft)
  const underWay = observable.set<string>()
  // Marks both the draft and its catch: an edit `edit-7` of catch 7 blocks `edit-7` and `7`, a new
  // catch only its own id.
  const begin = async (draft: CatchDraft) => {
    const { id, catchId = id } = draft
    const task = taskOf(draft)!
    runInAction(() => underWay.add(id).add(catchId))
    // Compares the functions themselves. When the user withdraws a draft during its publishing,
    // `taskOf` gives `withdraw` in place of `publishDraft`, and the running task is broken off.
    const isWanted = () => taskOf(catchDrafts.get(id)) === task
    await whileWanted(isWanted, signal, life => task(draft, life)).catch(async error => {
      if (signal.aborted) return
      logError('渔获发布中断', error)
      // During this minute the ids stay in `underWay`, so a task that fails unexpectedly isn't
      // repeated without a break.
      await pause(minuteMs)
    })
    runInAction(() => [id, catchId].map(each => underWay.delete(each)))
  }
  const isFree = ({ id, catchId = id }: CatchDraft) => !underWay.has(id) && !underWay.has(catchId)
  const next = () => catchDrafts.items.find(draft => isFree(draft) && taskOf(draft))
  // Not awaited, so that other drafts can start meanwhile. `begin` fills `underWay` before its
  // first wait, so `next` can't give the same draft twice.
  await sendInTurn(next, async draft => void begin(draft), signal)
}

/** Of withdrawals that the server wouldn't hear, or not yet. All are tried again at the next start. */
const putOff = observable.set<string>()
export const isPutOff = ({ id }: CatchDraft) => putOff.has(id)

/** Milliseconds in which the maker's server has saved a catch, or never will. */
const longestSaving = 2 * minuteMs

/** What its list lacks it may still be saving, so it is asked once more, later. */
async function askAgain({ id, tried }: CatchDraft) {
  // Must come before the draft is rewritten. It is still withdrawn, and `taskOf` would give
  // `withdraw` again immediately.
  runInAction(() => putOff.add(id))
  setTimeout(() => runInAction(() => putOff.delete(id)), longestSaving)
  await rewriteDraft(id, present => ({ ...present, tried: { ...tried, isMissing: true } }))
}

/**
 * Gives nothing before the waiting photos are loaded: with an empty list none would seem to be on
 * its way, and a draft would go out too early. A draft with an `end` is never published from here.
 * A card with a `why` isn't named again, so a refusal doesn't repeat itself.
 */
function taskOf(draft?: CatchDraft) {
  if (!draft || !session.signedIn || !waitingPhotos.loaded || isHeld(draft)) return undefined
  const { id, end, handedOver, why } = draft
  if (end) return end === 'withdrawn' && isToldOf(draft) && !putOff.has(id) ? withdraw : undefined
  const photos = photosOf('catch', id)
  const isUp = draft.photos.length > 0 && draft.photos.every(photo => webAddressOf(photo))
  if (isUnsentCard(draft) && why === undefined && isUp) return nameFish
  // One with a refused photo comes back, so that the user hears of it.
  const isOnItsWay = ({ id, address, refusal }: WaitingPhoto) =>
    !address && refusal === undefined && handedOver?.photos.includes(referenceTo(id))
  // Only photos of the version handed over count. If it has `a` and the user has since added `b`,
  // it goes out as soon as `a` has an address or a refusal.
  return handedOver && !photos.some(isOnItsWay) ? publishDraft : undefined
}

/**
 * `taskOf` gives this only when there is a photo and all have web addresses, on which the `!`
 * relies.
 */
async function nameFish({ id, card, photos: [photo = ''] }: CatchDraft, life: AbortSignal) {
  try {
    const send = () => handOverPhoto(webAddressOf(photo)!, card!.hash, life)
    const answer = await keepTrying(send, mayPass, life)
    // Taken from the store after the answer, since the place may have changed during the request.
    const place = await namedPlace(catchDrafts.get(id)?.place)
    if (!life.aborted) await rewriteDraft(id, present => answered({ ...present, place }, answer))
  } catch (error) {
    if (!life.aborted) await refuse(id, error, '保存失败')
  }
}

/**
 * Without a card the draft is forgotten once it is taken back. That of a card stays and loses the
 * card's id. It ends as published if the answer names a catch that remains.
 */
async function withdraw(draft: CatchDraft, life: AbortSignal) {
  const { id, card } = draft
  try {
    const take = () => takeBack(draft, life)
    const { catchId, words, isMissing } = await keepTrying(take, mayPass, life).catch(unlessGone)
    if (life.aborted) return
    if (isMissing) return await askAgain(draft)
    await noteHidden(draft.catchId ?? id, draft.catchId ? hiddenBy(draft) : { isShared: serverNow() })
    if (!card) return await writeRecords(write => forgetDraft(write, draft))
    await rewriteDraft(id, present => ({
      ...present,
      catchId,
      tried: undefined,
      card: { ...card, id: undefined },
      end: catchId ? 'published' : 'withdrawn',
    }))
    showToast(words ?? '已取消')
  } catch (error) {
    if (life.aborted) return
    logWarning('撤回渔获失败', error)
    // No timer takes it out again, unlike in `askAgain`: it rests until `sendDrafts` starts anew.
    runInAction(() => putOff.add(id))
  }
}

/** Somebody else has deleted it. */
const unlessGone = (error: unknown): TakenBack | Promise<never> =>
  isGone(error) ? {} : Promise.reject(error)

interface TakenBack {
  /** Of the catch that stays all the same. */
  catchId?: string
  words?: string
  /** The maker's server doesn't know it, or not yet. */
  isMissing?: boolean
}

async function takeBack(draft: CatchDraft, life: AbortSignal): Promise<TakenBack> {
  const { id, card } = draft
  // The catch was there before the edit, so it isn't deleted. The draft is sent instead, with the
  // words that `takenBack` has put into it.
  if (draft.catchId && !card) {
    await tell(draft, life)
    return {}
  }
  // Without `tried` nothing was sent and there is nothing to look for. If the catch isn't found,
  // the first look reports it missing. The second, with `isMissing` noted, accepts that it doesn't
  // exist and goes on.
  if (!deployment.ownServer && draft.tried) {
    const published = await findPublished(draft, life)
    if (published) await deleteCatch(published)
    else if (!draft.tried.isMissing) return { isMissing: true }
  }
  if (card?.id) return cancelCard(card.id, id, life)
  // The draft's own id is enough here, as `formFields` sent it along as `draftId`.
  if (deployment.ownServer) await withdrawCatch(id, life)
  return {}
}

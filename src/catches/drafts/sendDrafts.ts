import { showToast } from '../../common/popups/toast'
import { webAddressOf } from '../../media/picture'
import { photosOf, waitingPhotos } from '../../media/uploads/waitingPhotos'
import { mayPass } from '../../net/errors'
import { keepTrying } from '../../net/keepTrying'
import { sendInTurn, whileWanted } from '../../net/sendInTurn'
import { serverNow } from '../../net/serverClock'
import { deployment } from '../../platform/deployment'
import { logWarning } from '../../platform/log'
import { session } from '../../store/session'
import { writeRecords } from '../../store/writeRecords'
import { deleteCatch, withdrawCatch } from '../api'
import { answered } from './cardAnswer'
import { cancelCard, handOverPhoto } from './cardApi'
import type { CatchDraft } from './catchDraft'
import {
  catchDrafts,
  forgetDraft,
  handOverAgain,
  isFinished,
  isHeld,
  isToldOf,
  isUnsentCard,
  loadDrafts,
} from './catchDrafts'
import { formerCards } from './formerDrafts'
import { noteHidden } from './hiddenLately'
import { findPublished } from './makerCatches'
import { namedPlace, publishDraft, refuse } from './publishDraft'

/** Does what is due for each draft, one after the other, whenever its owner is signed in. */
export async function sendDrafts(signal: AbortSignal) {
  await loadDrafts()
  for (const draft of catchDrafts.items)
    if (isUnsentCard(draft) && !isFinished(draft)) await handOverAgain(draft)
  await Promise.all([
    sendInTurn(() => formerCards.items[0], takeOver, signal),
    sendInTurn(
      () => catchDrafts.items.find(taskOf),
      draft => {
        const task = taskOf(draft)!
        const isWanted = () => taskOf(catchDrafts.get(draft.id)) === task
        return whileWanted(isWanted, signal, life => task(draft, life))
      },
      signal,
    ),
  ])
}

const takeOver = (draft: CatchDraft) =>
  writeRecords(write => {
    write.remove(formerCards, draft.id)
    if (draft.state.is === 'open') write.put(catchDrafts, draft)
    else forgetDraft(write, draft)
  })

/** Of withdrawals that the server wouldn't hear; they are tried again at the next start. */
const putOff = new Set<string>()

function taskOf(draft?: CatchDraft) {
  if (!draft || !session.signedIn || !waitingPhotos.loaded || isHeld(draft)) return undefined
  const { id, state } = draft
  if (state.is === 'withdrawn') return isToldOf(draft) && !putOff.has(id) ? withdraw : undefined
  if (state.is !== 'open' && state.is !== 'queued') return undefined
  const photos = photosOf('catch', id)
  if (isUnsentCard(draft) && photos.length > 0 && photos.every(({ address }) => address)) return handOver
  // One with a refused photo comes back, so that the user hears of it.
  return state.is === 'queued' && photos.every(({ address, refusal }) => address ?? refusal)
    ? publishDraft
    : undefined
}

/** Has the fish on the photo named. */
async function handOver({ id, card, photos: [photo = ''] }: CatchDraft, life: AbortSignal) {
  try {
    const send = () => handOverPhoto(webAddressOf(photo)!, card!.hash, life)
    const answer = await keepTrying(send, mayPass, life)
    const place = await namedPlace(catchDrafts.get(id)?.place)
    if (!life.aborted) await catchDrafts.put(answered({ ...catchDrafts.get(id)!, place }, answer))
  } catch (error) {
    if (!life.aborted) await refuse(id, error, '保存失败')
  }
}

async function withdraw(draft: CatchDraft, life: AbortSignal) {
  const { id, card } = draft
  try {
    const { catchId, words } = await keepTrying(() => takeBack(draft, life), mayPass, life)
    if (life.aborted) return
    await noteHidden(id, { isShared: serverNow() })
    if (!card) return await writeRecords(write => forgetDraft(write, draft))
    const state = catchId ? ({ is: 'published' } as const) : draft.state
    await catchDrafts.put({ ...draft, catchId, state, isTried: false, card: { ...card, id: undefined } })
    showToast(words ?? '已取消')
  } catch (error) {
    if (life.aborted) return
    logWarning('撤回渔获失败', error)
    putOff.add(id)
  }
}

/** Gives the catch that stays all the same. */
async function takeBack(draft: CatchDraft, life: AbortSignal): Promise<{ catchId?: string; words?: string }> {
  const { id, card, isTried } = draft
  const published = isTried && !deployment.ownServer ? await findPublished(draft, life) : undefined
  if (published) await deleteCatch(published)
  if (card?.id) return cancelCard(card.id, life)
  if (deployment.ownServer) await withdrawCatch(id, life)
  return {}
}

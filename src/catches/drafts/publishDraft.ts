import { compareStructural } from 'mobx'
import { laterEdits } from '../../base/editTimes'
import { errorText } from '../../common/loading/LoadState'
import { showToast } from '../../common/popups/toast'
import { knownNames } from '../../location/locationFix'
import { addressAt } from '../../location/placeAddress'
import { waitingPhotoOf, webAddressOf } from '../../media/picture'
import { loseAddresses, photosOf, waitingPhotos } from '../../media/uploads/waitingPhotos'
import { ApiException, isGone, mayPass } from '../../net/errors'
import { keepTrying } from '../../net/keepTrying'
import { reportRetentionEvent } from '../../net/usageLog'
import { deployment, forOwnServer } from '../../platform/deployment'
import { withPhotosNamed } from '../../shared/catchFields'
import { serverCode } from '../../shared/serverCode'
import { writeRecords } from '../../store/writeRecords'
import { saveCatch } from '../api'
import { saveCard } from './cardApi'
import { type CatchDraft, isBeingChanged, triedAs, type Version, versionOf, wordsOf } from './catchDraft'
import { catchDrafts, forgetDraft, rewriteDraft } from './catchDrafts'
import { hiddenBy, noteHidden } from './hiddenLately'
import { findPublished, onTopOfPublished } from './makerCatches'
import { askAboutHidden, hideHome } from './mayShowPlace'
import { formFields } from './sentFields'

export async function publishDraft(draft: CatchDraft, life: AbortSignal) {
  const { id, card } = draft
  const [event, word] = draft.catchId ? ['edit', '编辑'] : ['publish', '发布']
  const report = (end: string, words: string) => card || reportRetentionEvent(`catch_${event}_${end}`, words)
  try {
    const { sent, catchId, words } = await keepTrying(() => send(id, life), mayPass, life)
    const { tried } = catchDrafts.get(id) ?? {}
    if (life.aborted || !(await settle(id, sent, catchId, life))) return
    await noteHidden(draft.catchId ?? catchId ?? id, hiddenBy(sent, draft.before))
    void askAboutHidden({ ...draft, ...sent, tried, catchId: draft.catchId ?? catchId })
    report('success', `渔获${word}成功`)
    showToast(card ? (words ?? '入护成功') : draft.catchId ? '更新成功' : '发布成功')
  } catch (error) {
    if (life.aborted) return
    const why = await refuse(id, error, card ? '入护失败' : '发布失败，请稍后重试')
    if (!why) return
    report('fail', why)
    showToast(why)
  }
}

/**
 * The server has this version, and what the user has begun to change since is an edit of it. Gives whether he has handed
 * over no other one meanwhile.
 */
async function settle(id: string, sent: Version, made: string | undefined, life: AbortSignal) {
  const isLast = () => compareStructural(catchDrafts.get(id)?.handedOver, sent)
  if (!isLast()) return false
  const draft = catchDrafts.get(id)!
  if (!draft.card && !isBeingChanged(draft)) {
    await writeRecords(write => forgetDraft(write, draft))
    return true
  }
  const find = () => findPublished(draft, life)
  const catchId = draft.catchId ?? made ?? (await keepTrying(find, mayPass, life))
  if (!isLast()) return false
  const before = { ...sent, photos: sent.photos.flatMap(photo => webAddressOf(photo) ?? []) }
  await rewriteDraft(id, present => ({
    ...present,
    catchId,
    before: wordsOf(before),
    handedOver: undefined,
    tried: undefined,
    edits: laterEdits(sent.edits, present.edits),
    known: { ...present.known, ...sent.edits },
    end: present.card && 'published',
  }))
  return true
}

/** Notes why the server did not take a draft. When it only lacks the photos, these go up again. */
export async function refuse(id: string, error: unknown, otherwise: string): Promise<string | undefined> {
  const isUp = photosOf('catch', id).some(({ address }) => address)
  if (isUp && error instanceof ApiException && error.code === serverCode.photosMissing) {
    await writeRecords(write => loseAddresses(write, 'catch', id))
    return undefined
  }
  const why = errorText(error, otherwise)
  // A restored server may not know the card. Then the next try hands the photo over anew.
  const isLost = isGone(error)
  await rewriteDraft(id, ({ card, ...draft }) => ({
    ...draft,
    card: card && isLost ? { ...card, id: undefined } : card,
    handedOver: undefined,
    why,
  }))
  return why
}

interface Told {
  /** Of the catch that has come of it, if the server says so. */
  catchId?: string
  /** For the user, instead of the usual ones. */
  words?: string
}

async function send(id: string, life: AbortSignal): Promise<Told & { sent: Version }> {
  await hideHome(catchDrafts.get(id)!, life)
  life.throwIfAborted()
  const draft = catchDrafts.get(id)!
  const sent = draft.handedOver!
  return { sent, ...(await tell({ ...draft, ...versionOf(sent) }, life)) }
}

/** Sends what a draft says, and notes before that the server may have it from now on. */
export async function tell(draft: CatchDraft, life: AbortSignal): Promise<Told> {
  const { named, hashList } = uploaded({ ...draft, place: await namedPlace(draft.place) })
  const whole = deployment.ownServer ? named : await onTopOfPublished(named, life)
  life.throwIfAborted()
  await rewriteDraft(draft.id, stored => ({ ...stored, tried: triedAs(whole) }))
  life.throwIfAborted()
  // The maker's server goes on with what was broken off, and then nobody knows what has come of it.
  const signal = deployment.ownServer ? life : new AbortController().signal
  if (whole.card) return saveCard(whole, signal)
  await saveCatch({ ...formFields(whole), ...forOwnServer({ hashList }) }, signal)
  return { catchId: whole.catchId }
}

/** With the addresses of its photos in place of their references. */
function uploaded(draft: CatchDraft) {
  const refused = draft.photos.map(photo => waitingPhotos.get(waitingPhotoOf(photo) ?? '')?.refusal)
  const refusal = refused.find(each => each !== undefined)
  if (refusal !== undefined) throw new Error(`有照片无法上传，请换一张：${refusal}`)
  const photos = draft.photos.filter(webAddressOf)
  if (photos.length === 0) throw new Error('照片已丢失，请重新添加')
  const edits = withPhotosNamed(draft.edits, photo => webAddressOf(photo) ?? photo)
  return {
    named: { ...draft, photos: photos.map(photo => webAddressOf(photo)!), edits },
    hashList: photos.map(photo => waitingPhotos.get(waitingPhotoOf(photo) ?? '')?.hash ?? ''),
  }
}

/** What was chosen without a network has no names yet. */
export async function namedPlace(place: CatchDraft['place']): Promise<CatchDraft['place']> {
  if (!place || place.city) return place
  const found = await addressAt(place.position)
  return { ...place, ...found?.names, ...knownNames(place) }
}

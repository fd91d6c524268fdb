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
import { photoPart } from '../../shared/catchEdits'
import { serverCode } from '../../shared/serverCode'
import { writeRecords } from '../../store/writeRecords'
import { saveCatch } from '../api'
import { saveCard } from './cardApi'
import type { CatchDraft } from './catchDraft'
import { catchDrafts, forgetDraft } from './catchDrafts'
import { hiddenBy, noteHidden } from './hiddenLately'
import { onTopOfPublished } from './makerCatches'
import { formFields } from './sentFields'

export async function publishDraft(draft: CatchDraft, life: AbortSignal) {
  const { id, card } = draft
  const [event, word] = draft.catchId ? ['edit', '编辑'] : ['publish', '发布']
  const report = (end: string, words: string) => card || reportRetentionEvent(`catch_${event}_${end}`, words)
  try {
    const { catchId, words, edits } = await keepTrying(() => send(id, life), mayPass, life)
    // What was changed meanwhile goes out next.
    if (life.aborted || catchDrafts.get(id)?.edits !== edits) return
    const present = catchDrafts.get(id)!
    if (card) await catchDrafts.put({ ...present, catchId, state: { is: 'published' } })
    else await writeRecords(write => forgetDraft(write, draft))
    await noteHidden(draft.catchId ?? catchId ?? id, hiddenBy(present, edits))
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

/** Notes why the server did not take a draft. When it only lacks the photos, these go up again. */
export async function refuse(id: string, error: unknown, otherwise: string): Promise<string | undefined> {
  const isUp = photosOf('catch', id).some(({ address }) => address)
  if (isUp && error instanceof ApiException && error.code === serverCode.photosMissing) {
    await writeRecords(write => loseAddresses(write, 'catch', id))
    return undefined
  }
  const why = errorText(error, otherwise)
  const { card, ...draft } = catchDrafts.get(id)!
  // A restored server may not know it. Then the next try hands the photo over anew.
  const present = card && isGone(error) ? { ...card, id: undefined } : card
  await catchDrafts.put({ ...draft, card: present, state: { is: 'refused', why } })
  return why
}

interface Sent {
  /** Those that the server has heard of. */
  edits: CatchDraft['edits']
  catchId?: string
  /** For the user, instead of the usual ones. */
  words?: string
}

async function send(id: string, life: AbortSignal): Promise<Sent> {
  const { edits } = catchDrafts.get(id)!
  const { draft, hashList } = uploaded(catchDrafts.get(id)!)
  const named = { ...draft, place: await namedPlace(draft.place) }
  const whole = deployment.ownServer ? named : await onTopOfPublished(named, life)
  life.throwIfAborted()
  if (!draft.isTried) await catchDrafts.put({ ...catchDrafts.get(id)!, isTried: true })
  if (whole.card) return { edits, ...(await saveCard(whole, life)) }
  await saveCatch({ ...formFields(whole), ...forOwnServer({ hashList }) }, life)
  return { edits }
}

/** With the addresses of its photos in place of their references. */
function uploaded(draft: CatchDraft) {
  const refused = photosOf('catch', draft.id).find(({ refusal }) => refusal !== undefined)
  if (refused) throw new Error(`有照片无法上传，请换一张：${refused.refusal}`)
  const photos = draft.photos.filter(webAddressOf)
  if (photos.length === 0) throw new Error('照片已丢失，请重新添加')
  const named = draft.photos.map(photo => [photoPart(photo), photoPart(webAddressOf(photo) ?? photo)])
  const names = Object.fromEntries(named)
  const edits = Object.entries(draft.edits).map(([part, time]) => [names[part] ?? part, time])
  return {
    draft: { ...draft, photos: photos.map(photo => webAddressOf(photo)!), edits: Object.fromEntries(edits) },
    hashList: photos.map(photo => waitingPhotos.get(waitingPhotoOf(photo) ?? '')?.hash ?? ''),
  }
}

/** What was chosen without a network has no names yet. */
export async function namedPlace(place: CatchDraft['place']): Promise<CatchDraft['place']> {
  if (!place || place.city) return place
  const found = await addressAt(place.position)
  return { ...place, ...found?.names, ...knownNames(place) }
}

import { errorText } from '../../common/loading/LoadState'
import { showToast } from '../../common/popups/toast'
import { knownNames } from '../../location/locationFix'
import { addressAt } from '../../location/placeAddress'
import { waitingPhotoOf } from '../../media/picture'
import { photosFor, waitingPhotos } from '../../media/uploads/waitingPhotos'
import { mayPass } from '../../net/errors'
import { keepTrying } from '../../net/keepTrying'
import { sendInTurn, whileWanted } from '../../net/sendInTurn'
import { reportRetentionEvent } from '../../net/usageLog'
import { session } from '../../store/session'
import { saveCatch } from '../api'
import { type CatchDraft, catchDrafts, draftPhotos, removeDraft } from './catchDrafts'
import { catchFields } from './catchForm'

/** Publishes what the user has handed over, one catch after the other, whenever its owner is signed in. */
export const publishDrafts = (signal: AbortSignal) =>
  sendInTurn(
    nextDraft,
    draft => {
      const isWanted = () => session.signedIn && catchDrafts.get(draft.id)?.isSent === true
      return whileWanted(isWanted, signal, life => publish(draft, life))
    },
    signal,
  )

/** Its photos are up, or will never be. */
const nextDraft = () =>
  session.signedIn && waitingPhotos.loaded
    ? catchDrafts.items.find(
        ({ id, isSent }) =>
          isSent && photosFor(draftPhotos, id).every(({ refusal }) => refusal !== undefined),
      )
    : undefined

async function publish(draft: CatchDraft, life: AbortSignal) {
  const kind = draft.catchId ? 'edit' : 'publish'
  const word = draft.catchId ? '编辑' : '发布'
  try {
    const whole = { ...draft, photos: addressesOf(draft), place: await namedPlace(draft.place) }
    await keepTrying(() => saveCatch(catchFields(whole), life), mayPass, life)
    await removeDraft(draft.id)
    reportRetentionEvent(`catch_${kind}_success`, `渔获${word}成功`)
    showToast(draft.catchId ? '更新成功' : '发布成功')
  } catch (error) {
    if (life.aborted) return
    const refusal = errorText(error, '发布失败，请稍后重试')
    await catchDrafts.put({ ...draft, isSent: false, refusal })
    reportRetentionEvent(`catch_${kind}_fail`, refusal)
    showToast(refusal)
  }
}

/** A photo that the phone has lost is left out; one that the storage refuses needs a decision of the user's. */
function addressesOf({ id, photos }: CatchDraft): string[] {
  const refused = photosFor(draftPhotos, id)[0]
  if (refused) throw new Error(`有照片无法上传，请换一张：${refused.refusal}`)
  const addresses = photos.filter(each => waitingPhotoOf(each) === undefined)
  if (addresses.length === 0) throw new Error('照片已丢失，请重新添加')
  return addresses
}

/** What was chosen without a network has no names yet. */
async function namedPlace(place: CatchDraft['place']): Promise<CatchDraft['place']> {
  if (!place || place.city) return place
  const found = await addressAt(place.position)
  return { ...place, ...found?.names, ...knownNames(place) }
}

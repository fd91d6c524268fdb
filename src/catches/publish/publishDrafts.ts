import { absoluteImageUrl } from '../../common/imageUrl'
import { errorText } from '../../common/loading/LoadState'
import { showToast } from '../../common/popups/toast'
import { knownNames } from '../../location/locationFix'
import { addressAt } from '../../location/placeAddress'
import { waitingPhotoOf, webAddressOf } from '../../media/picture'
import { photosOf, waitingPhotos } from '../../media/uploads/waitingPhotos'
import { mayPass } from '../../net/errors'
import { keepTrying } from '../../net/keepTrying'
import { sendInTurn, whileWanted } from '../../net/sendInTurn'
import type { Fields } from '../../net/signature'
import { reportRetentionEvent } from '../../net/usageLog'
import { forOwnServer } from '../../platform/deployment'
import { session } from '../../store/session'
import { saveCatch } from '../api'
import { fetchCatchRecords } from '../records/api'
import { type CatchDraft, catchDrafts, removeDraft } from './catchDrafts'
import { catchFields } from './catchForm'

/** Publishes what the user has handed over, one catch after the other, whenever its owner is signed in. */
export const publishDrafts = (signal: AbortSignal) =>
  sendInTurn(
    nextDraft,
    draft => {
      const isWanted = () => session.signedIn && catchDrafts.get(draft.id)?.isQueued === true
      return whileWanted(isWanted, signal, life => publish(draft, life))
    },
    signal,
  )

/** The next catch whose photos are all up; also one with a refused photo, so that the user hears of it. */
const nextDraft = () =>
  session.signedIn && waitingPhotos.loaded
    ? catchDrafts.items.find(
        ({ id, isQueued }) =>
          isQueued && photosOf('catch', id).every(({ address, refusal }) => address ?? refusal),
      )
    : undefined

async function publish(draft: CatchDraft, life: AbortSignal) {
  const kind = draft.catchId ? 'edit' : 'publish'
  const word = draft.catchId ? '编辑' : '发布'
  try {
    const photos = uploadedPhotos(draft)
    const whole = {
      ...draft,
      photos: photos.map(({ address }) => address),
      place: await namedPlace(draft.place),
    }
    const hashList = photos.map(({ hash }) => hash)
    await keepTrying(() => save(whole, forOwnServer({ hashList }), life), mayPass, life)
    await removeDraft(draft.id)
    reportRetentionEvent(`catch_${kind}_success`, `渔获${word}成功`)
    showToast(draft.catchId ? '更新成功' : '发布成功')
  } catch (error) {
    if (life.aborted) return
    const refusal = errorText(error, '发布失败，请稍后重试')
    await catchDrafts.put({ ...draft, isQueued: false, isTried: true, refusal })
    reportRetentionEvent(`catch_${kind}_fail`, refusal)
    showToast(refusal)
  }
}

function uploadedPhotos({ id, photos }: CatchDraft): { address: string; hash: string }[] {
  const refused = photosOf('catch', id).find(({ refusal }) => refusal !== undefined)
  if (refused) throw new Error(`有照片无法上传，请换一张：${refused.refusal}`)
  const uploaded = photos.flatMap(photo => {
    const address = webAddressOf(photo)
    const { hash = '' } = waitingPhotos.get(waitingPhotoOf(photo) ?? '') ?? {}
    return address ? [{ address, hash }] : []
  })
  if (uploaded.length === 0) throw new Error('照片已丢失，请重新添加')
  return uploaded
}

/** A catch that the server has got before, though its answer was lost, is changed and not published again. */
async function save(whole: CatchDraft, more: Fields, signal: AbortSignal) {
  const { id, catchId } = whole
  const draft = catchDrafts.get(id)
  const isRepeat = draft?.isTried && !catchId
  const known = isRepeat ? await findPublished(whole, signal) : undefined
  if (draft && !draft.isTried) await catchDrafts.put({ ...draft, isTried: true })
  await saveCatch({ ...catchFields({ ...whole, catchId: known ?? catchId }), ...more }, signal)
}

/** Gives the id of the user's own catch that has the same photo. */
async function findPublished({ fishTime = Infinity, photos }: CatchDraft, signal: AbortSignal) {
  const address = absoluteImageUrl(photos[0])
  for (let page = 1; ; page++) {
    const { items, pages } = await fetchCatchRecords({}, 'time', page, signal)
    const same = items.find(({ photo }) => photo === address)
    // Lists tell times by the second.
    const isPassed = items.some(({ fishTime: time }) => time && time.getTime() < fishTime - 1000)
    if (same || isPassed || page >= pages) return same?.id
  }
}

/** What was chosen without a network has no names yet. */
async function namedPlace(place: CatchDraft['place']): Promise<CatchDraft['place']> {
  if (!place || place.city) return place
  const found = await addressAt(place.position)
  return { ...place, ...found?.names, ...knownNames(place) }
}

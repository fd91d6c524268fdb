import { referenceTo } from '../../media/picture'
import { type PhotoTaker, sendPhoto } from '../../media/uploads/uploadPhotos'
import { fileOfPhoto, removePhoto, type WaitingPhoto, waitingPhotos } from '../../media/uploads/waitingPhotos'
import { requestErrorMessage } from '../../net/userTexts'
import { logInfo } from '../../platform/log'
import type { SyncRun } from '../../sync/SyncRun'
import { changeObject, findLiveObject, mapObjects } from '../mapObjectStore'

/** Photos of own objects wait under this kind. They go up with a backup, and not before. */
export const objectPhotos = 'map_object'

const isShown = ({ id, recordId }: WaitingPhoto) =>
  findLiveObject(recordId)?.attachments.includes(referenceTo(id)) ?? false

/** An object whose deletion has not been sent may come back, as another phone may have changed it. */
function isForgotten({ id, recordId }: WaitingPhoto): boolean {
  const object = mapObjects.get(recordId)
  const deleted = object?.deletedAt !== undefined && object.syncMeta.syncState === 'synced'
  return !object?.attachments.includes(referenceTo(id)) || deleted
}

/** Only the reference becomes an address: whatever else has changed meanwhile stays. */
const takeAddress: PhotoTaker = (write, { id, recordId }, address) => {
  const attachments = findLiveObject(recordId)?.attachments.map(each =>
    each === referenceTo(id) ? address : each,
  )
  if (attachments) changeObject(write, recordId, { attachments })
}

/** So many photos in a row that found no connection say that there is none. */
const mostLost = 3

/** Sends the photos that wait for a backup, and forgets those that no object shows any more. */
export async function uploadPendingAttachments(run: SyncRun): Promise<void> {
  const waiting = waitingPhotos.items.filter(({ kind }) => kind === objectPhotos)
  const photos = waiting.filter(isShown)
  const forgotten = waiting.filter(isForgotten)
  await run.write(write => {
    for (const { id } of forgotten) removePhoto(write, id)
  })
  let failed = 0
  for (let next = 0, lost = 0; next < photos.length && lost < mostLost; next++) {
    run.say(`正在上传照片 ${next + 1}/${photos.length}`)
    const subject = `photo ${photos[next]!.id}`
    const failure = await upload(photos[next]!, run.signal)
    lost = failure?.mayPass ? lost + 1 : 0
    run.failures.delete(subject)
    if (!failure) continue
    failed++
    run.failures.set(subject, failure.reason)
  }
  logInfo(
    `[CloudSync][AttachmentDebug][flush_result] attempted=${photos.length} uploaded=${photos.length - failed} failed=${failed} cleaned=${forgotten.length}`,
  )
}

/** Nothing when the photo is up, or no longer wanted. */
async function upload(
  photo: WaitingPhoto,
  signal: AbortSignal,
): Promise<{ reason: string; mayPass?: true } | undefined> {
  if (photo.refusal) return { reason: photo.refusal }
  try {
    if (!(await fileOfPhoto(photo.id))) return { reason: '本地文件不存在' }
    await sendPhoto(photo, { take: takeAddress }, signal)
  } catch (error) {
    signal.throwIfAborted()
    return { reason: requestErrorMessage(error, 'sync_failed'), mayPass: true }
  }
  signal.throwIfAborted()
  const left = waitingPhotos.get(photo.id)
  return left && { reason: left.refusal ?? 'sync_failed' }
}

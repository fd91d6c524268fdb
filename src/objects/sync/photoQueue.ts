import { sendPhoto } from '../../media/uploads/uploadPhotos'
import { removePhoto, type WaitingPhoto, waitingPhotos } from '../../media/uploads/waitingPhotos'
import { requestErrorMessage } from '../../net/userTexts'
import { logInfo } from '../../platform/log'
import type { SyncRun } from '../../sync/SyncRun'
import { mapObjects } from '../mapObjectStore'
import { objectName } from '../objectNames'
import { syncHandlers } from './syncHandlers'

/** How the records of its kind hold their photos; missing for photos that go up without a backup. */
const recordsOf = ({ kind }: WaitingPhoto) => syncHandlers.find(each => each.kind === kind)?.photos

/** After so many photos in a row without a connection, the others are not tried. */
const mostLost = 3

/** Those that no record shows any more. To be called once the run has heard whether the server was put back. */
export const forgetPhotos = (run: SyncRun) =>
  run.write(write => {
    for (const photo of waitingPhotos.items)
      if (recordsOf(photo)?.isForgotten(photo)) removePhoto(write, photo.id)
  })

/** Sends the photos that wait for a backup. */
export async function uploadPendingAttachments(run: SyncRun): Promise<void> {
  const photos = waitingPhotos.items.filter(photo => recordsOf(photo)?.isDue(photo))
  let failed = 0
  for (let next = 0, lost = 0; next < photos.length && lost < mostLost; next++) {
    run.say(`正在上传照片 ${next + 1}/${photos.length}`)
    const subject = `photo ${photos[next]!.id}`
    const { refusal } = photos[next]!
    // What was refused in an earlier backup may be taken now: it is tried once in each.
    const isTried = refusal !== undefined && run.failures.has(subject)
    const failure = isTried ? refused(photos[next]!, refusal) : await upload(photos[next]!, run)
    lost = failure?.mayPass ? lost + 1 : 0
    run.failures.delete(subject)
    if (!failure) continue
    failed++
    run.failures.set(subject, failure.reason)
  }
  logInfo(
    `[CloudSync][AttachmentDebug][flush_result] attempted=${photos.length} uploaded=${photos.length - failed} failed=${failed}`,
  )
}

interface Failure {
  reason: string
  mayPass?: true
}

/** Nothing when the photo is up, or no longer wanted. */
async function upload(photo: WaitingPhoto, run: SyncRun): Promise<Failure | undefined> {
  const { signal } = run
  try {
    await sendPhoto(photo, signal)
  } catch (error) {
    signal.throwIfAborted()
    return { reason: requestErrorMessage(error, 'sync_failed'), mayPass: true }
  }
  signal.throwIfAborted()
  const { address, refusal } = waitingPhotos.get(photo.id) ?? {}
  if (address) await run.write(write => recordsOf(photo)?.enterAddress(write, photo, address))
  return refusal === undefined ? undefined : refused(photo, refusal)
}

/** Names the record, which is sent without this photo. */
function refused({ recordId }: WaitingPhoto, refusal: string): Failure {
  const object = mapObjects.get(recordId)
  return { reason: object ? `“${objectName(object)}”的照片：${refusal}` : refusal }
}

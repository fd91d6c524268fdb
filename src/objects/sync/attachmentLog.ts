import { isOnPhone } from '../../media/picture'
import { waitingPhotos } from '../../media/uploads/waitingPhotos'
import { logInfo } from '../../platform/log'
import type { SyncRun } from '../../sync/SyncRun'
import { mapObjects } from '../mapObjectStore'
import { isRemote } from './attachmentRefs'
import { countReasons } from './failureReasons'

/** One line for whoever has to find out why photos don't arrive. */
export function logAttachments(stage: string, { startedAt, failures }: SyncRun) {
  const objects = mapObjects.live.filter(({ attachments }) => attachments.length > 0)
  const references = objects.flatMap(({ attachments }) => attachments)
  const local = references.filter(isOnPhone).length
  const remote = references.filter(isRemote).length
  const photos = waitingPhotos.items.filter(({ kind }) => kind === 'map_object')
  const refusals = photos.flatMap(({ refusal }) => refusal ?? [])
  const failed = [...failures.keys()].filter(subject => subject.startsWith('map_object '))
  const reasons = countReasons(refusals)
    .slice(0, 2)
    .map(([reason, count]) => `${reason} x${count}`)
  const figures = {
    since: startedAt,
    objectsWithAttachments: objects.length,
    localRefs: local,
    remoteUrls: remote,
    unknownRefs: references.length - local - remote,
    queuePending: photos.length - refusals.length,
    queueFailed: refusals.length,
    recentFailedObjectOps: failed.length,
    queueRecentFailedReasons: reasons.join(' ; ') || '-',
  }
  const text = Object.entries(figures).map(([name, value]) => `${name}=${value}`)
  logInfo(`[CloudSync][AttachmentDebug][${stage}] ${text.join(' ')}`)
}

/*
 * Writes log lines about the photos attached to map objects, sorting references into those on this
 * phone, those on the web and the rest. One function looks at a single outgoing operation and
 * speaks up only when something is odd; the other sums up all live objects, the upload queue and
 * the failures of the current run. Both only read and log, so neither changes what is sent.
 */
import { anyRecord, anyText, listOf } from '../../base/readers'
import { isOnPhone } from '../../media/picture'
import { waitingPhotos } from '../../media/uploads/waitingPhotos'
import { logInfo, logWarning } from '../../platform/log'
import type { SyncRun } from '../../sync/SyncRun'
import type { PushOperation } from '../../sync/syncApi'
import { mapObjects } from '../mapObjectStore'
import { countReasons } from './failureReasons'

/** By its path, or by its whole address. */
const isOnWeb = (reference: string) => /^(https?:\/)?\//i.test(reference)

/** Names photos that are neither on this phone nor on the web; the server gets them as they are. */
export function warnOfOddAttachments({ opId, localId, objectPayload }: PushOperation) {
  // A payload that is missing or has no readable list of attachments counts as having none, and so
  // ends at the early return.
  const all = listOf(anyText)(anyRecord(objectPayload)?.attachments) ?? []
  const odd = all.filter(each => each !== '' && !isOnPhone(each) && !isOnWeb(each))
  if (odd.length === 0) return
  const [local, remote] = [all.filter(isOnPhone).length, all.filter(isOnWeb).length]
  const counts = `attachments=${all.length} local=${local} remote=${remote} unsupported=${odd.length}`
  // The count covers all odd references but only the first two are quoted: five of them give
  // `unsupported=5` and two samples.
  logWarning(
    `[MapSync][Attachment] unsupported_attachment_ref opId=${opId} objectId=${localId} ${counts} samples=${odd.slice(0, 2).join('|')}`,
  )
}

/** One line for whoever has to find out why photos don't arrive. */
export function logAttachments(stage: string, { startedAt, failures }: SyncRun) {
  const objects = mapObjects.live.filter(({ attachments }) => attachments.length > 0)
  const references = objects.flatMap(({ attachments }) => attachments)
  const local = references.filter(isOnPhone).length
  const remote = references.filter(isOnWeb).length
  const photos = waitingPhotos.items.filter(({ kind, sent }) => kind === 'map_object' && !sent)
  // A photo without a refusal adds nothing here, so the length of this list is the number of
  // refused photos, and `queuePending` is what remains of the unsent ones.
  const refusals = photos.flatMap(({ refusal }) => refusal ?? [])
  // Failures are kept by subject, and other kinds of record share the map; the prefix picks out
  // those of map objects.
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

import { anyRecord, type LooseRecord } from '../../base/values'
import { waitingPhotoOf } from '../../media/picture'
import { serverNow } from '../../net/serverClock'
import { logWarning } from '../../platform/log'
import type { RecordWrite } from '../../store/writeRecords'
import { type MapObjectOperation, syncOperations } from '../../sync/operationQueue'
import type { PushEntry, PushSource } from '../../sync/pushChanges'
import type { SyncRun } from '../../sync/SyncRun'
import type { PushOperation } from '../../sync/syncApi'
import { takenByServer } from '../../sync/syncedRecord'
import { type MapObject, writeMapObject } from '../mapObject'
import { mapObjects } from '../mapObjectStore'
import { attachmentSummary, hasLocalAttachment, unsupportedAttachmentRefs } from './attachmentRefs'

const mostAtOnce = 100

export const objectSubject = (id: string) => `map_object ${id}`

/** The user wants it now, so nothing waits for its time; and what an earlier run has left halfway goes again. */
export const retryAllOperations = (run: SyncRun) =>
  run.write(write => {
    for (const operation of syncOperations.items)
      if (operation.status !== 'pending')
        write.put(syncOperations, {
          ...operation,
          status: 'pending',
          nextRetryAt: undefined,
          retryCount: operation.retryCount + (operation.status === 'sending' ? 1 : 0),
        })
  })

/** The objects that have changed, of each only one change at a time. */
export const objectsToPush =
  (run: SyncRun): PushSource =>
  async most => {
    const entries: PushEntry[] = []
    const held: MapObjectOperation[] = []
    for (const operation of dueOperations(run).slice(0, Math.min(most, mostAtOnce))) {
      const entry = entryOf(operation)
      if (hasLocalAttachment(entry.operation)) held.push(operation)
      else entries.push(entry)
    }
    if (held.length > 0) await holdBack(run, held)
    return entries.length > 0 || held.length === 0 ? entries : objectsToPush(run)(most)
  }

/** The server would only get references to files on this phone. */
async function holdBack(run: SyncRun, held: MapObjectOperation[]) {
  const reason = 'pending_local_attachment_upload'
  await run.write(write => {
    for (const operation of held) {
      run.failures.set(objectSubject(operation.objectId), reason)
      scheduleRetry(write, operation, reason)
    }
  })
}

/** Oldest first. What has failed in this run waits for the next one. */
function dueOperations({ failures }: SyncRun, now = serverNow()): MapObjectOperation[] {
  const objects = new Set<string>()
  return syncOperations.items
    .filter(
      ({ status, nextRetryAt = 0 }) => status === 'pending' || (status === 'failed' && nextRetryAt <= now),
    )
    .sort((a, b) => a.createdAt - b.createdAt)
    .filter(({ objectId }) => {
      const first = !objects.has(objectId)
      objects.add(objectId)
      return first && !failures.has(objectSubject(objectId))
    })
}

function entryOf(queued: MapObjectOperation): PushEntry {
  const { opId, objectId } = queued
  const object = mapObjects.get(objectId)
  const operation = operationOf(queued, object)
  const unsupported = unsupportedAttachmentRefs(operation)
  if (unsupported.length > 0)
    logWarning(
      `[MapSync][Attachment] unsupported_attachment_ref opId=${opId} objectId=${objectId} ${attachmentSummary(operation)}`,
    )
  // Of a repeated change the server may have an earlier state.
  const record = queued.retryCount === 0 ? object : undefined
  return {
    operation,
    subject: objectSubject(objectId),
    sending: write => write.put(syncOperations, { ...queued, status: 'sending', updatedAt: Date.now() }),
    taken(write, answer) {
      write.remove(syncOperations, opId)
      const now = mapObjects.get(objectId)
      if (now) write.put(mapObjects, takenByServer(now, { opId, record }, answer))
    },
    refused: (write, reason) => scheduleRetry(write, queued, reason),
  }
}

function operationOf(queued: MapObjectOperation, object?: MapObject): PushOperation {
  const { opId, opType, objectId, payload } = queued
  // Older versions queued a copy, which is all that is left of an object that has gone.
  const copy: LooseRecord = anyRecord(payload.object) ?? payload
  return {
    ...{ opId, opType, entityType: 'map_object', localId: objectId },
    remoteId: object?.remoteId ?? null,
    objectPayload: object ? writeMapObject(asSent(object)) : copy,
  }
}

/** Nobody waits for the photos of an object that has gone. */
const asSent = (object: MapObject): MapObject =>
  object.deletedAt === undefined
    ? object
    : { ...object, attachments: object.attachments.filter(each => !waitingPhotoOf(each)) }

/** 2 s after the first failure, then twice as long each time, up to ten minutes. */
function scheduleRetry(write: RecordWrite, operation: MapObjectOperation, reason: string, now = serverNow()) {
  write.put(syncOperations, {
    ...operation,
    status: 'failed',
    errorMessage: reason,
    nextRetryAt: now + Math.min(2000 * 2 ** operation.retryCount, 600_000),
    retryCount: operation.retryCount + 1,
    updatedAt: now,
  })
}

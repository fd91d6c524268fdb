import { laterEdits } from '../base/editTimes'
import type { LooseRecord } from '../base/readers'
import { forOwnServer } from '../platform/deployment'
import { isPlain, type SyncKind, syncKinds } from '../shared/syncKinds'
import type { SyncedList, SyncedRecord } from '../store/SyncedList'
import { newOperationId, withMeta } from '../store/syncMeta'
import type { PushEntry } from './pushChanges'
import type { recordPhotos } from './recordPhotos'
import { subjectOf } from './SyncedKind'
import type { Applied } from './syncApi'

/** Sends a record as it is now, and notes in it what the server answers. */
export function recordEntry<T extends SyncedRecord, Kind extends SyncKind>(
  list: SyncedList<T, Kind>,
  photos: ReturnType<typeof recordPhotos<T, Kind>>,
  record: T,
): PushEntry {
  const { kind } = list
  const { id, remoteId = null, updatedAt, syncMeta } = record
  const { payload } = syncKinds[kind]
  const opType = list.opType(record)
  const { edits, knownAtDeletion } = syncMeta
  return {
    operation: {
      opId: isPlain(kind)
        ? `${payload.replace('Payload', '')}_${id}_${updatedAt}`
        : syncMeta.opId || newOperationId(opType),
      opType,
      entityType: kind,
      localId: id,
      remoteId,
      [payload]: payloadOf(kind, list.form.write(photos.forOthers(record))),
      ...forOwnServer({ edits: photos.editsForOthers(edits), knownAtDeletion }),
    },
    subject: subjectOf(kind, id),
    accepted: (write, answer) =>
      write.update(list, id, now => photos.withMissingUnsent(acknowledged(now, record, answer))),
    refused: (write, lastSyncError) =>
      write.update(list, id, now => withMeta(now, { syncState: 'failed', lastSyncError })),
  }
}

/** In the documented form. */
function payloadOf(kind: SyncKind, { remoteId, syncMeta, ...payload }: LooseRecord): LooseRecord {
  if (isPlain(kind)) return payload
  const { edits: _, baseEdits: __, knownAtDeletion: ___, ...meta } = syncMeta as LooseRecord
  return { ...payload, remoteId, syncMeta: meta }
}

/** The record after the server has taken it as `sent`. What has changed since is still to be sent. */
function acknowledged<T extends SyncedRecord>(record: T, sent: T, answer: Partial<Applied> = {}): T {
  const { version: present, baseVersion = 0, edits } = record.syncMeta
  const dirtyFields = Object.keys(laterEdits(sent.syncMeta.edits, edits))
  // When the same change was sent twice, the answer names the version of the first time.
  const version = Math.max(answer.serverVersion ?? present + 1, baseVersion)
  const known = withMeta(record, {
    syncState: dirtyFields.length > 0 ? 'pending' : 'synced',
    version,
    baseVersion: version,
    baseEdits: sent.syncMeta.edits,
    lastSyncedAt: answer.updatedAtServer ?? Date.now(),
    dirtyFields,
  })
  return { ...known, remoteId: answer.remoteId ?? record.remoteId }
}

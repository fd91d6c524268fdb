import { anyRecord, type LooseRecord, text, wholeNumber } from '../base/readers'
import { uniqueMicroseconds } from '../base/uniqueTime'
import { deviceId } from '../store/deviceId'
import type { SyncMeta } from '../store/syncMeta'

/** When a record was deleted, according to a change: 0 when it was not, and nothing when the change doesn't say. */
function deletionIn(change: LooseRecord, payload: LooseRecord): unknown {
  const said = 'deletedAt' in change ? change : 'deletedAt' in payload ? payload : undefined
  return said && Math.max(0, wholeNumber(said.deletedAt) ?? 0)
}

/**
 * A record in its stored form as the server has it. Where the server says nothing of a field, it stays as it is
 * here. With null it says that a field is empty if the record can be without it, and else that it doesn't know.
 */
export function cloudRecord(
  id: string,
  change: LooseRecord,
  payload: LooseRecord,
  mayMiss: readonly string[],
  here?: LooseRecord,
): LooseRecord {
  const said = Object.entries(payload).filter(([name, value]) => value !== null || mayMiss.includes(name))
  const updatedAt = wholeNumber(payload.updatedAt) ?? wholeNumber(change.updatedAtServer) ?? Date.now()
  return {
    createdAt: updatedAt,
    ...here,
    ...Object.fromEntries(said),
    id,
    remoteId: text(change.remoteId) ?? text(payload.remoteId) ?? here?.remoteId,
    updatedAt,
    deletedAt: (deletionIn(change, payload) ?? here?.deletedAt) || null,
  }
}

/** What is known of a record when this phone has nothing to add to the server's state of it. */
export function syncedMeta(id: string, change: LooseRecord, payload: LooseRecord, here?: SyncMeta): SyncMeta {
  const meta = anyRecord(payload.syncMeta)
  const version = wholeNumber(change.serverVersion) ?? wholeNumber(meta?.version) ?? here?.version ?? 1
  return {
    syncState: 'synced',
    version,
    baseVersion: version,
    lastSyncedAt: wholeNumber(change.updatedAtServer),
    lastSyncError: here?.lastSyncError,
    opId: (text(meta?.opId) ?? here?.opId) || `pull_${uniqueMicroseconds()}_${id}`,
    opSeq: wholeNumber(meta?.opSeq) ?? here?.opSeq ?? 1,
    deviceId: text(meta?.deviceId) ?? here?.deviceId ?? deviceId(),
    dirtyFields: [],
    edits: {},
    baseEdits: {},
  }
}

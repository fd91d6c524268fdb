/*
 * Merges one object reported by the server with the local one and settles what becomes of its
 * queued operations. `takeObject` first finds the local counterpart, `cloudObject` turns the
 * change into a readable map object, and `mergedWithCloud` joins the two. The resulting sync state
 * and base version then decide whether the queue is emptied, left alone or given a new operation.
 * All writes go through the caller's `write`.
 */
import type { Point } from 'geojson'
import { anyRecord, type LooseRecord, number, text, yesNo } from '../../base/values'
import type { RecordWrite } from '../../store/writeRecords'
import { cloudRecord } from '../../sync/cloudRecord'
import { newOperationId, operationsOf, putSyncOperation, syncOperations } from '../../sync/operationQueue'
import type { SyncRun } from '../../sync/SyncRun'
import { mergedWithCloud } from '../../sync/syncedRecord'
import { type MapObject, placedAt, readMapObject, writeMapObject } from '../mapObject'
import { mapObjects } from '../mapObjectStore'
import { objectSubject } from './pushObjects'

/** Puts an object that the server reports into the list, and keeps what was changed here and not yet sent. */
export function takeObject(write: RecordWrite, change: LooseRecord, run: SyncRun) {
  const payload = anyRecord(change.objectPayload)
  if (!payload) throw new Error('pull_change_missing_objectPayload')
  const remoteId = text(change.remoteId) ?? text(payload.remoteId)
  const named = text(payload.id) ?? text(change.localId)
  // The local id is tried before the server's, so an object that was stored under another id is
  // still found by `remoteId`. With neither a match nor a local id, remote id `r7` gives the new
  // object the id `remote_r7`.
  const here = (named && mapObjects.get(named)) || (remoteId && ofRemoteId(remoteId)) || undefined
  const id = here?.id ?? named ?? (remoteId && `remote_${remoteId}`)
  const cloud = id && cloudObject(id, change, payload, here)
  if (!cloud) return
  const queued = operationsOf(id)
  const merged = mergedWithCloud(here, cloud, opId => queued.some(operation => operation.opId === opId))
  // `dueOperations` passes over objects with a failure in this run, so a failure left here would
  // keep the merged object from being sent until the next one.
  run.failures.delete(objectSubject(id))
  if (merged.syncMeta.syncState === 'synced') {
    // Nothing local is left to send, so queued operations would only repeat states that the merge
    // has settled.
    for (const { opId } of queued) write.remove(syncOperations, opId)
    write.put(mapObjects, merged)
  } else if (merged.syncMeta.baseVersion === here?.syncMeta.baseVersion) {
    // The base version is the one the queued operations started from, so they still fit and stay
    // in the queue.
    write.put(mapObjects, merged)
  } else {
    // What the server is to hear now is none of the states that were queued.
    const opId = newOperationId('upsert')
    putSyncOperation(write, { objectId: id, opType: merged.deletedAt ? 'delete' : 'upsert', opId })
    // The record carries the id of the operation just queued, which ties the two together.
    write.put(mapObjects, { ...merged, syncMeta: { ...merged.syncMeta, opId } })
  }
}

const ofRemoteId = (remoteId: string) => mapObjects.items.find(object => object.remoteId === remoteId)

function cloudObject(id: string, change: LooseRecord, payload: LooseRecord, here?: MapObject) {
  const known = here && { record: here, written: writeMapObject(here) }
  const cloud = cloudRecord(id, change, payload, known)
  const geometry = anyRecord(cloud.geometry) ?? { type: 'Point', coordinates: [0, 0] }
  // The server's position is kept only if the payload has both a geometry and a numeric
  // `centroidLat`. Otherwise `placedAt` works it out from the geometry, which falls back to a
  // point at [0, 0].
  const saysWhere = anyRecord(payload.geometry) && number(payload.centroidLat) !== undefined
  return readMapObject({
    ...cloud,
    ...(!saysWhere && placedAt(geometry as unknown as Point)),
    isPinned: yesNo(cloud.isPinned),
    isArchived: yesNo(cloud.isArchived),
  })
}

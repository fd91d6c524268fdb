import { anyRecord, anyText, type LooseRecord, orElse, record, text } from '../../base/readers'
import { RecordList } from '../../store/RecordList'
import { newOperationId } from '../../store/syncMeta'
import type { PushEntry } from '../../sync/pushChanges'
import { subjectOf } from '../../sync/SyncedKind'
import type { SyncRun } from '../../sync/SyncRun'
import { putSentChanges, sentChanges } from '../../sync/sentChanges'
import { mapObjects } from '../mapObjectStore'

/** Older versions noted here which objects the server had yet to hear of, and some a copy of them. */
export const formerQueue = new RecordList('mapSyncOperationsV1', {
  id: 'opId',
  read: record({
    opId: text,
    objectId: orElse(anyText, ''),
    opType: orElse(anyText, 'upsert'),
    payload: orElse(anyRecord, {}),
  }),
})

/** Notes in the objects themselves that they are unsent, as this version does, and empties the queue. */
export const migrateFormerQueue = (run: SyncRun) =>
  run.write(write => {
    const queued = new Map<string, string[]>()
    for (const { objectId, opId } of formerQueue.items)
      queued.set(objectId, [...(queued.get(objectId) ?? []), opId])
    for (const [id, opIds] of queued) {
      const object = mapObjects.get(id)
      if (!object) continue
      const { syncMeta } = object
      const opId = newOperationId(mapObjects.opType(object))
      write.put(mapObjects, { ...object, syncMeta: { ...syncMeta, syncState: 'pending', opId } })
      // Any of these operations may have reached the server.
      putSentChanges(write, 'map_object', id, [...sentChanges('map_object', id), ...opIds, syncMeta.opId])
      for (const each of opIds) write.remove(formerQueue, each)
    }
  })

/** What is left is about objects that are no longer on this phone. It is sent once, whatever the server answers. */
export async function* lastOfFormerQueue(): AsyncIterable<PushEntry> {
  for (const { opId, opType, objectId, payload } of formerQueue.items) {
    const copy: LooseRecord = anyRecord(payload.object) ?? payload
    yield {
      operation: {
        opId,
        opType,
        entityType: 'map_object',
        localId: objectId,
        remoteId: text(copy.remoteId) ?? null,
        objectPayload: copy,
      },
      subject: subjectOf('map_object', objectId),
      accepted: write => write.remove(formerQueue, opId),
      refused: write => write.remove(formerQueue, opId),
    }
  }
}

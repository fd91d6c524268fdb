import { withDates } from '../../base/mergeRecords'
import { anyRecord, anyText, type LooseRecord, orElse, record, text, wholeNumber } from '../../base/readers'
import { fieldsInParts } from '../../shared/syncKinds'
import { isDefaultFolder, mapFolders } from '../../store/folderStore'
import { RecordList } from '../../store/RecordList'
import type { SyncedList, SyncedRecord } from '../../store/SyncedList'
import { newOperationId, withMeta } from '../../store/syncMeta'
import { type RecordWrite, writeRecords } from '../../store/writeRecords'
import type { PushEntry } from '../../sync/pushChanges'
import { subjectOf } from '../../sync/SyncedKind'
import { noteOf, syncNotes } from '../../sync/syncNotes'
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

/** Notes in the records themselves that they are unsent, where a version before has noted it elsewhere. */
export async function takeOverUnsent() {
  await Promise.all([formerQueue, mapObjects, mapFolders, syncNotes].map(list => list.load()))
  await writeRecords(write => {
    for (const { objectId, opId } of formerQueue.items) {
      const object = mapObjects.get(objectId)
      if (!object) continue
      putUnsent(write, mapObjects, object)
      write.remove(formerQueue, opId)
    }
    for (const folder of mapFolders.items) if (wasUnsent(folder)) putUnsent(write, mapFolders, folder)
  })
}

/** Under the folder's name stood the `updatedAt` that the server had taken. */
function wasUnsent({ id, createdAt, updatedAt, syncMeta }: SyncedRecord): boolean {
  if (syncMeta.opId !== '') return false
  const sent = wholeNumber(noteOf(subjectOf('map_folder', id)))
  return sent === undefined ? !(isDefaultFolder(id) && createdAt === updatedAt) : sent !== updatedAt
}

/** Nobody knows which fields: all count as changed when the record was. */
function putUnsent<T extends SyncedRecord>(write: RecordWrite, list: SyncedList<T>, record: T) {
  const nothing = { record: {}, edits: {} }
  const { edits } = withDates(list.form.write(record), nothing, record.updatedAt, fieldsInParts(list.kind))
  const opId = newOperationId(list.opType(record))
  write.put(list, withMeta(record, { syncState: 'pending', opId, edits, dirtyFields: Object.keys(edits) }))
}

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

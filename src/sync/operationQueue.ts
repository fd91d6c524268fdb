import {
  anyRecord,
  anyText,
  oneOf,
  optional,
  orElse,
  type RecordOf,
  record,
  recordWriter,
  text,
  wholeNumber,
} from '../base/values'
import { RecordList } from '../store/RecordList'
import type { RecordWrite } from '../store/writeRecords'

const fields = {
  opId: text,
  objectId: orElse(anyText, ''),
  opType: orElse(oneOf('upsert', 'delete', 'move', 'tag_update'), 'upsert'),
  /** Older versions kept a copy of the object here. What is sent is the record as it stands in its list. */
  payload: orElse(anyRecord, {}),
  status: orElse(oneOf('pending', 'sending', 'failed'), 'pending'),
  retryCount: orElse(wholeNumber, 0),
  /** A failed operation is not tried again before. */
  nextRetryAt: optional(wholeNumber),
  createdAt: orElse(wholeNumber, 0),
  updatedAt: orElse(wholeNumber, 0),
  errorMessage: optional(anyText),
}

/** Says that the server does not know an object as it is now. */
export type MapObjectOperation = RecordOf<typeof fields>
export type OperationType = MapObjectOperation['opType']

/** What waits for the server. An object has at most one that is being sent and, queued after it, one that waits. */
export const syncOperations = new RecordList<MapObjectOperation>('mapSyncOperationsV1', {
  id: 'opId',
  read: record(fields),
  write: recordWriter(fields),
})

export const operationsOf = (objectId: string) =>
  syncOperations.items.filter(operation => operation.objectId === objectId)

/** Queues a change, in the same step as the record that has changed, in place of what waits for that object. */
export function putSyncOperation(
  write: RecordWrite,
  { objectId, opType, opId }: Pick<MapObjectOperation, 'objectId' | 'opType' | 'opId'>,
  now = Date.now(),
) {
  const queued = operationsOf(objectId)
  for (const former of queued) if (former.status !== 'sending') write.remove(syncOperations, former.opId)
  write.put(syncOperations, {
    opId,
    objectId,
    // Of a "move" the server may read only the folder, and would miss what else has changed.
    opType: opType === 'move' && queued.some(former => former.opType !== 'move') ? 'upsert' : opType,
    payload: {},
    status: 'pending',
    retryCount: 0,
    createdAt: now,
    updatedAt: now,
  })
}

let latest = 0

/**
 * The time since 1970, as fine as the clock tells it. Never the same twice, however quickly one change follows
 * the other.
 */
export function uniqueMicroseconds(): number {
  latest = Math.max(latest + 1, Math.floor((performance.timeOrigin + performance.now()) * 1000))
  return latest
}

export const newOperationId = (word: OperationType) => `op_${word}_${uniqueMicroseconds()}`

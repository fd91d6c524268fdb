import { readEditTimes } from '../base/editTimes'
import { photoPath } from '../base/photoPath'
import {
  anyText,
  listOf,
  oneOf,
  optional,
  orElse,
  type Reader,
  type RecordOf,
  record,
  recordWriter,
  wholeNumber,
} from '../base/readers'
import { uniqueMicroseconds } from '../base/uniqueTime'
import { deviceId } from './deviceId'
import { editClock } from './editClock'

const fields = {
  /** How the record stands with the server. */
  syncState: orElse(oneOf('pending', 'syncing', 'synced', 'failed'), 'pending'),
  version: orElse(wholeNumber, 1),
  /** The server's version on which the unsent changes are based. */
  baseVersion: optional(wholeNumber),
  lastSyncedAt: optional(wholeNumber),
  lastSyncError: optional(anyText),
  /** Names the latest change. */
  opId: orElse(anyText, ''),
  /** Counts the changes made on a phone. */
  opSeq: orElse(wholeNumber, 1),
  deviceId: orElse(anyText, ''),
  /** All fields that the server does not know in their present state. */
  dirtyFields: orElse(listOf(anyText), []),
  /** By these phone and server merge what they know of the record. */
  edits: orElse(readEditTimes, {}),
  /** Those of the server's version on which the unsent changes are based. */
  baseEdits: orElse(readEditTimes, {}),
  /** Missing unless the record was deleted and came back, or two phones have deleted it. */
  knownAtDeletion: optional(readEditTimes),
}

/** What an own object or track knows of its way to the server. */
export type SyncMeta = RecordOf<typeof fields>

const readFields = record(fields)

/** Reads anything, if need be as that of a record that the server has never seen. */
export const readSyncMeta: Reader<SyncMeta> = value => readFields(value) ?? readFields({})

export const writeSyncMeta = recordWriter(fields)

/** The four sides of a track's box are noted as one field, and what follows from others is noted, too. */
export const editedFields = (noted: readonly string[]): string[] =>
  noted
    .filter(
      field => !['updatedAt', 'points'].includes(field) && !noted.some(each => each.startsWith(`${field}.`)),
    )
    .flatMap(field => (field === 'bbox' ? box : photoPath(field)))

const box = ['bboxMinLat', 'bboxMinLon', 'bboxMaxLat', 'bboxMaxLon']

/**
 * The `syncMeta` of a record after these fields were changed on this phone. `deviceId` stays that of the phone that
 * made the record.
 */
export function changedHere(
  before: SyncMeta | undefined,
  opId: string,
  changed: readonly string[],
): SyncMeta {
  const { dirtyFields, opSeq, edits, ...others } = before ?? { ...readFields({})!, opSeq: 0 }
  const now = Math.floor(editClock.now())
  // Whoever changes a field knows its last change, whatever the clocks say.
  const changes = editedFields(changed).map(field => [field, Math.max(now, (edits[field] ?? 0) + 1)])
  return {
    ...others,
    syncState: 'pending',
    opId,
    opSeq: opSeq + 1,
    deviceId: others.deviceId || deviceId(),
    dirtyFields: [...new Set([...dirtyFields, ...changed])],
    baseEdits: others.syncState === 'synced' ? edits : others.baseEdits,
    // Of a new record nothing has been changed yet.
    edits: before ? { ...edits, ...Object.fromEntries(changes) } : edits,
  }
}

export const withMeta = <T extends { syncMeta: SyncMeta }>(record: T, changes: Partial<SyncMeta>): T => ({
  ...record,
  syncMeta: { ...record.syncMeta, ...changes },
})

export const newOperationId = (word: string) => `op_${word}_${uniqueMicroseconds()}`

export const latestFirst = (a: { updatedAt: number }, b: { updatedAt: number }) => b.updatedAt - a.updatedAt

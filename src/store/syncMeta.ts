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

const fields = {
  /** How the record stands with the server. */
  syncState: orElse(oneOf('pending', 'syncing', 'synced', 'failed'), 'pending'),
  version: orElse(wholeNumber, 1),
  /** The server's version on which the unsent changes are based. */
  baseVersion: optional(wholeNumber),
  lastSyncedAt: optional(wholeNumber),
  lastSyncError: optional(anyText),
  /** The latest change. The record is synced only when the server has taken this very one. */
  opId: orElse(anyText, ''),
  /** Counts the changes made on a phone. */
  opSeq: orElse(wholeNumber, 1),
  deviceId: orElse(anyText, ''),
  /** All fields that the server does not know in their present state. */
  dirtyFields: orElse(listOf(anyText), []),
}

/** What an own object or track knows of its way to the server. */
export type SyncMeta = RecordOf<typeof fields>

const readFields = record(fields)

/** Reads anything, if need be as that of a record that the server has never seen. */
export const readSyncMeta: Reader<SyncMeta> = value => readFields(value) ?? readFields({})

export const writeSyncMeta = recordWriter(fields)

/**
 * The `syncMeta` of a record after these fields were changed on this phone. `deviceId` stays that of the phone that
 * made the record.
 */
export function changedHere(
  before: SyncMeta | undefined,
  opId: string,
  changed: readonly string[],
): SyncMeta {
  const { dirtyFields, opSeq, ...others } = before ?? { ...readFields({})!, opSeq: 0 }
  return {
    ...others,
    syncState: 'pending',
    opId,
    opSeq: opSeq + 1,
    deviceId: others.deviceId || deviceId(),
    dirtyFields: [...new Set([...dirtyFields, ...changed])],
  }
}

export const newOperationId = (word: string) => `op_${word}_${uniqueMicroseconds()}`

export const latestFirst = (a: { updatedAt: number }, b: { updatedAt: number }) => b.updatedAt - a.updatedAt

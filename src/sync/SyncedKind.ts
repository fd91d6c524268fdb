import { anyRecord, type LooseRecord } from '../base/readers'
import { type SyncKind, syncKinds } from '../shared/syncKinds'
import type { SyncedList, SyncedRecord } from '../store/SyncedList'
import type { RecordWrite } from '../store/writeRecords'
import type { PushEntry } from './pushChanges'
import type { RecordPhotos } from './recordPhotos'
import type { SyncRun } from './SyncRun'

/** How the records of one kind travel: `mergedByFields` makes it of their list. */
export interface SyncedKind<Kind extends SyncKind = SyncKind> {
  kind: Kind
  list: SyncedList<SyncedRecord, Kind>
  /** The stored name of the `RecordParts` of these records. */
  partsName?: string
  photos: RecordPhotos
  /** Whether every phone makes this one by itself, so that it stays with its account. */
  everyPhoneHas?(id: string): boolean
  /** What the server has yet to hear, one change after the other. */
  unsent(run: SyncRun): AsyncIterable<PushEntry>
  /** Takes over a change that the server reports, and keeps what was changed here later. */
  merge(write: RecordWrite, change: LooseRecord, run: SyncRun): void
  /** Forgets what the server has taken: it was put back to an earlier state. A pull then tells what it still has. */
  countAsUnsent(write: RecordWrite): void
  /** Removes for good what every phone knows to be deleted. */
  purge?(): Promise<unknown>
}

/** The key of a record in `SyncRun.failures`. */
export const subjectOf = (kind: SyncKind, id: string) => `${kind} ${id}`

export function payloadIn(kind: SyncKind, change: LooseRecord): LooseRecord {
  const { payload } = syncKinds[kind]
  const found = anyRecord(change[payload])
  if (!found) throw new Error(`pull_change_missing_${payload}`)
  return found
}

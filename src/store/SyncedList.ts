import { computed } from 'mobx'
import { dayMs } from '../base/chinaTime'
import { changedFields } from '../base/mergeRecords'
import { photoPath } from '../base/photoPath'
import { randomId } from '../base/randomId'
import {
  anyText,
  type LooseRecord,
  listOf,
  map,
  optional,
  orElse,
  type Reader,
  type RecordOf,
  record,
  recordWriter,
  type Shape,
  text,
  wholeNumber,
} from '../base/readers'
import { uniqueMilliseconds } from '../base/uniqueTime'
import { fieldsInParts, type SyncKind } from '../shared/syncKinds'
import { RecordList } from './RecordList'
import { changedHere, newOperationId, readSyncMeta, type SyncMeta, withMeta, writeSyncMeta } from './syncMeta'
import { type RecordWrite, writeRecords } from './writeRecords'

const commonFields = {
  id: text,
  /** The server's own name for it. */
  remoteId: optional(text),
  createdAt: orElse(wholeNumber, 0),
  updatedAt: orElse(wholeNumber, 0),
  /** Deleted records stay until the server has known of it for a while. */
  deletedAt: optional(wholeNumber),
  syncMeta: readSyncMeta,
}

/** What every record has that travels between the user's phones. Times are milliseconds since 1970. */
export interface SyncedRecord {
  id: string
  remoteId?: string
  createdAt: number
  updatedAt: number
  deletedAt?: number
  syncMeta: SyncMeta
}

/** References to photos that wait on this phone, and addresses of those that are up. */
export const photoList = orElse(listOf(map(anyText, photoPath)), [])

/** Reads and writes records of these fields and of those that all have. */
export function syncedForm<S extends Shape>(fields: S) {
  const all = { ...commonFields, ...fields }
  const write = recordWriter(all)
  return {
    mayMiss: Object.keys(all).filter(name => all[name]?.optional),
    read: record(all),
    write: (value: RecordOf<typeof all>): LooseRecord => ({
      ...write(value),
      syncMeta: writeSyncMeta((value as unknown as SyncedRecord).syncMeta),
    }),
  }
}

/** The records that such a form reads, as in `ReadBy<typeof rods.form>`. */
export type ReadBy<Form extends { read: Reader<unknown> }> = NonNullable<ReturnType<Form['read']>>

interface Form<T> {
  /** The list's stored name, where it is not that of its kind. */
  name?: string
  /** Fields that a record can be without. When one is emptied, the other phones empty it, too. */
  mayMiss: readonly string[]
  read: Reader<T>
  write(record: T): LooseRecord
  /** The server's word for what has happened to a record. */
  opType?(record: T): string
}

/** What only the list itself sets. */
type Own = 'updatedAt' | 'syncMeta'
export type NewRecord<T extends SyncedRecord> = Omit<T, Own | 'id' | 'createdAt' | 'deletedAt'> & {
  id?: string
}
export type Changes<T extends SyncedRecord> = Partial<Omit<T, Own | 'id' | 'createdAt'>>

/** Writes more in the same step, such as the photos of a marker: the phone keeps all of it or nothing. */
type Also<Kind> = (write: RecordWrite, owner: { kind: Kind; recordId: string }) => void

/** Long enough for every phone to have heard of a deletion. */
const keptAfterDeletion = 30 * dayMs

/**
 * A list of the user's own records that travel between his phones. Each change notes what the server has yet to
 * hear; `syncHandlers` says how they travel.
 */
export class SyncedList<T extends SyncedRecord, Kind extends SyncKind = SyncKind> extends RecordList<T> {
  readonly mayMiss: readonly string[]
  private readonly words: Pick<Form<T>, 'opType'>
  private readonly there = computed(() => this.items.filter(({ deletedAt }) => deletedAt === undefined))

  constructor(
    readonly kind: Kind,
    { name = kind, opType, mayMiss, ...form }: Form<T>,
  ) {
    super(name, form)
    this.mayMiss = mayMiss
    this.words = { opType }
  }

  opType(record: T): string {
    return this.words.opType?.(record) ?? (record.deletedAt === undefined ? 'upsert' : 'delete')
  }

  /** Without those that are deleted. Looked through once after a change, not whenever somebody asks. */
  get live(): readonly T[] {
    return this.there.get()
  }

  /** Missing when there is none, or no longer. */
  findLive(id: string): T | undefined {
    const record = this.get(id)
    return record?.deletedAt === undefined ? record : undefined
  }

  /** Fails when the phone can't keep the record. */
  async add(record: NewRecord<T>, also?: Also<Kind>): Promise<T> {
    await this.load()
    const unsent = { id: randomId(), ...record, createdAt: uniqueMilliseconds() } as Unsent<T>
    const added = this.changed(unsent, [])
    await writeRecords(write => {
      write.put(this, added)
      also?.(write, { kind: this.kind, recordId: added.id })
    })
    return added
  }

  /**
   * Changes these fields alone, so that nothing is lost that has changed meanwhile. Gives the record as it is now,
   * or nothing when it has gone. Fails when the phone can't keep the change.
   */
  async change(id: string, changes: Changes<T>, also?: Also<Kind>): Promise<T | undefined> {
    await this.load()
    let changed: T | undefined
    await writeRecords(write => {
      changed = this.putChange(write, id, changes)
      if (changed) also?.(write, { kind: this.kind, recordId: id })
    })
    return changed
  }

  /** Several are seen as one change, and kept together or not at all. Those that have gone are left out. */
  async changeAll(ids: readonly string[], changes: Changes<T>): Promise<void> {
    await this.load()
    await writeRecords(write => {
      for (const id of ids) this.putChange(write, id, changes)
    })
  }

  delete(...ids: readonly string[]): Promise<void> {
    return this.changeAll(ids, { deletedAt: Date.now() } as Changes<T>)
  }

  /** A change as a part of a larger step. The list must have been loaded. */
  putChange(write: RecordWrite, id: string, changes: Changes<T>, opId?: string): T | undefined {
    const record = this.findLive(id)
    return record && this.putChanged(write, record, changes, opId)
  }

  /** Undoes a deletion, on all phones. */
  bringBack(write: RecordWrite, id: string) {
    const record = this.get(id)
    if (record?.deletedAt === undefined) return
    const remembering = withMeta(record, { knownAtDeletion: record.syncMeta.edits })
    this.putChanged(write, remembering, { deletedAt: undefined } as Changes<T>)
  }

  /** A form hands over all its fields. Those that are as before must not overrule a change of another phone. */
  private putChanged(write: RecordWrite, record: T, changes: Changes<T>, opId?: string): T {
    const fields = changedFields(record as LooseRecord, changes as LooseRecord, fieldsInParts(this.kind))
    if (fields.length === 0) return record
    const changed = this.changed({ ...record, ...changes }, fields, opId)
    write.put(this, changed)
    return changed
  }

  private changed(record: Unsent<T>, fields: string[], opId?: string): T {
    const syncMeta = changedHere(record.syncMeta, '', [...fields, 'updatedAt'])
    const changed = { ...record, updatedAt: uniqueMilliseconds(), syncMeta } as T
    return { ...changed, syncMeta: { ...syncMeta, opId: opId ?? newOperationId(this.opType(changed)) } }
  }

  /** Removes what the server has long known to be deleted, and gives how many records have gone for good. */
  async purge(now = Date.now(), also?: (write: RecordWrite, id: string) => void): Promise<number> {
    await this.load()
    const gone = this.items.filter(
      ({ deletedAt, syncMeta: { syncState, lastSyncedAt = 0 } }) =>
        deletedAt !== undefined &&
        syncState === 'synced' &&
        now - Math.max(deletedAt, lastSyncedAt) >= keptAfterDeletion,
    )
    await writeRecords(write => {
      for (const { id } of gone) {
        write.remove(this, id)
        also?.(write, id)
      }
    })
    return gone.length
  }
}

type Unsent<T extends SyncedRecord> = Omit<T, Own> & { syncMeta?: SyncMeta }

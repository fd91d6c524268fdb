import { anyRecord, type LooseRecord, text } from '../base/readers'
import { logError } from '../platform/log'
import { OwnedRecords, type RecordForm } from './OwnedRecords'
import { guestNow, recordOwner } from './recordOwner'
import { keyOf, onMovedRows } from './recordRows'
import { writeRecords } from './writeRecords'

const lists = new Map<string, RecordList<object>>()

/** For who knows no more than its stored name. */
export const listNamed = (name: string): RecordList<object> =>
  lists.get(name) ?? new RecordList<object>(name, { read: anyRecord })

/**
 * A list of the user's own records, each a row in the phone's database. Every account has its own; what was made before
 * any sign-in goes to the first one.
 */
export class RecordList<T extends object> {
  private readonly accounts = new Map<string, OwnedRecords<T>>()
  /** How a record is stored and read. */
  readonly form: RecordForm<T>

  /** `name` is the list's stored name. Records are stored as they are unless `write` says how. */
  constructor(
    readonly name: string,
    {
      id = 'id',
      write = record => ({ ...record }) as LooseRecord,
      read,
    }: Pick<RecordForm<T>, 'read'> & Partial<RecordForm<T>>,
  ) {
    this.form = { id, read, write }
    lists.set(name, this as unknown as RecordList<object>)
    onMovedRows(news => {
      for (const { name: moved, id } of news)
        this.accounts.get(keyOf(moved).join())?.refresh(String(id[0])).catch(this.notRead)
    })
  }

  /** Empty until the first reading is done, which asking for them begins. */
  get items(): readonly T[] {
    return this.shown.known.items
  }

  get(id: string): T | undefined {
    return this.shown.known.find(id)?.record
  }

  /** Whether it was made since nobody is signed in, so that it will go to whoever signs in next. */
  isGuests(id: string): boolean {
    const { guest } = this.shown.known.find(id) ?? {}
    return guest !== undefined && guest === guestNow()
  }

  get loaded(): boolean {
    return this.shown.loaded
  }

  /** To be awaited before deciding by what is stored. Fails when the phone's database can't be read. */
  load(): Promise<void> {
    return this.own.load()
  }

  /** Replaces the record of this id in its place, or adds it at the end. Fails when the phone can't keep it. */
  put(record: T): Promise<void> {
    return writeRecords(write => write.put(this, record))
  }

  remove(id: string): Promise<void> {
    return writeRecords(write => write.remove(this, id))
  }

  idOf(record: T): string {
    const id = text(this.form.write(record)[this.form.id])
    if (id === undefined) throw new Error(`A record of ${this.name} has no ${this.form.id}`)
    return id
  }

  /** Those of the account to whom the records on this phone belong now. */
  get own(): OwnedRecords<T> {
    return this.of(recordOwner())
  }

  of(owner: string): OwnedRecords<T> {
    const name = { owner, list: this.name }
    const key = keyOf(name).join()
    const own = this.accounts.get(key) ?? new OwnedRecords(name, this.form)
    this.accounts.set(key, own)
    return own
  }

  private get shown(): OwnedRecords<T> {
    const { own } = this
    own.load().catch(this.notRead)
    return own
  }

  private readonly notRead = (error: unknown) => logError(`读取${this.name}失败`, error)
}

import { type LooseRecord, text } from '../base/readers'
import { logError } from '../platform/log'
import { OwnedRecords, type RecordForm } from './OwnedRecords'
import { recordOwner } from './recordOwner'
import { onForeignRows } from './recordRows'
import { writeRecords } from './writeRecords'

/**
 * A list of the user's own records, each a row in the phone's database. It belongs to the account that last
 * signed in here, also after a logout; what was made before any sign-in goes to the first account.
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
    onForeignRows(news => {
      for (const { name: foreign, id } of news)
        if (foreign.list === name)
          this.accounts.get(foreign.owner)?.refresh(String(id[0])).catch(this.notRead)
    })
  }

  /** Empty until the first reading is done, which asking for them begins. */
  get items(): readonly T[] {
    return this.shown.known.items
  }

  get(id: string): T | undefined {
    return this.shown.known.find(id)?.record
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
    const own = this.accounts.get(owner) ?? new OwnedRecords({ owner, list: this.name }, this.form)
    this.accounts.set(owner, own)
    return own
  }

  private get shown(): OwnedRecords<T> {
    const { own } = this
    own.load().catch(this.notRead)
    return own
  }

  private readonly notRead = (error: unknown) => logError(`读取${this.name}失败`, error)
}

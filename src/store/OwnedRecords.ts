import { makeObservable, observable, runInAction } from 'mobx'
import { anyRecord, type LooseRecord, optional, type Reader, record, wholeNumber } from '../base/readers'
import { areInMemory } from './database'
import { KnownRecords, type PlacedRecord } from './KnownRecords'
import { guestNow } from './recordOwner'
import { keyOf, type ListName, type RowChange, readRow, readRows } from './recordRows'

export interface RecordForm<T> {
  /** The stored field that tells the records apart. */
  id: string
  read: Reader<T>
  write(record: T): LooseRecord
}

/** A record in its stored form, and where it stands in its list. */
export const readPlaced = record({ place: wholeNumber, guest: optional(wholeNumber), record: anyRecord })

/** Writes of one record that the phone has not confirmed yet, and the record to go back to if they all fail. */
interface Unconfirmed<T> {
  writes: number
  stored?: PlacedRecord<T>
}

/** What one account has in a list: read once, then kept in memory. */
export class OwnedRecords<T> {
  readonly known = new KnownRecords<T>()
  loaded = false
  private loading?: Promise<void>
  private readonly unconfirmed = new Map<string, Unconfirmed<T>>()

  constructor(
    private readonly name: ListName,
    private readonly form: RecordForm<T>,
  ) {
    makeObservable(this, { loaded: observable })
    areInMemory(name.owner, () => this.rows())
  }

  load(): Promise<void> {
    this.loading ??= this.read().catch(error => {
      this.loading = undefined
      throw error
    })
    return this.loading
  }

  private async read() {
    const records = new Map<string, PlacedRecord<T>>()
    for await (const portion of readRows(this.name))
      for (const [[id], row] of portion) {
        const known = this.readRow(row)
        if (known && typeof id === 'string') records.set(id, known)
      }
    runInAction(() => {
      this.known.fill(records)
      this.loaded = true
    })
  }

  /** Rows of another version of the app, or damaged ones, are left alone. */
  private readRow(row: unknown): PlacedRecord<T> | undefined {
    const stored = readPlaced(row)
    const read = stored && this.form.read(stored.record)
    return read === undefined ? undefined : { ...stored!, record: read }
  }

  /** Takes over what was stored without this list. */
  async refresh(id: string) {
    if (!this.loading) return
    await this.loading
    const row = await readRow(this.name, [id])
    if (!this.unconfirmed.has(id)) this.known.set(id, this.readRow(row))
  }

  /** Shows the change at once. `end` says whether the phone has kept it. */
  change(id: string, record: T | undefined): { row: RowChange; end(kept: boolean): void } {
    const before = this.known.find(id)
    const { place, guest } = before ?? { place: this.known.nextPlace, guest: guestNow() }
    const after = record && { record, place, guest }
    const unconfirmed = this.unconfirmed.get(id) ?? { writes: 0, stored: before }
    unconfirmed.writes++
    this.unconfirmed.set(id, unconfirmed)
    this.known.set(id, after)
    const end = (kept: boolean) => {
      if (kept) unconfirmed.stored = after
      if (--unconfirmed.writes > 0) return
      this.unconfirmed.delete(id)
      if (!kept) this.known.set(id, unconfirmed.stored)
    }
    return { row: { name: this.name, id: [id], row: after && this.written(after) }, end }
  }

  /** As the phone has stored them, or should have. */
  private *rows() {
    const stored = new Map(this.known.placed)
    for (const [id, before] of this.unconfirmed)
      if (before.stored) stored.set(id, before.stored)
      else stored.delete(id)
    for (const [id, placed] of stored)
      yield [keyOf(this.name, [id]), this.written(placed)(undefined)] as const
  }

  /** Fields that this version doesn't know stay as they are. Of those that it does, none comes back by itself. */
  private written(placed: PlacedRecord<T>) {
    const written = this.form.write(placed.record)
    return (stored: unknown) => {
      const old = readPlaced(stored)
      const known = anyRecord(old && this.form.read(old.record)) ?? {}
      const others = Object.entries(old?.record ?? {}).filter(([name]) => !(name in known))
      const { place, guest } = old ?? placed
      const record = { ...Object.fromEntries(others), ...written }
      return { place, ...(guest !== undefined && { guest }), record }
    }
  }
}

import type { Reader } from '../base/readers'
import { guestEnding, recordOwner } from './recordOwner'
import { keyOf, type ListName, migrateText, type RowId, readRows } from './recordRows'

type Split = (entries: unknown[]) => [RowId, unknown][]

/** An account's parts. They stay in the database; only an old list of them has to be taken over. */
class OwnedParts {
  loaded = false
  private loading?: Promise<void>

  constructor(
    readonly name: ListName,
    private readonly split: Split,
  ) {}

  load(): Promise<void> {
    this.loading ??= migrateText(this.name, this.split).then(
      () => {
        this.loaded = true
      },
      error => {
        this.loading = undefined
        throw error
      },
    )
    return this.loading
  }
}

interface Options {
  /** Which parts an old list becomes: the record's id and the part's number, and the part. */
  split?: Split
  /** As the list of the records. */
  ofForms?: boolean
}

/** What belongs to a record and is too large to stay in memory, such as the points of a track in blocks. */
export class RecordParts<T> {
  private readonly accounts = new Map<string, OwnedParts>()

  constructor(
    readonly name: string,
    private readonly read: Reader<T>,
    private readonly options: Options = {},
  ) {}

  /** Those of one record, by their numbers. */
  async of(recordId: string): Promise<T[]> {
    const { own } = this
    await own.load()
    const parts: T[] = []
    for await (const portion of readRows(own.name, [recordId]))
      for (const [, row] of portion) {
        const part = this.read(row)
        if (part !== undefined) parts.push(part)
      }
    return parts
  }

  get own(): OwnedParts {
    const { split = () => [], ofForms } = this.options
    const name = { owner: recordOwner(), list: this.name + (ofForms ? guestEnding() : '') }
    const key = keyOf(name).join()
    const own = this.accounts.get(key) ?? new OwnedParts(name, split)
    this.accounts.set(key, own)
    return own
  }
}

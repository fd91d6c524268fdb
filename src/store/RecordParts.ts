import type { Reader } from '../base/readers'
import { recordOwner } from './recordOwner'
import { type ListName, migrateText, type RowId, readRows } from './recordRows'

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

/**
 * What belongs to a record and is too large to stay in memory, such as the points of a track in blocks.
 * `split` says which parts an old list becomes: the record's id and the part's number, and the part.
 */
export class RecordParts<T> {
  private readonly accounts = new Map<string, OwnedParts>()

  constructor(
    readonly name: string,
    private readonly read: Reader<T>,
    private readonly split: Split = () => [],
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
    const owner = recordOwner()
    const own = this.accounts.get(owner) ?? new OwnedParts({ owner, list: this.name }, this.split)
    this.accounts.set(owner, own)
    return own
  }
}

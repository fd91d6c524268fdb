import type { Reader } from '../base/readers'
import { recordOwner } from './recordOwner'
import { type ListName, readRows } from './recordRows'

/** What belongs to a record and is too large to stay in memory, such as the points of a track in blocks. */
export class RecordParts<T> {
  constructor(
    readonly name: string,
    private readonly read: Reader<T>,
  ) {}

  /** Those of one record, by their numbers. */
  async of(recordId: string): Promise<T[]> {
    const parts: T[] = []
    for await (const portion of readRows(this.own, [recordId]))
      for (const [, row] of portion) {
        const part = this.read(row)
        if (part !== undefined) parts.push(part)
      }
    return parts
  }

  get own(): ListName {
    return { owner: recordOwner(), list: this.name }
  }
}

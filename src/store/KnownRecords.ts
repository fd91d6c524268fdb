import { createAtom } from 'mobx'

export interface Known<T> {
  record: T
  /** Grows along the list; two windows may give the same one. */
  place: number
}

/** Records by id and in their order. What reads them follows every change. */
export class KnownRecords<T> {
  private known = new Map<string, Known<T>>()
  private list?: readonly T[]
  private readonly atom = createAtom('records')

  get items(): readonly T[] {
    this.atom.reportObserved()
    this.list ??= [...this.known.values()].map(({ record }) => record)
    return this.list
  }

  get(id: string): T | undefined {
    return this.find(id)?.record
  }

  find(id: string): Known<T> | undefined {
    this.atom.reportObserved()
    return this.known.get(id)
  }

  get nextPlace(): number {
    return this.lastPlace + 1
  }

  private lastPlace = 0

  fill(rows: Iterable<[string, Known<T>]>) {
    this.known = new Map([...rows].sort(([, a], [, b]) => a.place - b.place))
    this.lastPlace = [...this.known.values()].at(-1)?.place ?? 0
    this.changed()
  }

  set(id: string, row: Known<T> | undefined) {
    if (!row) this.known.delete(id)
    else if (this.known.has(id) || row.place >= this.lastPlace) this.known.set(id, row)
    else return this.fill([...this.known, [id, row]])
    this.lastPlace = Math.max(this.lastPlace, row?.place ?? 0)
    this.changed()
  }

  private changed() {
    this.list = undefined
    this.atom.reportChanged()
  }
}

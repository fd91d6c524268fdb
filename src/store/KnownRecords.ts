import { createAtom } from 'mobx'

export interface PlacedRecord<T> {
  record: T
  /** Grows along the list; two windows may give the same one. */
  place: number
}

/** Records by id and in their order, observable. A change costs little, however many there are. */
export class KnownRecords<T> {
  private byId = new Map<string, PlacedRecord<T>>()
  private inOrder: PlacedRecord<T>[] = []
  private list?: readonly T[]
  private readonly atom = createAtom('records')

  get items(): readonly T[] {
    this.atom.reportObserved()
    this.list ??= this.inOrder.map(({ record }) => record)
    return this.list
  }

  find(id: string): PlacedRecord<T> | undefined {
    this.atom.reportObserved()
    return this.byId.get(id)
  }

  get placed(): ReadonlyMap<string, PlacedRecord<T>> {
    return this.byId
  }

  get nextPlace(): number {
    return (this.inOrder.at(-1)?.place ?? 0) + 1
  }

  fill(records: Map<string, PlacedRecord<T>>) {
    this.byId = records
    this.inOrder = sorted([...records.values()])
    this.changed()
  }

  set(id: string, next: PlacedRecord<T> | undefined) {
    const former = this.byId.get(id)
    if (next) this.byId.set(id, next)
    else this.byId.delete(id)
    if (former) this.inOrder.splice(this.inOrder.indexOf(former), 1)
    if (next) this.inOrder.splice(this.inOrder.findLastIndex(({ place }) => place <= next.place) + 1, 0, next)
    this.changed()
  }

  private changed() {
    this.list = undefined
    this.atom.reportChanged()
  }
}

/** By their places. Sorting thousands of objects would hold up the screen, sorting plain numbers does not. */
function sorted<T>(records: PlacedRecord<T>[]): PlacedRecord<T>[] {
  const numbers = Float64Array.from(records, ({ place }, index) => place * records.length + index).sort()
  return Array.from(numbers, number => records[number % records.length]!)
}

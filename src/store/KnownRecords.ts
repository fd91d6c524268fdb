import { createAtom } from 'mobx'

export interface PlacedRecord<T> {
  record: T
  /** Grows along the list. */
  place: number
  /** The guest who has made it, by `guestNow`; missing where somebody was signed in. */
  guest?: number
}

/** Records by id and in their order, observable. A change costs little, however many there are. */
export class KnownRecords<T> {
  private byId = new Map<string, PlacedRecord<T>>()
  private lastPlace = 0
  /** Put together when somebody asks, as thousands may change at once. */
  private ids?: readonly string[]
  private list?: readonly T[]
  private readonly atom = createAtom('records')

  get items(): readonly T[] {
    this.atom.reportObserved()
    this.ids ??= inOrder(this.byId)
    this.list ??= this.ids.map(id => this.byId.get(id)!.record)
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
    return this.lastPlace + 1
  }

  fill(records: Map<string, PlacedRecord<T>>) {
    this.byId = records
    this.ids = undefined
    for (const { place } of records.values()) this.lastPlace = Math.max(this.lastPlace, place)
    this.changed()
  }

  set(id: string, next: PlacedRecord<T> | undefined) {
    if (this.byId.get(id)?.place !== next?.place) this.ids = undefined
    if (next) this.byId.set(id, next)
    else this.byId.delete(id)
    this.lastPlace = Math.max(this.lastPlace, next?.place ?? 0)
    this.changed()
  }

  private changed() {
    this.list = undefined
    this.atom.reportChanged()
  }
}

/** By their places. Sorting thousands of objects would hold up the screen, sorting plain numbers does not. */
function inOrder(records: ReadonlyMap<string, PlacedRecord<unknown>>): string[] {
  const ids = [...records.keys()]
  const places = Float64Array.from(records.values(), ({ place }, index) => place * ids.length + index)
  return Array.from(places.sort(), number => ids[number % ids.length]!)
}

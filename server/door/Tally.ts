import { ExpiringMap } from '../ExpiringMap'

/** Adds up for each name. A name's sum begins anew so many milliseconds after its first part. */
export class Tally {
  private readonly sums: ExpiringMap<{ sum: number }>

  constructor(now: () => number, milliseconds: number) {
    this.sums = new ExpiringMap(now, milliseconds)
  }

  of = (name: string): number => this.sums.get(name)?.sum ?? 0

  add(name: string, part = 1) {
    const known = this.sums.get(name)
    if (known) known.sum += part
    else this.sums.set(name, { sum: part })
  }
}

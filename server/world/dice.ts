/** Random numbers between 0 and 1, always the same sequence for the same seed. */
export class Dice {
  private state = 0x9e3779b9

  constructor(...seed: number[]) {
    for (const part of seed) {
      this.state = Math.imul(this.state ^ part, 0x85ebca6b)
      this.state ^= this.state >>> 13
    }
  }

  throw(): number {
    this.state = (this.state + 0x6d2b79f5) | 0
    let mixed = Math.imul(this.state ^ (this.state >>> 15), 1 | this.state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }

  between = (low: number, high: number) => low + this.throw() * (high - low)
  whole = (low: number, high: number) => Math.floor(this.between(low, high + 1))
  happens = (chance: number) => this.throw() < chance
  pick = <T>(from: readonly T[]): T => from[Math.floor(this.throw() * from.length)]!

  /** All of them in another order, to be drawn without putting back. */
  shuffled = <T>(from: readonly T[]): T[] =>
    from
      .map(each => ({ each, order: this.throw() }))
      .sort((a, b) => a.order - b.order)
      .map(({ each }) => each)

  /** Picks one, the likelier the greater its weight; the first one when all weights are 0. */
  weigh<T>(from: readonly T[], weight: (each: T) => number): T {
    let left = this.throw() * from.reduce((sum, each) => sum + weight(each), 0)
    for (const each of from) {
      left -= weight(each)
      if (left < 0) return each
    }
    return from[0]!
  }

  /** Mostly near 0, hardly ever beyond 3. */
  usual = () => this.throw() + this.throw() + this.throw() + this.throw() - 2 + this.throw() - this.throw()
}

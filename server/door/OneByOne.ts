import { setImmediate } from 'node:timers/promises'

interface Waiting {
  begins: (() => void)[]
  /** Milliseconds of the thread's time. */
  spent: number
}

/** Milliseconds in which turns are given before others are let in. */
const longest = 25

/**
 * There is one thread that answers. Who has had least of its time is next, so that whoever asks for a thousand costly
 * things at once holds others up by one of them, and not by all.
 */
export class OneByOne {
  private readonly waiting = new Map<string, Waiting>()
  /**
   * What somebody would have had by now who had waited all the time. Newcomers begin with as much: with less they would
   * go first for long, and whoever has had a little more would wait as long as new ones come.
   */
  private level = 0
  private isBusy = false

  constructor(private readonly letOthersIn: () => Promise<unknown> = setImmediate) {}

  /** What comes right after it runs before anybody else's turn. */
  turnOf(caller: string): Promise<void> {
    return new Promise(begin => {
      const own = this.waiting.get(caller)
      if (own) own.begins.push(begin)
      else this.waiting.set(caller, { begins: [begin], spent: this.level })
      if (!this.isBusy) void this.giveTurns()
    })
  }

  private async giveTurns() {
    this.isBusy = true
    while (this.waiting.size > 0) {
      const end = performance.now() + longest
      while (this.waiting.size > 0 && performance.now() < end) await this.giveTurn()
      await this.letOthersIn()
    }
    this.isBusy = false
  }

  private async giveTurn() {
    const [caller, own] = this.next()
    this.level = Math.max(this.level, own.spent)
    const begun = performance.now()
    own.begins.shift()!()
    // It comes after all that the caller's turn does at once.
    await new Promise<void>(done => process.nextTick(done))
    const took = performance.now() - begun
    own.spent += took
    this.level += took / this.waiting.size
    if (own.begins.length === 0) this.waiting.delete(caller)
  }

  private next(): [string, Waiting] {
    const [first, ...others] = this.waiting
    return others.reduce((least, each) => (each[1].spent < least[1].spent ? each : least), first!)
  }
}

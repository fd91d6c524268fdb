import { setImmediate } from 'node:timers/promises'

interface Waiting {
  begins: (() => void)[]
  /** Milliseconds of the thread's time. */
  spent: number
}

/** Milliseconds between two turns at most. */
const longestWelcome = 50

/**
 * There is one thread that answers. Who has had least of its time is next, so that whoever asks for a thousand costly
 * things at once holds others up by one of them, and not by all.
 */
export class OneByOne {
  private readonly waiting = new Map<string, Waiting>()
  /** What the one had had who came last: newcomers begin with as much, or they would go first for long. */
  private level = 0
  private isBusy = false
  private arrivals = 0

  /** What comes right after it runs before anybody else's turn. */
  turnOf(caller: string): Promise<void> {
    return new Promise(begin => {
      const own = this.waiting.get(caller)
      if (own) own.begins.push(begin)
      else this.waiting.set(caller, { begins: [begin], spent: this.level })
      if (!this.isBusy) void this.giveTurns()
    })
  }

  /** For each new connection. */
  noteArrival = () => {
    this.arrivals++
  }

  private async giveTurns() {
    this.isBusy = true
    while (this.waiting.size > 0) {
      const [caller, own] = this.next()
      this.level = own.spent
      const begun = performance.now()
      own.begins.shift()!()
      await setImmediate()
      own.spent += performance.now() - begun
      if (own.begins.length === 0) this.waiting.delete(caller)
      await this.welcome()
    }
    this.isBusy = false
  }

  private next(): [string, Waiting] {
    const [first, ...others] = this.waiting
    return others.reduce((least, each) => (each[1].spent < least[1].spent ? each : least), first!)
  }

  /** Node lets in one connection each time round. A turn between any two would keep all waiting who come after many. */
  private async welcome() {
    const end = performance.now() + longestWelcome
    for (let seen = -1; seen !== this.arrivals && performance.now() < end; ) {
      seen = this.arrivals
      await setImmediate()
    }
  }
}

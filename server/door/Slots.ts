/** So many at once for each caller; his others wait until one of them is over. */
export class Slots {
  private readonly taken = new Map<string, { count: number; waiting: (() => void)[] }>()

  constructor(private readonly most: number) {}

  /** Ends when there is room. Whoever is over calls `leave`. */
  async enter(caller: string): Promise<void> {
    const own = this.taken.get(caller) ?? { count: 0, waiting: [] }
    this.taken.set(caller, own)
    if (own.count >= this.most) await new Promise<void>(begin => own.waiting.push(begin))
    else own.count++
  }

  leave(caller: string) {
    const own = this.taken.get(caller)!
    const next = own.waiting.shift()
    if (next) next()
    else if (--own.count === 0) this.taken.delete(caller)
  }
}

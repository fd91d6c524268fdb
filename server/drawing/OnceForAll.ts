/** Does the same work once for all who ask for it at the same time. */
export class OnceForAll<Result> {
  /** With whoever waits for each, as long as he says so. */
  private readonly underWay = new Map<string, { result: Promise<Result>; waiting: (() => boolean)[] }>()

  /** `work` can ask whether anybody still waits, which each says by `isWaiting`. */
  get(
    name: string,
    work: (isWanted: () => boolean) => Promise<Result>,
    isWaiting = () => true,
  ): Promise<Result> {
    const known = this.underWay.get(name)
    const waiting = known?.waiting ?? []
    waiting.push(isWaiting)
    if (known) return known.result
    const isWanted = () => waiting.some(waits => waits())
    const result = work(isWanted).finally(() => this.underWay.delete(name))
    this.underWay.set(name, { result, waiting })
    return result
  }
}

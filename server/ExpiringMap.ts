/** Keeps values under their keys for a while, all equally long. */
export class ExpiringMap<T> {
  /** Those that end first stand first. */
  private readonly kept = new Map<string, { value: T; until: number }>()

  constructor(
    private readonly now: () => number,
    private readonly milliseconds: number,
  ) {}

  set(key: string, value: T) {
    this.forgetOld()
    this.kept.delete(key)
    this.kept.set(key, { value, until: this.now() + this.milliseconds })
  }

  get(key: string): T | undefined {
    const found = this.kept.get(key)
    return found && this.holds(found.until) ? found.value : undefined
  }

  /** Gives the value for the last time. */
  takeOut(key: string): T | undefined {
    const value = this.get(key)
    this.kept.delete(key)
    return value
  }

  private forgetOld() {
    for (const [key, { until }] of this.kept) {
      if (this.holds(until)) return
      this.kept.delete(key)
    }
  }

  /** What would hold for longer than it may comes from a clock that was ahead. */
  private holds(until: number): boolean {
    const left = until - this.now()
    return left > 0 && left <= this.milliseconds
  }
}

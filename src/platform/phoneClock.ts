/** Other clocks, which know whether the phone has slept or its clock was set; the one to believe first. */
export const witnesses = ['server', 'satellites'] as const
export type Witness = (typeof witnesses)[number]

/** Milliseconds; smaller differences come from slow answers and rounded times. */
const tolerance = 5000

/**
 * Finds out by how much somebody has set the phone's clock while the app runs. What counts the milliseconds since the
 * start can't be set, but stands still while a phone sleeps: a clock that has gone back was set, and one that has leapt
 * forward may come from a sleep, until another clock tells.
 */
export class PhoneClock {
  /** By how much the phone's clock is ahead of what counts the milliseconds. */
  private ahead: number
  private setBefore = 0
  /** The last change of `ahead`, and what has changed before it since another clock was heard. */
  private leap = 0
  /** By how much the phone's clock was ahead of the others before that leap, and at least since. */
  private readonly before = new Map<Witness, number>()
  private readonly since = new Map<Witness, number>()

  constructor(
    private readonly now = () => Date.now(),
    private readonly running = () => performance.now(),
  ) {
    this.ahead = now() - running()
  }

  /** Milliseconds by which the clock was set since the app began. */
  get set(): number {
    this.look()
    return this.setBefore + this.setInLeap
  }

  /** Whether an answer of the server would tell if the phone has slept for long. */
  get wantsServer(): boolean {
    this.look()
    return this.leap > 600_000 && this.before.has('server') && !this.since.has('server')
  }

  /**
   * Takes what another clock says, and gives how late the news are, in milliseconds. Only the quickest tell how far the
   * clocks are apart.
   */
  hear(witness: Witness, time: number): number {
    this.look()
    const ahead = this.now() - time
    const least = Math.min(ahead, this.since.get(witness) ?? ahead)
    this.since.set(witness, least)
    return ahead - least
  }

  /** By how much the phone's clock is ahead of another one, as far as that has been heard. */
  aheadOf(witness: Witness): number | undefined {
    this.look()
    const before = this.before.get(witness)
    return this.since.get(witness) ?? (before === undefined ? undefined : before + this.setInLeap)
  }

  private get setInLeap(): number {
    const witness = witnesses.find(each => this.before.has(each) && this.since.has(each))
    const told = witness ? this.since.get(witness)! - this.before.get(witness)! : 0
    // Some positions bear the phone's own time. No sleep sets a clock back.
    return Math.min(this.leap, Math.abs(told) > tolerance ? told : 0)
  }

  private look() {
    const ahead = this.now() - this.running()
    const change = ahead - this.ahead
    if (Math.abs(change) < tolerance) return
    this.ahead = ahead
    if (this.since.size > 0) this.settle()
    this.leap += change
  }

  private settle() {
    const set = this.setInLeap
    for (const [witness, ahead] of [...this.before]) this.before.set(witness, ahead + set)
    for (const [witness, ahead] of this.since) this.before.set(witness, ahead)
    this.since.clear()
    this.setBefore += set
    this.leap = 0
  }
}

export const phoneClock = new PhoneClock()

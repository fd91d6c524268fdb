import { minuteMs } from '../base/chinaTime'

/** Other clocks, which know whether the phone has slept or its clock was set; the one to believe first. */
export const witnesses = ['server', 'satellites'] as const
export type Witness = (typeof witnesses)[number]

/** Milliseconds; smaller differences come from slow answers and rounded times. */
const tolerance = 5000

/** So many positions in a row don't come by Wi-Fi only, while the satellites tell another time. */
const enough = 3

/** Milliseconds from one position to the next, at least. */
const leastStep = 500

/** Whether a clock that is so far ahead serves to date something. */
const isRight = (ahead: number) => Math.abs(ahead) < minuteMs

/**
 * Finds out by how much the phone's clock is wrong, and by how much somebody has set it while the app runs. What counts
 * the milliseconds since the start can't be set, but stands still while a phone sleeps: a clock that has gone back was
 * set, and one that has leapt forward may come from a sleep, until another clock tells.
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
  /** The last position that bore another time than the phone's. */
  private other?: { time: number; ahead: number }
  /** Two such positions have told the same. One alone may be hours old. */
  private isWrong = false
  /** How many positions since then have borne the phone's own time, as those by Wi-Fi do. */
  private own = 0

  constructor(
    private readonly now = () => Date.now(),
    private readonly running = () => performance.now(),
  ) {
    this.ahead = now() - running()
  }

  /** Milliseconds by which the clock was set since the app began, or since `beginAnew`. */
  get set(): number {
    this.look()
    return this.setBefore + this.setInLeap
  }

  /** Forgets what was done to the clock until now. */
  beginAnew() {
    this.look()
    this.dropDoubts()
    this.before.clear()
    this.setBefore = 0
    this.leap = 0
  }

  /** Whether an answer of the server would tell if the phone has slept for long. */
  get wantsServer(): boolean {
    this.look()
    return this.leap > 600_000 && this.before.has('server') && !this.since.has('server')
  }

  /** Takes what another clock says. Only the quickest news tell how far the clocks are apart. */
  hear(witness: Witness, time: number) {
    this.look()
    const ahead = this.now() - time
    if (witness === 'satellites' && !this.isNews(time, ahead)) return
    this.since.set(witness, Math.min(ahead, this.since.get(witness) ?? ahead))
  }

  /** Positions by Wi-Fi bear the phone's own time, which says nothing once the satellites have told another one. */
  private isNews(time: number, ahead: number): boolean {
    if (isRight(ahead)) {
      this.own++
      if (this.isWrong || (this.doubts && this.own < enough)) return false
      this.since.set('satellites', 0)
      return false
    }
    const { other, isWrong } = this
    this.own = 0
    this.other = { time, ahead }
    // An old one may come again, later only by what it has waited.
    const passed = other ? time - other.time : 0
    const goesOn = passed >= leastStep && passed >= Math.abs(ahead - other!.ahead)
    if (!isWrong && goesOn && isRight(ahead - other!.ahead)) {
      this.isWrong = true
      this.since.delete('satellites')
    }
    return true
  }

  /** By how much the phone's clock is ahead of another one, as far as that has been heard. */
  aheadOf(witness: Witness): number | undefined {
    this.look()
    return this.lastAheadOf(witness)
  }

  /** By how much satellites say that the phone's clock is ahead, once that is sure. They may also agree with it. */
  get wrongBy(): number {
    this.look()
    return (this.isWrong && this.lastAheadOf('satellites')) || 0
  }

  /** The last position has told another time: the clock is wrong, or the position is old. The next one tells. */
  get isInDoubt(): boolean {
    this.look()
    return this.doubts
  }

  private get doubts(): boolean {
    return !this.isWrong && !isRight(this.since.get('satellites') ?? 0)
  }

  private dropDoubts() {
    if (this.doubts) this.since.delete('satellites')
  }

  /** So may be the first one after a sleep: it may be the last one before it. */
  get mayBeOld(): boolean {
    return this.isInDoubt && this.leap >= minuteMs
  }

  private lastAheadOf(witness: Witness): number | undefined {
    const before = this.before.get(witness)
    return this.since.get(witness) ?? (before === undefined ? undefined : before + this.setInLeap)
  }

  private get setInLeap(): number {
    const witness = witnesses.find(each => this.before.has(each) && this.since.has(each))
    const told = witness ? this.toldBy(witness) : 0
    // No sleep sets a clock back.
    return Math.min(this.leap, Math.abs(told) > tolerance ? told : 0)
  }

  private toldBy(witness: Witness): number {
    const before = this.before.get(witness)!
    const told = this.since.get(witness)! - before
    // Until now there was perhaps nothing but Wi-Fi, and the clock has been wrong all the time.
    const isFirst = witness === 'satellites' && isRight(before) && this.leap > 0 && !isRight(told - this.leap)
    return isFirst ? 0 : told
  }

  private look() {
    const ahead = this.now() - this.running()
    const change = ahead - this.ahead
    if (Math.abs(change) < tolerance) return
    this.ahead = ahead
    const isSetRight = this.isWrong && isRight(this.lastAheadOf('satellites')! + change)
    this.dropDoubts()
    if (this.since.size > 0) this.settle()
    this.leap += change
    if (!isSetRight) return
    this.isWrong = false
    this.since.set('satellites', 0)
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

import { optional, record, wholeNumber } from '../../base/readers'
import { pause } from '../../common/pause'
import { fetchIpCoordinate } from '../../location/api'
import { provenNow } from '../../net/serverClock'
import { phoneClock, type Witness, witnesses } from '../../platform/phoneClock'
import { preference } from '../../store/preferences'

/** Milliseconds for which positions wait until the time is sure, and until a silent server is asked again. */
const patience = 5000
const pauseAfterQuestion = 600_000
/** Milliseconds; smaller differences come from slow answers. */
const tolerance = 5000

/** After so many positions it goes on all the same. */
const mostWaits = 3

/** By how much the recording's time is ahead of other clocks, which outlive an empty battery. */
const lead = preference(
  'track_clock',
  record({ server: optional(wholeNumber), satellites: optional(wholeNumber) }),
  {},
)

/** The time of a recording: the phone's at its start, whatever is done to the phone's clock meanwhile. */
export class TrackClock {
  private ahead = 0
  /** The latest moment that the recording knows. */
  private latest = 0
  /** The app was off, and the phone's clock may have been set meanwhile. */
  private isUnsure = false
  /** For how many positions it has waited since. */
  private waited = 0
  private asking?: Promise<unknown>
  private askedAt = Number.NEGATIVE_INFINITY

  begin() {
    this.setRight()
    this.latest = 0
    this.isUnsure = false
    void lead.remove()
  }

  /** For a track that goes on after this moment, since the app was ended. */
  goOn(latest: number) {
    this.setRight()
    this.isUnsure = true
    this.waited = 0
    this.notBefore(latest)
  }

  /**
   * The first position after the app was off tells another time than the phone: it is an old one, or the clock is wrong.
   * Nothing is dated until the next ones show which.
   */
  waitsForNext(): boolean {
    return this.isUnsure && phoneClock.isInDoubt && this.waited++ < mostWaits
  }

  private setRight() {
    phoneClock.beginAnew()
    this.ahead = provenNow() - Date.now()
  }

  get now(): number {
    return this.timeOf(Date.now())
  }

  /** When that was by this clock: a tap, or a position that has just come and bears the time of the phone's. */
  async momentOf(time: number): Promise<number> {
    await this.makeSure()
    // Time never runs back, even where nobody could tell a clock that was set from a sleep.
    this.notBefore(this.latest)
    const moment = this.timeOf(time)
    this.latest = Math.max(this.latest, moment)
    this.keepLead()
    return moment
  }

  private timeOf(time: number): number {
    return time - phoneClock.set + this.ahead
  }

  private notBefore(latest: number) {
    this.latest = latest
    this.ahead += Math.max(0, latest - this.now)
  }

  /** Missing where that clock hasn't been heard since the app began. */
  private leadOver(witness: Witness): number | undefined {
    const phone = phoneClock.aheadOf(witness)
    return phone === undefined ? undefined : Math.round(phone - phoneClock.set + this.ahead)
  }

  private keepLead() {
    if (this.isUnsure || phoneClock.isInDoubt) return
    const kept = lead.get()
    const now = { server: this.leadOver('server'), satellites: this.leadOver('satellites') }
    const isNews = (witness: Witness) =>
      now[witness] !== undefined && !(Math.abs(now[witness] - (kept[witness] ?? Infinity)) < tolerance)
    if (witnesses.some(isNews)) void lead.set(now)
  }

  private recallLead() {
    const kept = lead.get()
    for (const witness of witnesses) {
      if (witness === 'satellites' && phoneClock.isInDoubt) return
      const now = this.leadOver(witness)
      const before = kept[witness]
      if (now === undefined || before === undefined) continue
      if (Math.abs(before - now) > tolerance) this.ahead += before - now
      break
    }
    this.isUnsure = false
  }

  /** When the phone has slept for long, or its clock was set forward, any answer of the server tells which of them. */
  private async makeSure() {
    const lacksServer = lead.get().server !== undefined && phoneClock.aheadOf('server') === undefined
    const wantsServer = phoneClock.wantsServer || (this.isUnsure && lacksServer)
    if (!this.asking && wantsServer && performance.now() - this.askedAt > pauseAfterQuestion) {
      this.askedAt = performance.now()
      this.asking = Promise.race([fetchIpCoordinate().catch(() => undefined), pause(patience)])
    }
    await this.asking
    this.asking = undefined
    // It has answered, and may be asked again when the clock is set once more.
    if (!phoneClock.wantsServer) this.askedAt = Number.NEGATIVE_INFINITY
    if (this.isUnsure) this.recallLead()
  }
}

import { pause } from '../../common/pause'
import { fetchIpCoordinate } from '../../location/api'
import { phoneClock } from '../../platform/phoneClock'

/** Milliseconds for which positions wait until the time is sure, and until the server is asked again. */
const patience = 5000
const pauseAfterQuestion = 600_000

/** The time of a recording: the phone's at its start, whatever is done to the phone's clock meanwhile. */
export class TrackClock {
  private ahead = 0
  /** The latest moment that the recording knows. */
  private latest = 0
  private asking?: Promise<unknown>
  private askedAt = Number.NEGATIVE_INFINITY

  /** `latest` is for a track that goes on: somebody may have set the clock back while the app was off. */
  begin(latest = 0) {
    this.latest = latest
    this.ahead = phoneClock.set
    this.ahead += Math.max(0, latest - this.now)
  }

  get now(): number {
    return this.timeOf(Date.now())
  }

  /** When that was by this clock. A position that has just come bears the time of the phone's. */
  async momentOf(time: number): Promise<number> {
    await this.makeSure()
    // Time never runs back, even where nobody could tell a clock that was set from a sleep.
    if (this.now < this.latest) this.begin(this.latest)
    const moment = this.timeOf(time)
    this.latest = Math.max(this.latest, moment)
    return moment
  }

  private timeOf(time: number): number {
    return time - phoneClock.set + this.ahead
  }

  /** When the phone has slept for long, or its clock was set forward, any answer of the server tells which of them. */
  private async makeSure() {
    if (!this.asking && phoneClock.wantsServer && performance.now() - this.askedAt > pauseAfterQuestion) {
      this.askedAt = performance.now()
      this.asking = Promise.race([fetchIpCoordinate().catch(() => undefined), pause(patience)])
    }
    await this.asking
    this.asking = undefined
  }
}

import { pause } from '../../common/pause'
import { fetchIpCoordinate } from '../../location/api'
import { phoneClock } from '../../platform/phoneClock'

/** Milliseconds for which a position waits until the time is sure. */
const patience = 5000
/** Until the server is asked again. */
const pauseAfterQuestion = 600_000

/** The time of a recording: the phone's at its start, whatever is done to the phone's clock meanwhile. */
export class TrackClock {
  private ahead = 0
  private askedAt = 0

  /** `after` is what the recording knows of the time already. A clock may also be set back while the app is off. */
  begin(after = 0) {
    this.ahead = phoneClock.set
    this.ahead += Math.max(0, after - this.now)
  }

  get now(): number {
    return this.timeOf(Date.now())
  }

  /** Takes a moment by the phone's clock. */
  timeOf(time: number): number {
    return time - phoneClock.set + this.ahead
  }

  /**
   * Before something is recorded after `latest`. When the phone has slept for long, or its clock was set forward, any answer
   * of the server tells which of them it was. Without a network it counts as a sleep for good.
   */
  async makeSure(latest: number) {
    if (phoneClock.wantsServer && Date.now() - this.askedAt > pauseAfterQuestion) {
      await Promise.race([fetchIpCoordinate().catch(() => undefined), pause(patience)])
      this.askedAt = Date.now()
    }
    if (this.now < latest) this.begin(latest)
  }
}

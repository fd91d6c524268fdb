import { trueNow } from '../../net/serverClock'

/** The time of a recording, which never runs back, whatever is done to the phone's clock. */
export class TrackClock {
  private latest = 0
  /** When that was, by what counts the milliseconds since the start, which nobody can set. */
  private toldAt = performance.now()

  /** For a track that has gone on until then, or a new one. */
  begin(latest = 0) {
    this.latest = latest
    this.toldAt = performance.now()
  }

  get now(): number {
    const running = performance.now()
    this.latest = Math.max(trueNow(), this.latest + running - this.toldAt)
    this.toldAt = running
    return Math.floor(this.latest)
  }

  /** When that was: a tap, or a position, with the time of the phone's clock. */
  momentOf(time: number): number {
    return this.now - Math.max(0, Date.now() - time)
  }
}

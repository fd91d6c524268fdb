import type { TrackPoint } from '../../objects/tracks/trackPoint'
import { longSilence } from '../../objects/tracks/trackTotals'
import { standing } from './Speedometer'
import { metresBetween, silence, type TrackSample, unseenSpeed } from './trackSample'
import { length, offset, scaled, towards, type Vector } from './vectors'

/** Metres a second, which a car that sets off gains in each. */
const carGain = 1.5
/** Milliseconds and metres: who was elsewhere for longer, and went farther there, has really been there. */
const shortLeap = 300_000
const sameGround = 100

/** Positions that follow one another no faster than the phone has moved. */
export class Course {
  /** Of the first position, or the first after a silence. */
  since: number
  last: TrackSample
  /** Metres from the first position. */
  private farthest = 0
  private toldAt = 0
  /** When the phone was slow or silent the last time. */
  private slowAt: number
  /** Metres a second, of the last step. */
  private pace?: number
  /** Metres a second, over the last positions, and by how much they may be wrong. */
  private velocity: Vector = [0, 0]
  private doubt = 0
  /** Metres. */
  private error: number

  constructor(
    public first: TrackSample,
    /** How many positions have agreed since then. */
    public count = 1,
  ) {
    this.last = first
    this.since = first.sampledAt
    this.slowAt = first.sampledAt
    this.pace = first.speedMps
    this.error = first.accuracyMeters
  }

  /** `gap` is the time since any position has come, in milliseconds. */
  leadsTo(sample: TrackSample, gap: number): boolean {
    const { speedMps } = sample
    const told = speedMps ?? this.pace
    if (gap > silence || told === undefined) return this.reaches(sample)
    const gained = speedMps === undefined ? (carGain * gap) / 1000 : 0
    return this.reaches(sample, 1.3 * Math.max(told, this.pace ?? 0) + 1.5 + gained)
  }

  /** Whether somebody could have gone there since the last position. */
  reaches(sample: TrackSample, speed = unseenSpeed): boolean {
    const { last } = this
    const error = Math.max(8, Math.hypot(last.accuracyMeters, sample.accuracyMeters))
    return metresBetween(last, sample) <= speed * secondsBetween(last, sample) + error
  }

  /** Whether the user, who is on his former course again, has never been here. */
  wasLeapFrom(former: Course, now: TrackSample): boolean {
    const lasted = this.last.sampledAt - this.first.sampledAt
    return (
      lasted < former.last.sampledAt - former.first.sampledAt &&
      (lasted < shortLeap || this.farthest < sameGround) &&
      metresBetween(former.last, now) < metresBetween(this.last, now) &&
      former.reaches(now)
    )
  }

  add(sample: TrackSample, gap: number) {
    if (gap >= longSilence) {
      this.count = 0
      this.since = sample.sampledAt
    }
    const seconds = secondsBetween(this.last, sample)
    const straight = scaled(offset(this.last, sample), 1 / seconds)
    const { speedMps, sampledAt, accuracyMeters: accuracy } = sample
    const isTold = knowsWhereTo(sample) && gap <= moment
    if (isTold) this.toldAt = sampledAt
    // Now and then a position comes from elsewhere, and knows no speed.
    const isGuess = speedMps === undefined && sampledAt - this.toldAt <= silence
    const isSteady = isGuess || (speedMps ?? 0) >= 0.5 + this.error / 60
    if (gap > moment || !isSteady) this.slowAt = sampledAt
    const velocity = isTold
      ? toldVelocity(sample, straight)
      : isGuess
        ? this.velocity
        : guessed(sample, straight)
    // The less is known of a place, the longer it takes to see that it changes.
    const memory = Math.max(10, isTold ? this.error : 3 * this.error)
    // At first all steps count alike: of two positions alone the errors would say that a phone at rest moves.
    const part = (seconds * 1000) / Math.max(seconds * 1000, sampledAt - this.since)
    const kept = seconds > 30 ? 0 : Math.min(1 - part, Math.exp(-seconds / memory))
    const mixed = (before: number, now: number) => before * kept + now * (1 - kept)
    this.velocity = [mixed(this.velocity[0], velocity[0]), mixed(this.velocity[1], velocity[1])]
    this.doubt = mixed(this.doubt, accuracy / (isTold ? 60 : 25))
    this.error = mixed(this.error, accuracy)
    this.pace = speedMps ?? length(straight)
    this.farthest = Math.max(this.farthest, metresBetween(this.first, sample))
    this.last = sample
    this.count++
  }

  get moves(): boolean {
    // A swell and errors come and go.
    const isSteady = this.last.sampledAt - this.slowAt >= steadyTime
    return isSteady || length(this.velocity) > 0.4 + this.doubt
  }

  /** Metres, within which another position may be the same place. */
  circleAbout({ accuracyMeters }: TrackPoint): number {
    const { error } = this
    // Short steps count errors as way, and long ones cut corners.
    return this.moves
      ? Math.max(6, Math.min(12, 2 * error), error / 1.5)
      : Math.max(25, 5.6 * error, 3 * accuracyMeters)
  }
}

/** Milliseconds for which a told speed is surely that of the way: a swell has another one with each wave. */
const moment = 5000
/** Milliseconds. Who has been no slower for so long is on his way, though nobody knows where to. */
const steadyTime = 20_000

/** A slow phone has no direction, but hardly moves. One that says 0 may be no phone that rests. */
const knowsWhereTo = ({ speedMps = 0, heading }: TrackSample) =>
  speedMps > 0 && (heading !== undefined || speedMps < 0.5)

/** By the phone's own speed, which is right where positions are not. */
const toldVelocity = ({ speedMps = 0, heading }: TrackSample, straight: Vector): Vector =>
  heading === undefined ? atMost(speedMps, straight) : towards(heading, speedMps)

/** By the positions alone, and no faster than a phone may be that says so. */
const guessed = ({ speedMps }: TrackSample, straight: Vector): Vector =>
  speedMps === undefined ? straight : atMost(Math.max(standing, 1.5 * speedMps), straight)

const atMost = (speed: number, straight: Vector): Vector =>
  scaled(straight, Math.min(1, speed / (length(straight) || Number.POSITIVE_INFINITY)))

const secondsBetween = (a: TrackSample, b: TrackSample) => (b.sampledAt - a.sampledAt) / 1000

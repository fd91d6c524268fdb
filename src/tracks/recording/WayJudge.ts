import { haversineMeters } from '../../shared/distance'
import { positionOf, type TrackPoint } from '../trackPoint'
import { Speedometer } from './Speedometer'
import { longSilence, silence, type TrackSample } from './trackSample'
import { length, offset, scaled, towards, type Vector } from './vectors'

/** Of the rules in this file; tracks say by which they were recorded. */
export const samplePolicyVersion = 4

/** Metres; what the phone knows no better says nothing of the way. */
const worstAccuracy = 60
/** Metres a second, which the user may have gone while the phone was silent. */
const unseenSpeed = 55
/** So many positions that agree are right, whatever later ones say. */
const enough = 12
/** Milliseconds and metres: who was elsewhere for longer, and went farther there, has really been there. */
const shortLeap = 300_000
const sameGround = 100

/**
 * Says of each position whether the user has made a step of his way, rests, or can't have been there. Positions at rest
 * wander about, and a swell moves them: that is no way as long as they stay within a circle.
 */
export class WayJudge {
  private trusted?: Course
  /** Positions that contradict the trusted ones, but agree with one another. */
  private rival?: Course
  /** What was trusted before the positions went over to another place. */
  private former?: Course
  private heardAt = 0
  private mistakenSince = Number.POSITIVE_INFINITY
  /** When the user was suddenly where nobody could have come in that time. */
  private leaptAt = 0
  private readonly speedometer = new Speedometer()

  /** A track that goes on after the app was ended hands over its last point. */
  constructor(last?: TrackSample) {
    if (last) this.trust(new Course(last, enough))
  }

  /** Whether the user may be there. All positions are to be heard, in their order. */
  believes(sample: TrackSample): boolean {
    this.mistakenSince = Number.POSITIVE_INFINITY
    const { sampledAt, accuracyMeters } = sample
    if (accuracyMeters > worstAccuracy && this.trusted) return false
    const gap = sampledAt - this.heardAt
    if (gap <= 0) return false
    this.heardAt = sampledAt
    this.speedometer.hear(sample)
    if (!this.trusted) this.trust(new Course(sample))
    else if (this.trusted.leadsTo(sample, gap)) {
      this.trusted.add(sample, gap)
      this.rival = undefined
    } else return this.hasChangedSides(sample, gap, this.trusted)
    return true
  }

  private hasChangedSides(sample: TrackSample, gap: number, trusted: Course): boolean {
    if (this.rival?.leadsTo(sample, gap)) this.rival.add(sample, gap)
    else this.rival = new Course(sample)
    const { rival, former } = this
    if (rival.count <= Math.min(trusted.count, enough)) return false
    const isBack = former !== undefined && trusted.wasLeapFrom(former, sample)
    const isMistake = isBack || trusted.count < enough
    if (isMistake) this.mistakenSince = isBack ? trusted.first.sampledAt : trusted.since
    this.leaptAt = isMistake || trusted.reaches(sample) ? 0 : rival.first.sampledAt
    this.former = isMistake || trusted.reaches(rival.first) ? undefined : trusted
    if (isBack) rival.first = former.first
    this.trust(rival)
    return true
  }

  private trust(course: Course) {
    this.trusted = course
    this.rival = undefined
    this.heardAt = course.last.sampledAt
  }

  /** Whether a point of the way was a mistake, as the last position has shown. */
  refutes({ sampledAt }: TrackPoint): boolean {
    return sampledAt >= this.mistakenSince
  }

  /** Metres that the user has gone since a point of his way. Where the phone tells its speed, positions only say where. */
  wayFrom(point: TrackPoint, sample: TrackSample): number {
    const straight = metresBetween(point, sample)
    const told = this.speedometer.since(point.sampledAt)
    if (told) return told.isSure ? told.metres : Math.min(told.metres, straight)
    return point.sampledAt < this.leaptAt ? 0 : straight
  }

  /** Whether the user is on his way. */
  get moves(): boolean {
    return this.trusted?.moves ?? false
  }

  /** Whether the user has gone on from the last point of the way. */
  hasLeft(point: TrackPoint, sample: TrackSample): boolean {
    return metresBetween(point, sample) > (this.trusted?.circleAbout(point) ?? 0)
  }
}

/** Positions that follow one another no faster than the phone has moved. */
class Course {
  /** Of the first position, or the first after a silence. */
  since: number
  last: TrackSample
  /** Metres from the first position. */
  private farthest = 0
  private toldAt = 0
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
    this.pace = first.speedMps
    this.error = first.accuracyMeters
  }

  /** `gap` is the time since any position has come, in milliseconds. */
  leadsTo(sample: TrackSample, gap: number): boolean {
    const told = sample.speedMps ?? this.pace
    const isKnown = gap <= silence && told !== undefined
    return this.reaches(sample, isKnown ? 1.3 * Math.max(told, this.pace ?? 0) + 1.5 : unseenSpeed)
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
    // Some phones say 0 as long as they are slow.
    if (speedMps && gap <= moment) this.toldAt = sampledAt
    const isTold = this.toldAt === sampledAt
    const isGuess = !isTold && sampledAt - this.toldAt <= silence
    const velocity = isTold ? toldVelocity(sample, straight) : isGuess ? this.velocity : straight
    // The less is known of a place, the longer it takes to see that it changes.
    const memory = Math.max(10, isTold ? this.error : 2 * this.error)
    const kept = this.count < 2 || seconds > 30 ? 0 : Math.exp(-seconds / memory)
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
    return length(this.velocity) > 0.4 + this.doubt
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

/** By the phone's own speed, which is right where positions are not. Slow phones don't say where they go. */
const toldVelocity = ({ speedMps = 0, heading }: TrackSample, straight: Vector): Vector =>
  heading === undefined
    ? scaled(straight, Math.min(1, speedMps / (length(straight) || Number.POSITIVE_INFINITY)))
    : towards(heading, speedMps)

export const metresBetween = (a: Place, b: Place) => haversineMeters(positionOf(a), positionOf(b))
type Place = Pick<TrackPoint, 'lat' | 'lon'>

const secondsBetween = (a: TrackSample, b: TrackSample) => (b.sampledAt - a.sampledAt) / 1000

import type { TrackPoint } from '../../objects/tracks/trackPoint'
import { Course } from './Course'
import { Speedometer } from './Speedometer'
import { metresBetween, silence, type TrackSample } from './trackSample'

/** Of the rules in this file; tracks say by which they were recorded. */
export const samplePolicyVersion = 4

/** Metres; what the phone knows no better says nothing of the way. */
const worstAccuracy = 60
/** So many positions that agree are right, whatever later ones say. */
const enough = 12
/** Metres from the start. A phone that still says there that it stands always says so. */
const away = 150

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
  private speedometer = new Speedometer()
  /** How many positions in a row were away from the start, while the phone has told no speed but 0. */
  private stoodAway = 0

  /** A track that goes on after the app was ended hands over its last point. */
  constructor(last?: TrackSample) {
    if (last) this.trust(new Course(last, enough))
  }

  /** Whether the user may be there. All positions are to be heard, in their order. */
  believes(measured: TrackSample): boolean {
    this.mistakenSince = Number.POSITIVE_INFINITY
    const { sampledAt, accuracyMeters } = measured
    if (accuracyMeters > worstAccuracy && this.trusted) return false
    const gap = sampledAt - this.heardAt
    if (gap <= 0) return false
    this.heardAt = sampledAt
    const sample = this.withoutFalseRest(measured)
    this.speedometer.hear(sample)
    if (!this.trusted) this.trust(new Course(sample))
    else if (!this.staysElsewhere(sample, gap, this.trusted) && this.trusted.leadsTo(sample, gap)) {
      this.trusted.add(sample, gap)
      this.rival = undefined
    } else return this.hasChangedSides(sample, gap, this.trusted)
    return true
  }

  /** Whoever rested could have gone there by now, but was suddenly there. */
  private staysElsewhere(sample: TrackSample, gap: number, trusted: Course): boolean {
    return this.rival !== undefined && gap <= silence && !trusted.moves && !trusted.reaches(sample, 0)
  }

  /** Some phones always say that they stand. Those at rest rightly do so, too. */
  private withoutFalseRest(sample: TrackSample): TrackSample {
    const { speedMps } = sample
    if (speedMps === undefined) return sample
    if (speedMps > 0) this.stoodAway = Number.NEGATIVE_INFINITY
    if (this.stoodAway < enough) {
      const isAway = this.trusted && metresBetween(this.trusted.first, sample) > away
      this.stoodAway = isAway ? this.stoodAway + 1 : Math.min(this.stoodAway, 0)
      if (this.stoodAway < enough) return sample
      // What was made of it until now is wrong.
      this.speedometer = new Speedometer()
      this.trusted = undefined
    }
    return { ...sample, speedMps: undefined }
  }

  private hasChangedSides(sample: TrackSample, gap: number, trusted: Course): boolean {
    if (this.rival?.leadsTo(sample, gap)) this.rival.add(sample, gap)
    else this.rival = new Course(sample)
    const { rival, former } = this
    if (rival.count <= Math.min(trusted.count, enough)) return false
    const isBack = former !== undefined && trusted.wasLeapFrom(former, sample)
    const isMistake = isBack || trusted.count < enough
    if (isMistake) this.mistakenSince = isBack ? trusted.first.sampledAt : trusted.since
    // What rests here and then there was put elsewhere by the networks around.
    const hasGone = trusted.reaches(sample) && (trusted.moves || rival.moves)
    this.leaptAt = isMistake || hasGone ? 0 : rival.first.sampledAt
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
    const straight = point.sampledAt < this.leaptAt ? 0 : metresBetween(point, sample)
    return this.speedometer.metresSince(point.sampledAt, straight)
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

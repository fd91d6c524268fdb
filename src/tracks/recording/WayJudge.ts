import type { LocationFix } from '../../location/locationFix'
import { haversineMeters } from '../../shared/distance'
import { positionOf, type TrackPoint } from '../trackPoint'

/** A measured position that may become a point of the track. */
export type TrackSample = Pick<
  TrackPoint,
  'lat' | 'lon' | 'sampledAt' | 'accuracyMeters' | 'speedMps' | 'altitude' | 'heading'
>

export const sampleFrom = (
  { wgs84: { lat, lng }, accuracy = 999, speed, altitude, heading }: LocationFix,
  sampledAt: number,
): TrackSample => ({
  lat,
  lon: lng,
  sampledAt,
  accuracyMeters: accuracy,
  speedMps: speed,
  altitude,
  heading,
})

/** Of the rules in this file; tracks say by which they were recorded. */
export const samplePolicyVersion = 3

/** Metres; what the phone knows no better says nothing of the way. */
const worstAccuracy = 60
/** Metres; a better position soon takes the place of a less accurate one. */
export const leastAccuracy = 18
/** Milliseconds. After a longer silence, the speed that the phone measures isn't that of the way since. */
const silence = 12_000
/** And for so long it is surely that: a swell has another one with each wave. */
const moment = 5000
export const longSilence = 45_000
/** Metres a second, which the user may have gone while the phone was silent. */
const unseenSpeed = 55
/** So many positions that agree are right, whatever later ones say. */
const enough = 12

/**
 * Says of each position whether the user has made a step of his way, rests, or can't have been there. Positions at rest
 * wander about, and a swell moves them: that is no way as long as they stay within a circle.
 */
export class WayJudge {
  private trusted?: Course
  /** Positions that contradict the trusted ones, but agree with one another. */
  private rival?: Course
  private heardAt = 0
  private mistakenSince = Number.POSITIVE_INFINITY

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
    if (this.rival.count <= Math.min(trusted.count, enough)) return false
    if (trusted.count < enough) this.mistakenSince = trusted.since
    this.trust(this.rival)
    return true
  }

  private trust(course: Course) {
    this.trusted = course
    this.rival = undefined
    this.heardAt = course.last.sampledAt
  }

  /** Whether a point of the way was a mistake, as this position shows. */
  refutes({ sampledAt, accuracyMeters, ...place }: TrackSample, point: TrackPoint): boolean {
    if (point.sampledAt >= this.mistakenSince) return true
    if (point.accuracyMeters <= Math.max(leastAccuracy, 2 * accuracyMeters)) return false
    const isSoon = sampledAt - point.sampledAt < longSilence
    return isSoon || metresBetween(point, place) <= point.accuracyMeters
  }

  /** Whether the user is on his way. */
  get moves(): boolean {
    return this.trusted?.moves ?? false
  }

  /** Whether the user has gone on from the last point of the way. */
  hasLeft(point: TrackPoint, sample: TrackSample): boolean {
    return metresBetween(point, sample) > (this.trusted?.circle ?? 0)
  }
}

/** Positions that follow one another no faster than the phone has moved. */
class Course {
  /** Of the first position, or the first after a silence. */
  since: number
  /** Metres a second, of the last step. */
  private pace?: number
  /** Metres a second to the east and to the north, over the last positions, and by how much they may be wrong. */
  private velocity: Vector = [0, 0]
  private doubt = 0
  /** Metres. */
  private error: number

  constructor(
    public last: TrackSample,
    /** How many positions have agreed since then. */
    public count = 1,
  ) {
    this.since = last.sampledAt
    this.pace = last.speedMps
    this.error = last.accuracyMeters
  }

  /** `gap` is the time since any position has come, in milliseconds. */
  leadsTo(sample: TrackSample, gap: number): boolean {
    const { last } = this
    const told = sample.speedMps ?? this.pace
    const speed =
      gap > silence || told === undefined ? unseenSpeed : 1.3 * Math.max(told, this.pace ?? 0) + 1.5
    const error = Math.max(8, Math.hypot(last.accuracyMeters, sample.accuracyMeters))
    return metresBetween(last, sample) <= speed * secondsBetween(last, sample) + error
  }

  add(sample: TrackSample, gap: number) {
    if (gap >= longSilence) {
      this.count = 0
      this.since = sample.sampledAt
    }
    const seconds = secondsBetween(this.last, sample)
    const straight = scaled(offset(this.last, sample), 1 / seconds)
    const isTold = gap <= moment && sample.speedMps !== undefined
    const velocity = isTold ? toldVelocity(sample, straight) : straight
    const { accuracyMeters: accuracy } = sample
    // The less is known of a place, the longer it takes to see that it changes.
    const kept = this.count < 2 || seconds > 30 ? 0 : Math.exp(-seconds / Math.max(10, this.error))
    const mixed = (before: number, now: number) => before * kept + now * (1 - kept)
    this.velocity = [mixed(this.velocity[0], velocity[0]), mixed(this.velocity[1], velocity[1])]
    this.doubt = mixed(this.doubt, accuracy / (isTold ? 60 : 15))
    this.error = mixed(this.error, accuracy)
    this.pace = sample.speedMps ?? Math.hypot(...straight)
    this.last = sample
    this.count++
  }

  get moves(): boolean {
    return Math.hypot(...this.velocity) > 0.4 + this.doubt
  }

  /** Metres, within which another position may be the same place. */
  get circle(): number {
    const { error } = this
    // Short steps count errors as way, and long ones cut corners.
    return this.moves ? Math.max(6, Math.min(12, 2 * error), error / 1.5) : Math.max(25, 5.6 * error)
  }
}

/** To the east and to the north. */
type Vector = readonly [number, number]

const scaled = ([x, y]: Vector, by: number): Vector => [x * by, y * by]

/** By the phone's own speed, which is right where positions are not. Slow phones don't say where they go. */
function toldVelocity({ speedMps = 0, heading }: TrackSample, straight: Vector): Vector {
  if (heading === undefined)
    return scaled(straight, Math.min(1, speedMps / (Math.hypot(...straight) || Number.POSITIVE_INFINITY)))
  const direction = radians(heading)
  return [speedMps * Math.sin(direction), speedMps * Math.cos(direction)]
}

type Place = Pick<TrackPoint, 'lat' | 'lon'>

export const metresBetween = (a: Place, b: Place) => haversineMeters(positionOf(a), positionOf(b))

const secondsBetween = (a: TrackSample, b: TrackSample) => (b.sampledAt - a.sampledAt) / 1000

const metresPerDegree = 111_195

/** Metres. */
const offset = (from: Place, to: Place): Vector => [
  (to.lon - from.lon) * metresPerDegree * Math.cos(radians(from.lat)),
  (to.lat - from.lat) * metresPerDegree,
]

const radians = (degrees: number) => (degrees * Math.PI) / 180

import { clamp } from '../../base/numbers'
import { haversineMeters } from '../../common/distance'
import { averageSpeed } from '../averageSpeed'
import { positionOf, type TrackPoint, type TrackPointQuality } from '../trackPoint'

/** A measured place that may become a point of the track. */
export interface TrackSample
  extends Pick<
    TrackPoint,
    'lat' | 'lon' | 'sampledAt' | 'accuracyMeters' | 'speedMps' | 'altitude' | 'heading'
  > {
  /** It agrees with the three measurements before it. */
  onCourse?: boolean
}

/** Of the rules in this file; tracks say by which they were recorded. */
export const samplePolicyVersion = 2

/** Metres; less accurate positions count only when nothing better has come for long. */
export const leastAccuracy = 18
/** Milliseconds. After so long without a valid point, doubtful positions count, too. */
export const longGap = 45_000
/** Metres. No boat gets so far while its phone sleeps; whoever is there has flown, and his trip was over before. */
export const tooFarAway = 300_000
/** Metres a second; a higher speed counts only when the phone measures it, too. */
const greatestSpeed = 20
/** Metres a second; up to this the user may be at rest. */
const restingSpeed = 0.75

/** The way to a sample from a point before it. */
export interface Step {
  /** Milliseconds. */
  duration: number
  /** Metres. */
  distance: number
  /** Metres a second, along the straight way. */
  speed: number
  previousAccuracy: number
  /** The point before it counts although it is poor. */
  fromPoor?: boolean
}

/** All zero where there is no point before it. */
export function stepTo(sample: TrackSample, from?: TrackPoint): Step {
  if (!from) return { duration: 0, distance: 0, speed: 0, previousAccuracy: sample.accuracyMeters }
  const duration = sample.sampledAt - from.sampledAt
  const distance = haversineMeters(positionOf(from), positionOf(sample))
  const speed = duration > 0 ? distance / (duration / 1000) : 0
  const { accuracyMeters: previousAccuracy, qualityFlag } = from
  const fromPoor = qualityFlag === 'valid' && previousAccuracy > leastAccuracy
  return { duration, distance, speed, previousAccuracy, fromPoor }
}

export const measuredSpeed = (speed: number | undefined) =>
  speed !== undefined && speed > 0 && speed < Number.POSITIVE_INFINITY ? speed : 0

export function classifySample(sample: TrackSample, step: Step): TrackPointQuality {
  const quality = qualityOf(sample, step)
  const doubtful = quality === 'low_accuracy' || quality === 'jump_suspected'
  // Else nothing would count again after a tunnel, or in a cabin.
  const counts = doubtful && sample.onCourse && isOverdue(sample, step) && !isStanding(sample, step)
  return counts ? 'valid' : quality
}

/**
 * Whether nothing good has come for so long that a doubtful position counts. After a poor one that counted, the next
 * does so once it is farther away than its accuracy, unless the phone seems to be at rest.
 */
const isOverdue = (
  { speedMps, accuracyMeters }: TrackSample,
  { duration, distance, speed, fromPoor }: Step,
) =>
  duration >= longGap ||
  (fromPoor === true && (measuredSpeed(speedMps) || speed) > restingSpeed && distance > accuracyMeters)

function qualityOf(sample: TrackSample, step: Step): TrackPointQuality {
  if (sample.accuracyMeters > leastAccuracy) return 'low_accuracy'
  if (isJump(sample, step)) return 'jump_suspected'
  return isStanding(sample, step) ? 'stationary_filtered' : 'valid'
}

function isJump({ speedMps, accuracyMeters }: TrackSample, step: Step): boolean {
  const { distance, speed, duration, previousAccuracy } = step
  const measured = measuredSpeed(speedMps)
  if (speed > Math.max(greatestSpeed, measured + 2.5)) return true
  // The speed that the phone measures now says nothing about a long gap.
  if (distance < 15 || duration >= longGap) return false
  if (measured <= 2.5 && speed > 6) return true
  const reach = measured * (duration / 1000) * 2.8 + Math.max(accuracyMeters, previousAccuracy)
  return measured > 0.4 && speed > Math.max(measured + 2.5, 5.8) && distance > Math.max(15, reach)
}

/** The measured position of a phone at rest changes by some metres all the time, and these would add up. */
function isStanding({ speedMps, accuracyMeters }: TrackSample, { duration, distance, speed }: Step): boolean {
  if (duration <= 0) return true
  const wander = Math.max(15, 3 * accuracyMeters)
  return (measuredSpeed(speedMps) || speed) <= restingSpeed && distance <= wander
}

/**
 * Whether a sample shows that the last point of the way was measured wrongly: that was a poor first position and now a
 * good one has come, or it was the first one after a silence and the sample contradicts it.
 */
export function refutes(sample: TrackSample, point: TrackPoint): boolean {
  const { accuracyMeters, qualityFlag, isKeyPoint, durationFromPrevMs } = point
  // A first position may be known to a kilometre only. Then a poor one is better.
  if (sample.accuracyMeters > Math.max(leastAccuracy, accuracyMeters / 3)) return false
  const step = stepTo(sample, point)
  const isSoon = step.duration < longGap
  if (qualityFlag === 'low_accuracy') return isSoon || step.distance <= accuracyMeters
  const isFirst = isKeyPoint || durationFromPrevMs >= longGap
  return isFirst && isSoon && !sample.onCourse && isJump(sample, step)
}

const leastApart: Record<TrackPointQuality, { duration: number; distance: number }> = {
  valid: { duration: 3000, distance: 8 },
  stationary_filtered: { duration: 12_000, distance: 18 },
  low_accuracy: { duration: 9000, distance: 24 },
  jump_suspected: { duration: 9000, distance: 24 },
}

/** Whether a sample tells more than the points before it; `turn` says that the way bends there. */
export function isWorthKeeping(
  quality: TrackPointQuality,
  { speedMps }: TrackSample,
  step: Step,
  turn: boolean,
): boolean {
  const moving = (measuredSpeed(speedMps) || step.speed) >= 1 && step.duration >= 1200 && step.distance >= 4.5
  if (turn && quality === 'valid' && moving) return true
  const { duration, distance } = leastApart[quality]
  return step.duration >= duration || step.distance >= distance
}

/** Whether the way bends at the last valid point, by the phone's course or by the places themselves. */
export function isTurn(sample: TrackSample, last: TrackPoint, previous: TrackPoint | undefined): boolean {
  if (courseChange(last.heading, sample.heading) >= 16) return true
  const angle = previous && angleAt(last, previous, sample)
  return angle !== undefined && angle <= 150
}

export function courseChange(from: number | undefined, to: number | undefined): number {
  if (from === undefined || to === undefined) return 0
  const change = Math.abs(to - from) % 360
  return change > 180 ? 360 - change : change
}

type Place = Pick<TrackPoint, 'lat' | 'lon'>

/** Degrees; 180 is straight on. Missing where two of the places are the same. */
export function angleAt(corner: Place, a: Place, b: Place): number | undefined {
  const toA = offset(corner, a)
  const toB = offset(corner, b)
  const lengths = [Math.hypot(...toA), Math.hypot(...toB)] as const
  if (Math.min(...lengths) <= 0.01) return undefined
  const cosine = (toA[0] * toB[0] + toA[1] * toB[1]) / (lengths[0] * lengths[1])
  return (Math.acos(clamp(cosine, -1, 1)) * 180) / Math.PI
}

const metresPerDegree = (6_371_000 * Math.PI) / 180

/** Metres to the east and to the north. */
function offset(from: Place, to: Place): [number, number] {
  const middle = (((from.lat + to.lat) / 2) * Math.PI) / 180
  return [(to.lon - from.lon) * metresPerDegree * Math.cos(middle), (to.lat - from.lat) * metresPerDegree]
}

/** What a point says of the track's greatest speed, in metres a second. */
export function topSpeed({ speedMps, distanceFromPrevMeters, durationFromPrevMs }: PointSpeed): number {
  const measured = measuredSpeed(speedMps)
  const average = averageSpeed(distanceFromPrevMeters, durationFromPrevMs)
  return measured > greatestSpeed ? Math.min(measured, average) : measured || average
}
type PointSpeed = Pick<TrackPoint, 'speedMps' | 'distanceFromPrevMeters' | 'durationFromPrevMs'>

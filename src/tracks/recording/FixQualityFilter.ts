import type { Wgs84 } from '../../base/coordinates'
import { haversineMeters } from '../../common/distance'
import type { LocationFix } from '../../location/locationFix'
import { longGap, measuredSpeed } from './sampleRules'

type FixVerdict =
  | 'accepted'
  | 'time_reverse'
  | 'accuracy_hard_reject'
  | 'jump_hard_reject'
  | 'confidence_discarded'
  | 'confidence_suspected'
  | 'accuracy_soft_reject'
  | 'jump_low_speed_disagree'
  | 'stationary_jitter'

interface Anchor {
  time: number
  position: Wgs84
}

/** The way from the last accepted fix: milliseconds, metres, metres a second. */
interface Way {
  duration: number
  distance: number
  speed: number
}

/**
 * The first sieve: refuses fixes that cannot be, and trusts doubtful ones less the more of them come. After a
 * while without any it takes what it would have refused for being merely poor.
 */
export class FixQualityFilter {
  private anchor?: Anchor
  /** That of the last fix that was stored. */
  private stored?: Anchor
  private acceptedAt?: number
  private refusals = 0
  private acceptances = 0
  private confidence = 100

  constructor(private readonly now = Date.now) {}

  /** A track that is taken up goes on from its last good point. */
  startFrom(anchor?: Anchor) {
    this.anchor = anchor
    this.stored = anchor
    this.acceptedAt = anchor && this.now()
    this.refusals = 0
    this.acceptances = 0
    this.confidence = 100
  }

  /** `onCourse`: it lies where the fixes before it were heading, accepted or not. */
  judge(fix: LocationFix, onCourse = false): FixVerdict {
    const time = fix.timestamp ?? this.now()
    const verdict = this.verdictOn(fix, time, onCourse)
    if (verdict === 'accepted') {
      this.anchor = { time, position: fix.wgs84 }
      this.acceptedAt = this.now()
      this.refusals = 0
      if (++this.acceptances >= 2) this.confidence = 100
    } else this.refusals++
    return verdict
  }

  /** Whether the accepted fix has become a point; if not, the next is measured against the one before. */
  settle(kept: boolean) {
    if (kept) this.stored = this.anchor
    else this.anchor = this.stored ?? this.anchor
  }

  private verdictOn(fix: LocationFix, time: number, onCourse: boolean): FixVerdict {
    const accuracy = fix.accuracy && fix.accuracy > 0 ? fix.accuracy : 999
    if (accuracy > 60) return 'accuracy_hard_reject'
    const way = this.anchor && wayFrom(this.anchor, fix.wgs84, time)
    if (way && way.duration < 1) return 'time_reverse'
    const silence = this.acceptedAt === undefined ? 0 : this.now() - this.acceptedAt
    if (onCourse && silence >= longGap) return 'accepted'

    const measured = measuredSpeed(fix.speed)
    if (way && way.distance >= 15 && way.speed >= Math.max(28, measured + 2.5)) {
      this.doubt(Math.max(0, this.confidence - 45))
      return 'jump_hard_reject'
    }
    const penalty = (way && isTooFar(way, fix.speed) ? 45 : 0) + (accuracy > 25 ? 30 : 0)
    const score = Math.max(0, this.confidence - penalty)
    if (penalty > 0 && score < 60) {
      this.doubt(score)
      return score < 30 ? 'confidence_discarded' : 'confidence_suspected'
    }
    const flaw = flawOf(accuracy, measured, way)
    if (flaw && this.refusals < 10 && silence < longGap) {
      this.doubt(score)
      return flaw
    }
    this.confidence = score
    return 'accepted'
  }

  private doubt(confidence: number) {
    this.confidence = confidence
    this.acceptances = 0
  }
}

function wayFrom({ time, position }: Anchor, to: Wgs84, at: number): Way {
  const duration = at - time
  const distance = haversineMeters(position, to)
  return { duration, distance, speed: distance / (duration / 1000) }
}

/** Farther than the phone says that it has moved. One that tells no speed is believed. */
const isTooFar = ({ duration, distance }: Way, speed: number | undefined) =>
  speed !== undefined &&
  speed >= 0 &&
  speed <= 1.5 &&
  distance >= 15 &&
  distance > Math.max(15, ((speed * duration) / 1000) * 2.5 + 8)

function flawOf(accuracy: number, measured: number, way: Way | undefined): FixVerdict | undefined {
  if (accuracy > 30) return 'accuracy_soft_reject'
  if (!way) return undefined
  if (measured <= 2.5 && way.speed > 6 && way.distance >= 15) return 'jump_low_speed_disagree'
  const radius = Math.max(3, Math.min(accuracy, 18) / 2)
  const trembles = way.duration <= 12_000 && (measured || way.speed) <= 1 && way.distance <= radius
  return trembles ? 'stationary_jitter' : undefined
}

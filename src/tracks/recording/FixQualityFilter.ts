import type { Wgs84 } from '../../base/coordinates'
import { haversineMeters } from '../../common/distance'
import type { LocationFix } from '../../location/locationFix'
import { longGap, measuredSpeed } from './sampleRules'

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
 * The first check of each fix. It refuses impossible ones, and doubtful ones the sooner the more of them have come. When
 * it has accepted none for a while, it no longer refuses a fix for being inaccurate alone.
 */
export class FixQualityFilter {
  private anchor?: Anchor
  /** That of the last fix that was stored. */
  private stored?: Anchor
  private refusals = 0
  private acceptances = 0
  private confidence = 100

  private acceptedAt: number

  constructor(private readonly now = Date.now) {
    this.acceptedAt = now()
  }

  /** The next fix is measured against none before it. */
  forgetPlace() {
    this.anchor = undefined
    this.stored = undefined
  }

  /** Whether the fix is accepted. `onCourse`: it agrees with the fixes before it, accepted or not. */
  judge(fix: LocationFix, onCourse = false): boolean {
    const time = fix.timestamp ?? this.now()
    const accepted = this.accepts(fix, time, onCourse)
    if (accepted) {
      this.anchor = { time, position: fix.wgs84 }
      this.acceptedAt = this.now()
      this.refusals = 0
      if (++this.acceptances >= 2) this.confidence = 100
    } else this.refusals++
    return accepted
  }

  /** Whether the accepted fix has become a point; if not, the next is measured against the one before. */
  settle(kept: boolean) {
    if (kept) this.stored = this.anchor
    else this.anchor = this.stored ?? this.anchor
  }

  private accepts(fix: LocationFix, time: number, onCourse: boolean): boolean {
    const accuracy = fix.accuracy && fix.accuracy > 0 ? fix.accuracy : 999
    if (accuracy > 60) return false
    const way = this.anchor && wayFrom(this.anchor, fix.wgs84, time)
    if (way && way.duration < 1) return false
    const silence = this.now() - this.acceptedAt
    if (onCourse && silence >= longGap) return true

    const measured = measuredSpeed(fix.speed)
    if (way && way.distance >= 15 && way.speed >= Math.max(28, measured + 2.5)) {
      this.doubt(Math.max(0, this.confidence - 45))
      return false
    }
    const penalty = (way && isTooFar(way, fix.speed) ? 45 : 0) + (accuracy > 25 ? 30 : 0)
    const score = Math.max(0, this.confidence - penalty)
    if (penalty > 0 && score < 60) {
      this.doubt(score)
      return false
    }
    if (this.refusals < 10 && silence < longGap && isPoor(accuracy, measured, way)) {
      this.doubt(score)
      return false
    }
    this.confidence = score
    return true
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

function isPoor(accuracy: number, measured: number, way: Way | undefined): boolean {
  if (accuracy > 30) return true
  if (!way) return false
  if (measured <= 2.5 && way.speed > 6 && way.distance >= 15) return true
  const radius = Math.max(3, Math.min(accuracy, 18) / 2)
  return way.duration <= 12_000 && (measured || way.speed) <= 1 && way.distance <= radius
}

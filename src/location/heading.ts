import { normalizeHeading360 } from '../base/numbers'

/** The short way from one heading to another, in degrees above -180 and up to 180. */
export function headingDelta(from: number, to: number): number {
  const turn = normalizeHeading360(to - from)
  return turn > 180 ? turn - 360 : turn
}

/** Goes on turning past north, so that what is drawn never spins back; the result may be any angle. */
export const unwindHeading = (rotation: number, heading: number) => rotation + headingDelta(rotation, heading)

const shortestPause = 100
const spikeTime = 320
const spikeTurn = 95

/** Smooths the compass for the map. Leaves out small changes, single wrong values and what comes too soon. */
export class HeadingFilter {
  private heading?: number
  private acceptedAt = 0

  /** The heading to draw, or nothing when the old one stays. */
  accept(measured: number, accuracy = 0, now = Date.now()): number | undefined {
    const elapsed = now - this.acceptedAt
    if (!Number.isFinite(measured) || (this.heading !== undefined && elapsed < shortestPause))
      return undefined
    const next =
      this.heading === undefined ? measured : this.smoothed(this.heading, measured, accuracy, elapsed)
    if (next === undefined) return undefined
    this.heading = normalizeHeading360(next)
    this.acceptedAt = now
    return this.heading
  }

  private smoothed(from: number, to: number, accuracy: number, elapsed: number): number | undefined {
    const turn = headingDelta(from, to)
    if (elapsed <= spikeTime && Math.abs(turn) >= spikeTurn) return undefined
    const step = 0.4 * turn
    return Math.abs(step) < (accuracy >= 45 ? 6 : 3) ? undefined : from + step
  }
}

import { hourMs, minuteMs } from '../../base/chinaTime'
import { averageSpeed } from '../averageSpeed'
import { isOnWay, type TrackPoint } from '../trackPoint'
import { topSpeed } from './trackTotals'

/** Where a trip seems to have been over, though the track went on. */
interface ForgottenEnd {
  at: number
  /** The phone was off or asleep from then on. Otherwise it rested. */
  isSilent: boolean
  /** Made since then. */
  metres: number
}

/** Milliseconds. Whoever has been away for less has just begun his trip. */
const leastTrip = 30 * minuteMs
/** A shorter rest or silence ends nothing. */
const leastBreak = 5 * minuteMs
const hours = 3 * hourMs
const night = 8 * hourMs
/** Metres a second and metres; no boat goes so fast for so long. */
const driveSpeed = 10
const leastDrive = 3000

/**
 * Finds the first break after which the user has gone on faster than ever before, or that left him farther away than the
 * whole trip had led, or that lasted a night. A phone that sleeps now and then is no reason to ask.
 */
export function findForgottenEnd(points: readonly TrackPoint[], since = 0): ForgottenEnd | undefined {
  // Whoever went on by himself after a pause had not forgotten the track.
  const wentOnAt = points.findLast(({ isKeyPoint }) => isKeyPoint)?.sampledAt ?? 0
  const total = points.findLast(isOnWay)?.cumulativeDistanceMeters ?? 0
  let [way, fastest] = [0, 0]
  for (const part of partsOf(points)) {
    const isDrive =
      part.metres >= leastDrive && averageSpeed(part.metres, part.duration) > Math.max(driveSpeed, fastest)
    const isFar = part.silence >= hours && part.metres > way
    const { at, isSilent, pause } = part
    const isTrip = at - points[0]!.sampledAt >= leastTrip
    if (isTrip && at > Math.max(since, wentOnAt) && (isDrive || isFar || pause >= night))
      return { at, isSilent, metres: total - way }
    way += part.metres
    fastest = Math.max(fastest, part.fastest)
  }
  return undefined
}

/** What lies between two breaks, or the way over a silence. */
interface Part {
  /** When the break before it began. */
  at: number
  isSilent: boolean
  /** Milliseconds of that break, and of a silence that the way leads over. */
  pause: number
  silence: number
  metres: number
  duration: number
  fastest: number
}

function partsOf(points: readonly TrackPoint[]): Part[] {
  const parts: Part[] = []
  const begin = (at: number, isSilent: boolean, pause = 0, silence = 0) =>
    parts.push({ at, isSilent, pause, silence, metres: 0, duration: silence, fastest: 0 })
  const last = points.at(-1)
  for (const [index, point] of points.entries()) {
    // At rest there are no steps, but the last point tells how long that has been.
    if (!isOnWay(point) && point !== last) continue
    const { durationFromPrevMs: pause, sampledAt, isKeyPoint } = point
    const heardAt = points[index - 1]?.sampledAt ?? sampledAt
    const silence = isKeyPoint || sampledAt - heardAt < leastBreak ? 0 : sampledAt - heardAt
    if (isKeyPoint || pause >= leastBreak) {
      const wasNight = silence === 0 && pause >= night
      begin(wasNight ? sampledAt - pause : heardAt, silence > 0, pause, silence)
    }
    const part = parts.at(-1)!
    if (isOnWay(point)) part.metres += point.distanceFromPrevMeters
    if (pause < leastBreak) part.duration += pause
    part.fastest = Math.max(part.fastest, isKeyPoint ? 0 : topSpeed(point))
    if (silence > 0) begin(heardAt, true)
  }
  return parts
}

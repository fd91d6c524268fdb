import { hourMs, minuteMs } from '../../base/chinaTime'
import { averageSpeed } from '../averageSpeed'
import { isOnWay, type TrackPoint } from '../trackPoint'
import { heldSpeed, topSpeed } from './trackTotals'
import { metresBetween } from './WayJudge'

/** Where a trip seems to have been over, though the track went on. */
interface ForgottenEnd {
  at: number
  /** The phone was off or asleep from then on, it rested, or went on at once, but faster than ever before. */
  by: 'silence' | 'rest' | 'drive'
  /** Made since then. */
  metres: number
}

/** Milliseconds. Whoever has been away for less has just begun his trip. */
const leastTrip = 30 * minuteMs
/** A shorter rest or silence ends nothing. */
const leastBreak = 5 * minuteMs
const hours = 3 * hourMs
/** A phone that never sleeps was off for so long, as its battery was empty. */
const leastSilence = 30 * minuteMs
const night = 8 * hourMs
/** Metres a second and metres; no boat goes so fast for so long. */
const driveSpeed = 10
const leastDrive = 3000
/** Metres from where the car is left. */
const walkHome = 1000
/** A boat on its way back may be a little faster than before. */
const faster = 1.2
const muchFaster = 1.5

/** Finds where the user seems to have gone home. `sleeps` tells of a phone that measures nothing behind a locked screen. */
export function findForgottenEnd(
  points: readonly TrackPoint[],
  since = 0,
  sleeps = true,
): ForgottenEnd | undefined {
  const [first] = points
  if (!first) return undefined
  // Whoever went on by himself after a pause had not forgotten the track.
  const wentOnAt = points.findLast(({ isKeyPoint }) => isKeyPoint)?.sampledAt ?? 0
  const earliest = Math.max(since + 1, wentOnAt + 1, first.sampledAt + leastTrip)
  const way = points.filter(isOnWay)
  const ends = [findBreak(points, way, earliest, sleeps), findDrive(way, earliest)]
  return ends.filter(end => end !== undefined).sort((a, b) => a.at - b.at)[0]
}

/**
 * The first point from which the user went on much faster than ever before, without a rest, until he was farther away than
 * the whole trip had led. Whoever goes on slowly after that was only on his way to another place.
 */
function findDrive(way: readonly TrackPoint[], earliest: number): ForgottenEnd | undefined {
  const last = way.at(-1)!
  const arrival = way.findLast(point => topSpeed(point) > driveSpeed)
  if (!arrival || metresAfter(arrival, last) > walkHome) return undefined
  let [fastest, next] = [0, 0]
  for (const [index, point] of way.entries()) {
    fastest = Math.max(fastest, heldSpeed(way, index))
    while (next < way.length && metresAfter(point, way[next]!) < leastDrive) next++
    const later = way[next]
    if (!later) return undefined
    const speed = averageSpeed(metresAfter(point, later), later.sampledAt - point.sampledAt)
    const isDrive = speed > Math.max(driveSpeed, muchFaster * fastest)
    if (point.sampledAt < earliest || !isDrive) continue
    if (metresBetween(point, last) <= point.cumulativeDistanceMeters) continue
    return startOfDrive(way, point.sampledAt, fastest)
  }
  return undefined
}

/** Where somebody got into the car who has been no faster than this before. Until then he may have gone back to the quay. */
function startOfDrive(way: readonly TrackPoint[], since: number, fastest: number): ForgottenEnd {
  const drives = way.findIndex(
    (point, index) => point.sampledAt > since && heldSpeed(way, index) > faster * fastest,
  )
  const start = way.findLast((point, index) => index < drives && topSpeed(point) <= fastest) ?? way[0]!
  return { at: Math.max(since, start.sampledAt), by: 'drive', metres: metresAfter(start, way.at(-1)!) }
}

const metresAfter = (from: TrackPoint, to: TrackPoint) =>
  to.cumulativeDistanceMeters - from.cumulativeDistanceMeters

/**
 * The first break after which the user has gone on faster than ever before, or that left him far away, or that lasted a
 * night. A phone that sleeps now and then is no reason to ask, unless he is farther away then than the whole trip had led.
 */
function findBreak(
  points: readonly TrackPoint[],
  way: readonly TrackPoint[],
  earliest: number,
  sleeps: boolean,
): ForgottenEnd | undefined {
  const total = way.at(-1)!.cumulativeDistanceMeters
  let [metres, fastest] = [0, 0]
  for (const part of partsOf(points)) {
    const isDrive =
      part.metres >= leastDrive && averageSpeed(part.metres, part.duration) > Math.max(driveSpeed, fastest)
    const isFar = sleeps
      ? part.silence >= hours && part.metres > metres
      : part.silence >= leastSilence && part.metres >= leastDrive
    const { at, isSilent, pause } = part
    if (at >= earliest && isDrive && !isSilent) return startOfDrive(way, at, fastest)
    if (at >= earliest && (isDrive || isFar || pause >= night))
      return { at, by: isSilent ? 'silence' : 'rest', metres: total - metres }
    metres += part.metres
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
    if (isOnWay(point)) part.fastest = Math.max(part.fastest, heldSpeed(points, index))
    if (silence > 0) begin(heardAt, true)
  }
  return parts
}

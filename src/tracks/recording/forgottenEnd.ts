import { hourMs, minuteMs } from '../../base/chinaTime'
import { averageSpeed } from '../averageSpeed'
import { isOnWay, type TrackPoint } from '../trackPoint'
import { metresBetween } from './trackSample'
import { heldSpeed, topSpeed } from './trackTotals'

/** Where a trip seems to have been over, though the track went on. */
interface ForgottenEnd {
  at: number
  /** The phone was off or asleep from then on, it rested, or went on at once, but faster than ever before. */
  by: 'silence' | 'rest' | 'drive'
  /** Made since then. */
  metres: number
}

/** Milliseconds. Whoever has been away for less has just begun his trip, unless the phone was off for a night then. */
const leastTrip = 30 * minuteMs
/** A shorter rest or silence ends nothing. */
const leastBreak = 5 * minuteMs
const hours = 3 * hourMs
/** A phone that never sleeps was off for so long, as its battery was empty. */
const leastSilence = 30 * minuteMs
const night = 8 * hourMs
/** Metres, within which a phone at rest may be wrong now and then. */
const sameGround = 200
/** Metres from where somebody is taken home. */
const leastDrive = 3000
/** Metres from where the car is left. */
const walkHome = 1000
/** Metres a second; no boat goes so fast for so long. */
const driveSpeed = 10
/** A boat on its way back may be a little faster than before. */
const faster = 1.5
const aLittle = 1.2
/** Metres a second. Who rests at the end is at home, perhaps by a bicycle or in a town's traffic; nobody walks so fast. */
const rideSpeed = 3
const muchFaster = 3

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
  const unasked = Math.max(since, wentOnAt) + 1
  const earliest = Math.max(unasked, first.sampledAt + leastTrip)
  const ends = [findBreak(points, unasked, earliest, sleeps), findDrive(points, earliest)]
  return ends.filter(end => end !== undefined).sort((a, b) => a.at - b.at)[0]
}

/**
 * From where the next kilometres were much faster than all before, be it that the phone slept on the way. Whoever goes on
 * slowly after that was only on his way to another place.
 */
function findDrive(points: readonly TrackPoint[], earliest: number): ForgottenEnd | undefined {
  const way = points.filter(isOnWay)
  const last = way.at(-1)!
  const isHome = points.at(-1)!.sampledAt - last.sampledAt >= leastBreak
  let [fastest, next] = [0, 0]
  for (const [index, point] of way.entries()) {
    fastest = Math.max(fastest, heldSpeed(way, index))
    while (next < way.length && metresAfter(point, way[next]!) < leastDrive) next++
    const later = way[next]
    if (!later) return undefined
    if (point.sampledAt < earliest) continue
    const ride = isHome ? Math.max(rideSpeed, muchFaster * fastest) : Number.POSITIVE_INFINITY
    const least = Math.min(ride, Math.max(driveSpeed, faster * fastest))
    const speed = averageSpeed(metresAfter(point, later), later.sampledAt - point.sampledAt)
    if (speed <= least) continue
    const arrival = way.findLast(each => topSpeed(each) > least)
    if (!arrival || metresAfter(arrival, last) > walkHome) continue
    // In a harbour a car is slow, too.
    const from = way.findIndex(each => each.sampledAt >= earliest && metresAfter(each, point) < leastDrive)
    return startOfDrive(points, way, from)
  }
  return undefined
}

/** Where somebody left who has been no faster before. Until then he may have gone back to the quay. */
function startOfDrive(points: readonly TrackPoint[], way: readonly TrackPoint[], from: number): ForgottenEnd {
  const speeds = way.map((_, index) => heldSpeed(way, index))
  const fastest = speeds.slice(0, from + 1).reduce((a, b) => Math.max(a, b))
  const drives = speeds.findIndex((speed, index) => index > from && speed > aLittle * fastest)
  const left = way.findLastIndex((point, index) => index < drives && topSpeed(point) <= fastest)
  const [start, next] = way.slice(Math.max(from, left)) as [TrackPoint, TrackPoint]
  const heard = points[points.indexOf(next) - 1]!
  const isSilent = next.sampledAt - heard.sampledAt >= leastBreak
  return { at: heard.sampledAt, by: isSilent ? 'silence' : 'drive', metres: metresAfter(start, way.at(-1)!) }
}

const metresAfter = (from: TrackPoint, to: TrackPoint) =>
  to.cumulativeDistanceMeters - from.cumulativeDistanceMeters

/**
 * The first rest that lasted a night, and the first silence that left the user far away. A phone that sleeps now and then
 * is no reason to ask, unless he is farther away then than the whole trip had led.
 */
function findBreak(
  points: readonly TrackPoint[],
  unasked: number,
  earliest: number,
  sleeps: boolean,
): ForgottenEnd | undefined {
  const total = points.findLast(isOnWay)!.cumulativeDistanceMeters
  let [before, heard, arrived] = [points[0]!, points[0]!, points[0]!]
  for (const point of points) {
    const silence = point.isKeyPoint ? 0 : point.sampledAt - heard.sampledAt
    const metres = isOnWay(point) ? point.distanceFromPrevMeters : 0
    const sofar = before.cumulativeDistanceMeters
    const isFar = sleeps
      ? silence >= hours && metres > sofar
      : silence >= leastSilence && metres >= leastDrive
    const isLong = silence >= night
    if ((isFar || isLong) && heard.sampledAt >= (isFar && isLong ? unasked : earliest))
      return { at: heard.sampledAt, by: 'silence', metres: total - sofar }
    const isElsewhere = point.qualityFlag !== 'low_accuracy' && metresBetween(arrived, point) > sameGround
    if (point.isKeyPoint || isElsewhere) arrived = point
    const { sampledAt: at, cumulativeDistanceMeters: until } = arrived
    if (at >= earliest && point.sampledAt - at >= night) return { at, by: 'rest', metres: total - until }
    heard = point
    if (isOnWay(point)) before = point
  }
  return undefined
}

import { averageSpeed } from './averageSpeed'
import { isOnWay, type TrackPoint } from './trackPoint'
import type { TrackSession } from './trackSession'

/** What a track's points say of it as a whole. */
type Totals = Pick<TrackSession, 'distanceMeters' | 'maxSpeedMps' | Corner>
type Corner = `${'start' | 'end' | 'bboxMin' | 'bboxMax'}${'Lat' | 'Lon'}`

export const totalsOf = (points: readonly TrackPoint[]): Totals =>
  points
    .filter(isOnWay)
    .reduce<Totals | undefined>((before, _, index, way) => totalsAfter(before, way, index), undefined)!

/** Those of a track whose way goes on to one of its points, or begins there. */
export function totalsAfter(
  before: Totals | undefined,
  points: readonly TrackPoint[],
  index = points.length - 1,
): Totals {
  const point = points[index]!
  const { lat, lon } = point
  return {
    distanceMeters: (before?.distanceMeters ?? 0) + point.distanceFromPrevMeters,
    maxSpeedMps: Math.max(before?.maxSpeedMps ?? 0, heldSpeed(points, index)),
    startLat: before?.startLat ?? lat,
    startLon: before?.startLon ?? lon,
    endLat: lat,
    endLon: lon,
    bboxMinLat: Math.min(before?.bboxMinLat ?? lat, lat),
    bboxMinLon: Math.min(before?.bboxMinLon ?? lon, lon),
    bboxMaxLat: Math.max(before?.bboxMaxLat ?? lat, lat),
    bboxMaxLon: Math.max(before?.bboxMaxLon ?? lon, lon),
  }
}

/** Milliseconds for which a speed must last that only positions tell, and a step over which the phone's own is sure. */
const leastRun = 30_000
const longStep = 10_000
/** Milliseconds. After a longer silence, the speed that the phone measures isn't that of the way since. */
export const longSilence = 45_000

/**
 * At what speed, in metres a second, the user has gone on until this point. Of thousands of short steps some always seem too
 * quick, but not several in a row.
 */
function heldSpeed(points: readonly TrackPoint[], last: number): number {
  const { speedMps, sampledAt } = points[last]!
  let [slowest, steps] = [Number.POSITIVE_INFINITY, 0]
  for (let index = last; index >= 0; index--) {
    const point = points[index]!
    if (!isOnWay(point)) continue
    if (point.isKeyPoint) break
    slowest = Math.min(slowest, topSpeed(point))
    const lasted = sampledAt - point.sampledAt + point.durationFromPrevMs
    if (speedMps ? ++steps === 3 || lasted >= longStep : lasted >= leastRun) return slowest
  }
  return 0
}

/**
 * What a point says of the track's greatest speed, in metres a second. The phone's own speed has peaks that the way doesn't
 * know, from waves and errors; and what it measures after a silence isn't that of the way since.
 */
export function topSpeed({ speedMps, distanceFromPrevMeters, durationFromPrevMs }: PointSpeed): number {
  const average = averageSpeed(distanceFromPrevMeters, durationFromPrevMs)
  return speedMps && durationFromPrevMs < longSilence ? Math.min(speedMps, average) : average
}
type PointSpeed = Pick<TrackPoint, 'speedMps' | 'distanceFromPrevMeters' | 'durationFromPrevMs'>

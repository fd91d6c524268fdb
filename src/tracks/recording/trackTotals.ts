import { averageSpeed } from '../averageSpeed'
import { isOnWay, type TrackPoint } from '../trackPoint'
import type { TrackSession } from '../trackSession'
import { longSilence } from './WayJudge'

/** What a track's points say of it as a whole. */
type Totals = Pick<TrackSession, 'distanceMeters' | 'maxSpeedMps' | Corner>
type Corner = `${'start' | 'end' | 'bboxMin' | 'bboxMax'}${'Lat' | 'Lon'}`

export function totalsOf(points: readonly TrackPoint[]): Totals {
  const way = points.filter(isOnWay)
  const after = (before: Totals | undefined, _: TrackPoint, index: number) =>
    totalsAfter(before, way.slice(Math.max(0, index - 2), index + 1))
  return way.reduce(after, undefined)!
}

/** Those of a track whose way goes on to the last of these points, or begins there. The two before it come along. */
export function totalsAfter(before: Totals | undefined, recent: readonly TrackPoint[]): Totals {
  const point = recent.at(-1)!
  const { lat, lon } = point
  return {
    distanceMeters: (before?.distanceMeters ?? 0) + point.distanceFromPrevMeters,
    maxSpeedMps: Math.max(before?.maxSpeedMps ?? 0, heldSpeed(recent)),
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

/** Milliseconds; over a longer step errors of measurement hardly matter. */
const longStep = 10_000

/** Of thousands of short steps some always seem too quick, but not three in a row. */
function heldSpeed(recent: readonly TrackPoint[]): number {
  const point = recent.at(-1)!
  if (point.isKeyPoint) return 0
  const steps = point.durationFromPrevMs < longStep ? recent.filter(each => !each.isKeyPoint) : [point]
  return Math.min(...steps.map(topSpeed))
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

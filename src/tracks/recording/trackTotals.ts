import { averageSpeed } from '../averageSpeed'
import { isOnWay, type TrackPoint } from '../trackPoint'
import type { TrackSession } from '../trackSession'
import { longSilence } from './WayJudge'

/** What a track's points say of it as a whole. */
type Totals = Pick<TrackSession, 'distanceMeters' | 'maxSpeedMps' | Corner>
type Corner = `${'start' | 'end' | 'bboxMin' | 'bboxMax'}${'Lat' | 'Lon'}`

export const totalsOf = (points: readonly TrackPoint[]): Totals =>
  points.filter(isOnWay).reduce<Totals | undefined>(totalsAfter, undefined)!

/** Those of a track whose way goes on to this point, or begins there. */
export function totalsAfter(before: Totals | undefined, point: TrackPoint): Totals {
  const { lat, lon } = point
  return {
    distanceMeters: (before?.distanceMeters ?? 0) + point.distanceFromPrevMeters,
    maxSpeedMps: Math.max(before?.maxSpeedMps ?? 0, point.isKeyPoint ? 0 : topSpeed(point)),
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

/**
 * What a point says of the track's greatest speed, in metres a second. The phone's own speed has peaks that the way doesn't
 * know, from waves and errors; and what it measures after a silence isn't that of the way since.
 */
export function topSpeed({ speedMps, distanceFromPrevMeters, durationFromPrevMs }: PointSpeed): number {
  const average = averageSpeed(distanceFromPrevMeters, durationFromPrevMs)
  return speedMps && durationFromPrevMs < longSilence ? Math.min(speedMps, average) : average
}
type PointSpeed = Pick<TrackPoint, 'speedMps' | 'distanceFromPrevMeters' | 'durationFromPrevMs'>

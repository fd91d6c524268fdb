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

/** Metres a second; a higher speed counts only when the way says the same. */
const surelyPossible = 20

/** What a point says of the track's greatest speed, in metres a second. */
export function topSpeed({ speedMps = 0, distanceFromPrevMeters, durationFromPrevMs }: PointSpeed): number {
  const average = averageSpeed(distanceFromPrevMeters, durationFromPrevMs)
  if (speedMps > surelyPossible) return Math.min(speedMps, average)
  // Nobody knows how fast the user was while his phone slept, but it was no less than this.
  return durationFromPrevMs >= longSilence ? Math.max(speedMps, average) : speedMps || average
}
type PointSpeed = Pick<TrackPoint, 'speedMps' | 'distanceFromPrevMeters' | 'durationFromPrevMs'>

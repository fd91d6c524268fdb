import { isOnWay, type TrackPoint } from '../trackPoint'
import type { TrackSession } from '../trackSession'
import { topSpeed } from './sampleRules'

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

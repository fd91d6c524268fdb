import { averageSpeed } from './averageSpeed'
import { totalsOf } from './recording/trackTotals'
import { isOnWay, type TrackPoint } from './trackPoint'
import type { TrackSession } from './trackSession'
import { loadTrackPoints, trackSessions } from './trackStore'

/**
 * The points of the way that were recorded after the track's end, which the user had forgotten. Other apps date the end
 * by a clock that may be slow: what counts for the track's length is never later.
 */
function afterEnd(
  { endAt = Number.POSITIVE_INFINITY, distanceMeters }: TrackSession,
  points: readonly TrackPoint[],
) {
  const later = points.filter(point => point.sampledAt > endAt && isOnWay(point))
  return later.some(point => point.cumulativeDistanceMeters > distanceMeters + 1) ? later : []
}

/** The points that belong to the track. */
export function untilEnd(session: TrackSession, points: readonly TrackPoint[]): readonly TrackPoint[] {
  const [first] = afterEnd(session, points)
  return first ? points.slice(0, points.indexOf(first)) : points
}

/** How far the user went while the track was recorded after its end. */
export const metresAfterEnd = (session: TrackSession, points: readonly TrackPoint[]) =>
  afterEnd(session, points).reduce((metres, { distanceFromPrevMeters }) => metres + distanceFromPrevMeters, 0)

/** Lets a track last as long as it was recorded. */
export async function putEndBack({ id, startAt, pausedDurationMs }: TrackSession) {
  const points = await loadTrackPoints(id)
  const endAt = points.at(-1)!.sampledAt
  const totals = totalsOf(points)
  const activeDurationMs = endAt - startAt - pausedDurationMs
  const avgSpeedMps = averageSpeed(totals.distanceMeters, activeDurationMs)
  await trackSessions.change(id, { ...totals, endAt, activeDurationMs, avgSpeedMps })
}

/*
 * Builds made-up finished tracks and can store them as if recorded on this phone. `aTrack` spaces
 * points evenly along the corners, numbers and times them, then derives the session's end, length,
 * count and box from those same points, so that both halves agree. `keepTrack` writes the two
 * together through one `writeRecords` call.
 */
import { type Wgs84, wgs84 } from '../base/coordinates'
import { readTrackPoint, type TrackPoint } from '../objects/tracks/trackPoint'
import { readTrackSession, type TrackSession } from '../objects/tracks/trackSession'
import { putPoints, trackSessions } from '../objects/tracks/trackStore'
import { placesAlong } from '../shared/distance'
import { writeRecords } from '../store/writeRecords'

export interface SampleTrack {
  session: TrackSession
  points: TrackPoint[]
}

/** Some two kilometres along a shore. */
const shoreWalk = [wgs84(24.43, 118.09), wgs84(24.437, 118.1), wgs84(24.434, 118.107)]

interface Walk extends Partial<TrackSession> {
  corners?: readonly Wgs84[]
  /** Metres a second. */
  speed?: number
  /** Milliseconds between two points. */
  interval?: number
}

/** For tests and the workshop: a finished track along these corners. What else of it matters, the test says. */
export function aTrack({
  corners = shoreWalk,
  speed = 1.4,
  interval = 3000,
  startAt = Date.parse('2026-05-01T06:10:00+08:00'),
  id = `track_${startAt}`,
  ...session
}: Walk = {}): SampleTrack {
  // Metres between two points: 1.4 m/s over 3000 ms makes 4.2.
  const step = (speed * interval) / 1000
  const points = placesAlong(corners, step).map(({ lat, lng }, index) => {
    const sampledAt = startAt + index * interval
    // For the first point this is 0, and spreading 0 adds nothing, so it carries no distance or
    // duration from a predecessor.
    const fromPrevious = index && { distanceFromPrevMeters: step, durationFromPrevMs: interval }
    return readTrackPoint({
      sessionId: id,
      seq: index + 1,
      sampledAt,
      lat,
      lon: lng,
      speedMps: speed,
      accuracyMeters: 5,
      ...fromPrevious,
      cumulativeDistanceMeters: index * step,
      isKeyPoint: index === 0,
    })!
  })
  // Needs at least one point; corners that yield none would throw here.
  const endAt = points.at(-1)!.sampledAt
  const lats = points.map(({ lat }) => lat)
  const lons = points.map(({ lon }) => lon)
  const recorded = readTrackSession({
    id,
    title: '轨迹 05-01 06:10',
    syncMeta: { opId: `track_stop_${id}` },
    status: 'completed',
    startAt,
    endAt,
    activeDurationMs: endAt - startAt,
    distanceMeters: points.at(-1)!.cumulativeDistanceMeters,
    avgSpeedMps: speed,
    maxSpeedMps: speed,
    pointCount: points.length,
    startLat: lats[0],
    startLon: lons[0],
    endLat: lats.at(-1),
    endLon: lons.at(-1),
    bboxMinLat: Math.min(...lats),
    bboxMinLon: Math.min(...lons),
    bboxMaxLat: Math.max(...lats),
    bboxMaxLon: Math.max(...lons),
    samplePolicyVersion: 2,
    createdAt: startAt,
    updatedAt: endAt,
  })!
  // Overrides come last and are not read again or carried into the points: a given `pointCount`
  // changes the session alone. `id` and `startAt` were taken out earlier and shape both.
  return { session: { ...recorded, ...session }, points }
}

/** As if it had been recorded on this phone. */
export const keepTrack = ({ session, points }: SampleTrack) =>
  writeRecords(write => {
    write.put(trackSessions, session)
    putPoints(write, points)
  })

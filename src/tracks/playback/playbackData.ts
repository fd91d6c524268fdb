import { isValidPosition, type Wgs84, wgs84 } from '../../base/coordinates'
import { clamp } from '../../base/numbers'
import { isOnWay, positionOf, type TrackPoint } from '../../objects/tracks/trackPoint'
import type { TrackSession } from '../../objects/tracks/trackSession'
import { ellipsoidDistanceMeters, haversineMeters } from '../../shared/distance'
import { type PlaybackPoint, toPlaybackPoint } from './playbackPoint'
import { detectPlaybackStops, type PlaybackStop } from './playbackStops'
import { recordedTimes } from './recordedTimes'

/** What is replayed of a track, and what is told on the way. */
export interface TrackPlayback {
  points: readonly PlaybackPoint[]
  /** Metres from the start to each point. */
  distances: readonly number[]
  /** Milliseconds that had been recorded at each point, without the pauses. */
  times: readonly number[]
  stops: readonly PlaybackStop[]
  /** Milliseconds of the whole replay, at its usual speed. */
  durationMs: number
}

export function preparePlayback(session: TrackSession, stored: readonly TrackPoint[]): TrackPlayback {
  const placed = stored.filter(point => isValidPosition(positionOf(point)))
  const displayed = playbackDisplayPoints(placed)
  const points = displayed.map(toPlaybackPoint)
  // Those measured at rest tell a long rest from a time in which the phone was off.
  const trusted = placed.filter(({ qualityFlag }) => trustedQualities.includes(qualityFlag))
  return {
    points,
    distances: playbackCumulativeDistances(displayed),
    times: recordedTimes(session, placed.map(toPlaybackPoint), points),
    stops: detectPlaybackStops(trusted.map(toPlaybackPoint), points, widthOf(session)),
    durationMs: playbackDurationMs(points.length),
  }
}

const widthOf = ({ bboxMinLat, bboxMinLon, bboxMaxLat, bboxMaxLon }: TrackSession) =>
  haversineMeters(wgs84(bboxMinLat, bboxMinLon), wgs84(bboxMaxLat, bboxMaxLon))

const trustedQualities = ['valid', 'stationary_filtered']

/** Those on the way, or all of them where these are fewer than two. */
function playbackDisplayPoints(points: readonly TrackPoint[]): readonly TrackPoint[] {
  const good = points.filter(isOnWay)
  return good.length >= 2 ? good : points
}

export const playbackDurationMs = (count: number) => clamp(Math.round((count / 110) * 1000), 6000, 18_000)

/** As it was recorded; a track without such figures is measured here. */
export function playbackCumulativeDistances(points: readonly TrackPoint[]): number[] {
  const stored = points.map(point => point.cumulativeDistanceMeters)
  const usable = stored.every(value => value >= 0 && value < Number.POSITIVE_INFINITY)
  if (usable && stored.some(value => value > 0)) return running(stored, Math.max)
  const steps = points.map((point, index) =>
    index === 0 || point.isKeyPoint || point.qualityFlag === 'stationary_filtered'
      ? 0
      : ellipsoidDistanceMeters(positionOf(points[index - 1]!), positionOf(point)),
  )
  return running(steps, (sum, step) => sum + step)
}

function running(values: readonly number[], join: (sofar: number, value: number) => number): number[] {
  let sofar = 0
  return values.map(value => {
    sofar = join(sofar, value)
    return sofar
  })
}

/** Without errors of measurement: single points far from both of their neighbours, for which a map would zoom out. */
export function despikePoints(points: readonly Wgs84[]): Wgs84[] {
  return points.filter((point, index) => {
    const before = points[index - 1]
    const after = points[index + 1]
    if (!before || !after) return true
    const far = ellipsoidDistanceMeters(before, point) > 220 && ellipsoidDistanceMeters(point, after) > 220
    return !far || ellipsoidDistanceMeters(before, after) >= 80
  })
}

import type { Wgs84 } from '../../base/coordinates'
import { positionOf, type TrackPoint } from '../trackPoint'

/** What a replay needs of a stored point. */
export interface PlaybackPoint {
  position: Wgs84
  /** Milliseconds since 1970. */
  sampledAt: number
  speedMps?: number
}

export const toPlaybackPoint = (point: TrackPoint): PlaybackPoint => ({
  position: positionOf(point),
  sampledAt: point.sampledAt,
  speedMps: point.speedMps,
})

import type { Wgs84 } from '../../base/coordinates'
import { piecesOf } from '../pieces'
import { positionOf, type TrackPoint } from '../trackPoint'

/** What a replay needs of a stored point. */
export interface PlaybackPoint {
  position: Wgs84
  /** Milliseconds since 1970. */
  sampledAt: number
  speedMps?: number
  /** The track begins there, or goes on after a pause. */
  isKeyPoint?: boolean
}

export const toPlaybackPoint = (point: TrackPoint): PlaybackPoint => ({
  position: positionOf(point),
  sampledAt: point.sampledAt,
  speedMps: point.speedMps,
  isKeyPoint: point.isKeyPoint,
})

/** The lines of a track on a map. Unless told otherwise, a new one begins after each pause. */
export const linesOf = (
  points: readonly PlaybackPoint[],
  begins: (point: PlaybackPoint, before: PlaybackPoint) => boolean = ({ isKeyPoint = false }) => isKeyPoint,
): Wgs84[][] =>
  piecesOf(points, begins)
    .filter(({ length }) => length >= 2)
    .map(piece => piece.map(({ position }) => position))

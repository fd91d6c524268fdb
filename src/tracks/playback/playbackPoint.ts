import type { Wgs84 } from '../../base/coordinates'
import { piecesOf } from '../../objects/tracks/trackPieces'
import { positionOf, type TrackPoint } from '../../objects/tracks/trackPoint'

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

/** Whether a new line begins with a point, given the point before it. */
type Begins = (point: PlaybackPoint, before: PlaybackPoint) => boolean

export const beginsAnew: Begins = ({ isKeyPoint = false }) => isKeyPoint

/** The lines of a track on a map, a new one after each pause unless told otherwise. */
export const linesOf = (points: readonly PlaybackPoint[], begins = beginsAnew): Wgs84[][] =>
  piecesOf(points, begins)
    .filter(({ length }) => length >= 2)
    .map(piece => piece.map(({ position }) => position))

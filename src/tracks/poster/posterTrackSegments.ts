import type { Wgs84 } from '../../base/coordinates'
import { ellipsoidDistanceMeters } from '../../common/distance'
import { beginsAnew, linesOf, type PlaybackPoint } from '../playback/playbackPoint'
import { piecesOf } from '../trackPieces'

/** The track's lines: none leads over what was not recorded, such as a pause or a tunnel. */
export function posterTrackSegments(points: readonly PlaybackPoint[]): Wgs84[][] {
  const measured = timeIn(piecesOf(points, isInterrupted))
  // Of a phone that tells where it is only now and then hardly any line would be left.
  const isSparse = measured < timeIn(piecesOf(points, beginsAnew)) / 10
  return linesOf(points, isSparse ? beginsAnew : isInterrupted)
}

const isInterrupted = (to: PlaybackPoint, from: PlaybackPoint) =>
  beginsAnew(to, from) ||
  (to.sampledAt - from.sampledAt >= 45_000 && ellipsoidDistanceMeters(from.position, to.position) >= 60)

/** Milliseconds. */
const timeIn = (pieces: readonly PlaybackPoint[][]) =>
  pieces.reduce((sum, piece) => sum + piece.at(-1)!.sampledAt - piece[0]!.sampledAt, 0)

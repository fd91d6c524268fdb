import type { Wgs84 } from '../../base/coordinates'
import { ellipsoidDistanceMeters } from '../../common/distance'
import { linesOf, type PlaybackPoint } from '../playback/playbackPoint'

/** The track's lines: none leads over what was not recorded, such as a pause or a tunnel. */
export function posterTrackSegments(points: readonly PlaybackPoint[]): Wgs84[][] {
  const lines = linesOf(points, isInterrupted)
  // A phone that tells where it is only once a minute has left nothing out.
  return lines.length > 0 ? lines : linesOf(points)
}

const isInterrupted = (to: PlaybackPoint, from: PlaybackPoint) =>
  to.isKeyPoint === true ||
  (to.sampledAt - from.sampledAt >= 45_000 && ellipsoidDistanceMeters(from.position, to.position) >= 60)

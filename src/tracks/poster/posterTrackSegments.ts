import type { Wgs84 } from '../../base/coordinates'
import { ellipsoidDistanceMeters } from '../../common/distance'
import type { PlaybackPoint } from '../playback/playbackPoint'

/** The track's lines: none leads over what was not recorded, such as a tunnel. */
export function posterTrackSegments(points: readonly PlaybackPoint[]): Wgs84[][] {
  const segments: Wgs84[][] = []
  for (const [index, point] of points.entries()) {
    const before = points[index - 1]
    if (!before || isInterrupted(before, point)) segments.push([])
    segments.at(-1)!.push(point.position)
  }
  const lines = segments.filter(({ length }) => length >= 2)
  // A phone that tells where it is only once a minute has left nothing out.
  return lines.length > 0 ? lines : [segments.flat()]
}

const isInterrupted = (from: PlaybackPoint, to: PlaybackPoint) =>
  to.sampledAt - from.sampledAt >= 45_000 && ellipsoidDistanceMeters(from.position, to.position) >= 60

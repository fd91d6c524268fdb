import type { Wgs84 } from '../../base/coordinates'
import { piecesOf } from '../../objects/tracks/trackPieces'
import { ellipsoidDistanceMeters } from '../../shared/distance'
import { beginsAnew, linesOf, type PlaybackPoint } from '../playback/playbackPoint'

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

/** How many pixels are looked at. */
const samples = 2200

/** Whether a map's pixels show a map: it may have stayed empty or dark. They come as red, green, blue and opacity. */
export function isUsablePicture(pixels: Uint8ClampedArray): boolean {
  const count = pixels.length / 4
  const step = Math.max(2, Math.floor(count / samples))
  let [seen, dark, bright] = [0, 0, 0]
  for (let index = 0; index < count; index += step) {
    const [red = 0, green = 0, blue = 0, opacity = 0] = pixels.subarray(index * 4, index * 4 + 4)
    if (opacity <= 7) continue
    const luma = (299 * red + 587 * green + 114 * blue) / 1000
    seen++
    if (luma < 20) dark++
    if (luma > 36) bright++
  }
  // Without tiles there is nothing but the track's line.
  const covered = seen * step > count / 2
  return covered && !(dark > 0.985 * seen && bright < 0.008 * seen)
}

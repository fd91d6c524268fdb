import type { Canvas, Image } from '@napi-rs/canvas'
import { clamp } from '../../../src/base/numbers'
import { findSilhouette, type Silhouette } from './silhouette'
import { type SmallPicture, shrink } from './smallPicture'

const columns = 28
const rows = 14
/** Outline and brightness in each cell, and two hues in each four. */
const lookSize = columns * rows * 2.5

/** The four ways to lay a silhouette with its longer axis across: where its head and its back are isn't known yet. */
const ways = [
  [1, 1],
  [1, -1],
  [-1, 1],
  [-1, -1],
] as const

/** Share of a photo's width that a silhouette takes when it is seen well. */
const goodLength = 0.84

/** The looks of a photo's silhouette, taken from nearer when that is small. `distance`: see `findSilhouette`. */
export function looksOfPhoto(photo: Image | Canvas, distance: number): Float32Array[] {
  const whole = shrink(photo)
  const silhouette = findSilhouette(whole, distance)
  if (!silhouette) return []
  const share = silhouette.length / whole.width / goodLength
  return looksOf(share < 1 ? shrink(photo, partAround(photo, whole, silhouette, share)) : whole, distance)
}

/** The part with the silhouette in its middle that has this share of the photo's sides. */
function partAround(photo: Image | Canvas, whole: SmallPicture, { x, y }: Silhouette, share: number) {
  const [width, height] = [photo.width * share, photo.height * share]
  const scale = photo.width / whole.width
  return {
    left: clamp(x * scale - width / 2, 0, photo.width - width),
    top: clamp(y * scale - height / 2, 0, photo.height - height),
    width,
    height,
  }
}

/** The picture's silhouette, laid on a grid in each way; the first one stands as in the picture. */
export function looksOf(picture: SmallPicture, distance: number): Float32Array[] {
  const silhouette = findSilhouette(picture, distance)
  return silhouette ? ways.map(way => lookOf(picture, silhouette, way)) : []
}

function lookOf(
  { width, height, planes }: SmallPicture,
  silhouette: Silhouette,
  [across, down]: readonly [number, number],
) {
  const look = new Float32Array(lookSize)
  const [brightness, redness, blueness] = planes
  // Four points in each cell.
  const step = (silhouette.length * 1.04) / columns / 2
  const [cos, sin] = [Math.cos(silhouette.angle) * step, Math.sin(silhouette.angle) * step]
  for (let row = 0; row < rows * 2; row++) {
    for (let column = 0; column < columns * 2; column++) {
      const along = (column + 0.5 - columns) * across
      const beside = (row + 0.5 - rows) * down
      const x = Math.round(silhouette.x + along * cos - beside * sin)
      const y = Math.round(silhouette.y + along * sin + beside * cos)
      const pixel = y * width + x
      if (x < 0 || y < 0 || x >= width || y >= height || !silhouette.mask[pixel]) continue
      const cell = ((row >> 1) * columns + (column >> 1)) * 2
      look[cell]! += 0.25
      look[cell + 1]! += (brightness[pixel]! - 0.5) * 0.5
      const four = columns * rows * 2 + ((row >> 2) * (columns / 2) + (column >> 2)) * 2
      look[four]! += redness[pixel]! * 0.25
      look[four + 1]! += blueness[pixel]! * 0.25
    }
  }
  return look
}

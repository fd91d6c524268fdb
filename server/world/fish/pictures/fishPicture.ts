/*
 * Renders a species' SVG drawing to a square JPEG.
 */
import { createCanvas, Image } from '@napi-rs/canvas'
import { drawFish } from './drawFish'
import { lookOf } from './fishLooks'

const side = 800

/** A path on the image host. */
export const speciesPicturePath = ({ id }: { id: string }) => `/files/fish-${id}.jpg`

/** As JPEG. */
export function drawSpecies(id: string): Buffer {
  const image = new Image()
  // JPEG has no transparency, so the drawing must fill the square, as its water does.
  image.src = Buffer.from(drawFish(lookOf(id), side))
  const canvas = createCanvas(side, side)
  canvas.getContext('2d').drawImage(image, 0, 0)
  return canvas.toBuffer('image/jpeg', 90)
}

import { createCanvas, Image } from '@napi-rs/canvas'
import { drawFish } from './drawFish'
import { fishLooks } from './fishLooks'

const side = 800

/** A path on the image host. */
export const speciesPicturePath = ({ id }: { id: string }) => `/files/fish-${id}.jpg`

const drawn = new Map<string, Uint8Array | undefined>()

/** JPEG; nothing for a species that isn't known. */
export function speciesPicture(id: string): Uint8Array | undefined {
  const look = fishLooks[id]
  if (look && !drawn.has(id)) drawn.set(id, jpegOf(drawFish(look, side)))
  return drawn.get(id)
}

function jpegOf(svg: string): Uint8Array {
  const image = new Image()
  image.src = Buffer.from(svg)
  const canvas = createCanvas(side, side)
  canvas.getContext('2d').drawImage(image, 0, 0)
  return canvas.toBuffer('image/jpeg', 90)
}

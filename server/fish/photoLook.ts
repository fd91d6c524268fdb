import sharp from 'sharp'
import { drawPhoto } from '../samples/album/drawPhoto'

/** Of the photo, shrunk to 32 by 32: above a stamp, and without the edges. */
const middle = { left: 4, top: 8, width: 24, height: 14 }

/** The colours in the middle of a photo: about the same however large it is, and however often it was saved. */
export async function photoLook(photo: Uint8Array): Promise<Float32Array> {
  const colours = await sharp(photo)
    .autoOrient()
    .resize(32, 32, { fit: 'fill', fastShrinkOnLoad: false })
    .extract(middle)
    .flatten({ background: '#fff' })
    .toColourspace('srgb')
    .raw()
    .toBuffer()
  const mean = colours.reduce((sum, colour) => sum + colour, 0) / colours.length
  const look = Float32Array.from(colours, colour => colour - mean)
  const length = Math.hypot(...look)
  return look.map(each => each / length)
}

/** That of a photo of the sample album. */
export const albumLook = (number: number) => photoLook(drawPhoto(number, 0))

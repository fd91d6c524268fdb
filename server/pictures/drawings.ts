import { createCanvas, loadImage } from '@napi-rs/canvas'
import { drawPhoto } from '../samples/album/drawPhoto'
import { drawAvatar } from '../samples/avatars'
import { drawCatch } from '../samples/catches/drawCatch'
import { drawSpecies } from '../world/fish/pictures/fishPicture'
import { drawPlace } from '../world/places/drawPlace'
import { cloudPicture } from '../world/sky/cloudPicture'

const drawings = {
  avatar: drawAvatar,
  catch: drawCatch,
  clouds: cloudPicture,
  photo: drawPhoto,
  place: drawPlace,
  redrawn,
  species: drawSpecies,
}
type Drawings = typeof drawings

/** The name of a drawing, and its arguments. */
export type PictureOrder = { [K in keyof Drawings]: [K, ...Parameters<Drawings[K]>] }[keyof Drawings]

export const draw = ([drawing, ...details]: PictureOrder): Uint8Array | Promise<Uint8Array> =>
  (drawings[drawing] as (...details: unknown[]) => Uint8Array | Promise<Uint8Array>)(...details)

/** `longer` and `shorter`: at most so many pixels has that side; `square` cuts off what stands over. */
export interface NewSize {
  longer?: number
  shorter?: number
  square?: boolean
}

/** Upright, on white, and without the position and all else that a camera writes into its files. */
async function redrawn(file: Uint8Array, size: NewSize): Promise<Uint8Array> {
  const image = await loadImage(file)
  const [width, height] = sidesOf(size, image.width, image.height)
  const canvas = createCanvas(width, height)
  const pen = canvas.getContext('2d')
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, width, height)
  pen.imageSmoothingQuality = 'high'
  const factor = Math.max(width / image.width, height / image.height)
  const [w, h] = [image.width * factor, image.height * factor]
  pen.drawImage(image, (width - w) / 2, (height - h) / 2, w, h)
  return canvas.encodeSync('jpeg', 86)
}

function sidesOf({ longer, shorter, square }: NewSize, width: number, height: number) {
  if (square && shorter) return [shorter, shorter] as const
  const factor = Math.min(
    1,
    longer ? longer / Math.max(width, height) : 1,
    shorter ? shorter / Math.min(width, height) : 1,
  )
  const scaled = (side: number) => Math.max(1, Math.round(side * factor))
  return [scaled(width), scaled(height)] as const
}

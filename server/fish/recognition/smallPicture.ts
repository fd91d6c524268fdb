import { type Canvas, createCanvas, type Image } from '@napi-rs/canvas'

export interface SmallPicture {
  width: number
  height: number
  /** Brightness, red against green, and blue against both: each pixel by pixel, row by row. */
  planes: [Float32Array, Float32Array, Float32Array]
}

/** In pixels, whatever the sides. */
const smallSize = 112 * 84

/** In pixels of the photo. */
interface PhotoPart {
  left: number
  top: number
  width: number
  height: number
}

/** A photo, or a part of it, as a thumbnail: what tells one fish from another shows, the ground's grain hardly. */
export function shrink(
  photo: Image | Canvas,
  part: PhotoPart = { left: 0, top: 0, width: photo.width, height: photo.height },
): SmallPicture {
  const factor = Math.sqrt(smallSize / (part.width * part.height))
  const width = Math.max(8, Math.round(part.width * factor))
  const height = Math.max(8, Math.round(part.height * factor))
  const pen = createCanvas(width, height).getContext('2d')
  pen.imageSmoothingQuality = 'high'
  pen.drawImage(photo, part.left, part.top, part.width, part.height, 0, 0, width, height)
  const { data } = pen.getImageData(0, 0, width, height)
  const plane = () => new Float32Array(width * height)
  const planes: SmallPicture['planes'] = [plane(), plane(), plane()]
  for (let i = 0; i < width * height; i++) {
    const [red, green, blue] = [data[i * 4]! / 255, data[i * 4 + 1]! / 255, data[i * 4 + 2]! / 255]
    planes[0][i] = 0.3 * red + 0.6 * green + 0.1 * blue
    planes[1][i] = red - green
    planes[2][i] = blue - (red + green) / 2
  }
  return { width, height, planes }
}

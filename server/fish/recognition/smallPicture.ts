import { type Canvas, createCanvas, type Image } from '@napi-rs/canvas'

export interface SmallPicture {
  width: number
  height: number
  /** Brightness, red against green, and blue against both: each pixel by pixel, row by row. */
  planes: [Float32Array, Float32Array, Float32Array]
}

/** In pixels, whatever the sides. */
const smallSize = 112 * 84

/** A photo as a thumbnail: what tells one fish from another can still be seen, the ground's grain hardly. */
export function shrink(picture: Image | Canvas): SmallPicture {
  const factor = Math.sqrt(smallSize / (picture.width * picture.height))
  const width = Math.max(8, Math.round(picture.width * factor))
  const height = Math.max(8, Math.round(picture.height * factor))
  const pen = createCanvas(width, height).getContext('2d')
  pen.imageSmoothingQuality = 'high'
  pen.drawImage(picture, 0, 0, width, height)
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

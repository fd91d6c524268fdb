import { type Canvas, createCanvas, ImageData } from '@napi-rs/canvas'

const canvases = new Map<string, Canvas>()
const pixels = new Map<number, ImageData>()

/**
 * A blank canvas, to be used until the same name is asked for again. With new ones for every tile, garbage
 * collection would take longer than the drawing.
 */
export function blankCanvas(name: string, size: number): Canvas {
  const key = `${name} ${size}`
  const known = canvases.get(key)
  if (!known) {
    const canvas = createCanvas(size, size)
    canvases.set(key, canvas)
    return canvas
  }
  const pen = known.getContext('2d')
  pen.reset()
  return known
}

/** A picture painted pixel by pixel: `paint` fills in red, green, blue and opacity. */
export function painted(name: string, size: number, paint: (data: Uint8ClampedArray) => void): Canvas {
  const picture = pixels.get(size) ?? new ImageData(size, size)
  pixels.set(size, picture)
  paint(picture.data)
  const canvas = blankCanvas(name, size)
  canvas.getContext('2d').putImageData(picture, 0, 0)
  return canvas
}

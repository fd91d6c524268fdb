import { createCanvas, ImageData } from '@napi-rs/canvas'
import { step } from '../smooth'
import { rainAt } from './air'
import { cloudTexture, wetness } from './weatherSystems'

/** What the pictures show, in degrees; they fade out towards their edges. */
const cloudBox = { west: 96, south: 10, east: 136, north: 50 }
const cell = 0.2
/** Cells. */
const fadeWidth = 10

/** mm/h and the colour that radar maps give it. */
const rainColours: [from: number, red: number, green: number, blue: number][] = [
  [0, 120, 200, 255],
  [0.9, 40, 130, 245],
  [2.9, 30, 185, 110],
  [6, 250, 200, 50],
  [12.9, 235, 75, 50],
]

const mercator = (lat: number) => Math.log(Math.tan(Math.PI / 4 + (lat * Math.PI) / 360))
const latitude = (y: number) => (Math.atan(Math.exp(y)) * 360) / Math.PI - 90

/** Clouds and rain of one hour from above, as a transparent PNG in the projection of web maps. */
export function cloudPicture(time: Date): Buffer {
  const [top, bottom] = [mercator(cloudBox.north), mercator(cloudBox.south)]
  const width = Math.round((cloudBox.east - cloudBox.west) / cell)
  const height = Math.round(((top - bottom) * 180) / Math.PI / cell)
  const pixels = new Uint8ClampedArray(width * height * 4)
  for (let row = 0; row < height; row++) {
    const lat = latitude(top + ((row + 0.5) / height) * (bottom - top))
    for (let column = 0; column < width; column++) {
      const place = { lat, lng: cloudBox.west + (column + 0.5) * cell }
      const edge = Math.min(row, column, height - 1 - row, width - 1 - column)
      const { cloud, precipitation } = rainAt(place, time, wetness(place, time))
      const density = 0.75 * step(0.3, 1.4, cloud * (1 + 0.45 * cloudTexture(place, time)))
      const wet = step(0, 0.5, precipitation)
      const at = (row * width + column) * 4
      pixels.fill(255, at, at + 3)
      if (wet > 0) tint(pixels, at, rainColour(precipitation), wet)
      pixels[at + 3] = 255 * Math.min(1, edge / fadeWidth) * (density + (0.75 - density) * wet)
    }
  }
  const canvas = createCanvas(width, height)
  canvas.getContext('2d').putImageData(new ImageData(pixels, width, height), 0, 0)
  return canvas.toBuffer('image/png')
}

/** White cloud turns into the colour of the rain that falls from it. */
function tint(pixels: Uint8ClampedArray, at: number, colour: number[], share: number) {
  for (let i = 0; i < 3; i++) pixels[at + i] = 255 + (colour[i]! - 255) * share
}

function rainColour(millimetres: number): number[] {
  const above = rainColours.findIndex(([from]) => from > millimetres)
  if (above < 1) return rainColours.at(-1)!.slice(1)
  const [from, ...lower] = rainColours[above - 1]!
  const [to, ...upper] = rainColours[above]!
  return lower.map((value, i) => value + ((upper[i]! - value) * (millimetres - from)) / (to - from))
}

import { createCanvas, ImageData } from '@napi-rs/canvas'
import { hourMs } from '../../../src/base/chinaTime'
import { clamp } from '../../../src/base/numbers'
import { mix, step } from '../smooth'
import { rainAt } from './air'
import { cloudDetail } from './cloudDetail'
import { cloudTexture, drift, wetness } from './weatherSystems'

/** What the pictures show, in degrees; they fade out towards their edges. */
const cloudBox = { west: 96, south: 10, east: 136, north: 50 }
/** Degrees between two places whose air is reckoned, and pixels between them. */
const cell = 0.2
const finer = 3
/** Pixels */
const fadeWidth = 30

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

const [top, bottom] = [mercator(cloudBox.north), mercator(cloudBox.south)]
const columns = Math.round((cloudBox.east - cloudBox.west) / cell)
const rows = Math.round(((top - bottom) * 180) / Math.PI / cell)

/** So many steps of opacity look smooth, and halve the file. */
const shades = 32

/** Cells by which the billows move the edges of clouds and rain. */
const ragged = 0.9

/**
 * Clouds and rain of one hour from above, as a transparent picture in the projection of web maps. The weather is
 * reckoned for few places; between them a pattern that drifts along gives the clouds their edges.
 */
export function cloudPicture(time: Date): Buffer {
  const { cover, rain } = airFromAbove(time)
  const [width, height] = [columns * finer, rows * finer]
  const pixels = new Uint8ClampedArray(width * height * 4).fill(255)
  const drifted = Math.round((drift * finer * time.getTime()) / hourMs / cell)
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const billow = cloudDetail(x - drifted, y)
      const column = x / finer + billow * ragged
      const row = y / finer + cloudDetail(x - drifted + 200, y + 300) * ragged
      const density = 0.75 * step(0.35, 1.25, between(cover, column, row) + 0.3 * billow)
      const millimetres = between(rain, column, row)
      const wet = step(0.02, 0.4, millimetres)
      const at = (y * width + x) * 4
      if (wet > 0) tint(pixels, at, rainColour(millimetres), wet)
      const edge = Math.min(x, y, width - 1 - x, height - 1 - y)
      const opacity = Math.min(1, edge / fadeWidth) * (density + (0.75 - density) * wet)
      pixels[at + 3] = (Math.round(opacity * shades) * 255) / shades
    }
  }
  const canvas = createCanvas(width, height)
  canvas.getContext('2d').putImageData(new ImageData(pixels, width, height), 0, 0)
  return canvas.toBuffer('image/webp', 80)
}

/** How thick the clouds are, and mm/h, in the middle of each cell. */
function airFromAbove(time: Date) {
  const [cover, rain] = [new Float32Array(columns * rows), new Float32Array(columns * rows)]
  for (let row = 0; row < rows; row++) {
    const lat = latitude(top + ((row + 0.5) / rows) * (bottom - top))
    for (let column = 0; column < columns; column++) {
      const place = { lat, lng: cloudBox.west + (column + 0.5) * cell }
      const { cloud, precipitation } = rainAt(place, time, wetness(place, time))
      const at = row * columns + column
      cover[at] = cloud * (1 + 0.45 * cloudTexture(place, time))
      rain[at] = precipitation
    }
  }
  return { cover, rain }
}

/** A value between the middles of four cells. */
function between(cells: Float32Array, column: number, row: number): number {
  const x = clamp(column - 0.5, 0, columns - 1.001)
  const y = clamp(row - 0.5, 0, rows - 1.001)
  const [west, north] = [Math.floor(x), Math.floor(y)]
  const at = north * columns + west
  const upper = mix(cells[at]!, cells[at + 1]!, x - west)
  return mix(upper, mix(cells[at + columns]!, cells[at + columns + 1]!, x - west), y - north)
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

import { gunzipSync } from 'node:zlib'
import { createCanvas, loadImage } from '@napi-rs/canvas'
import { clamp } from '../../../src/base/numbers'
import { geographyFile } from '../../world/geography/geographyFiles'

/** Rows from north to south, west to east, of a part of the globe. */
interface Grid {
  west: number
  north: number
  columns: number
  rows: number
  /** Degrees between two neighbours. */
  step: number
  /** Numbers of a place: one height, or red, green, blue and a fourth without a meaning. */
  depth: number
  values: Float32Array | Uint8ClampedArray
}

/** The file holds each row as differences between neighbours. Sums that leave the range of the type wrap, as meant. */
function heights(
  steps: Int8Array | Int16Array,
  grid: Omit<Grid, 'values' | 'depth'>,
  metres: (value: number) => number,
): Grid {
  const values = new Float32Array(steps.length)
  for (let at = 0; at < steps.length; at++) {
    if (at % grid.columns > 0) steps[at]! += steps[at - 1]!
    values[at] = metres(steps[at]!)
  }
  return { ...grid, depth: 1, values }
}

const unpacked = (name: string) => new Uint8Array(gunzipSync(geographyFile(name))).buffer

async function colours(name: string, grid: { west: number; north: number; degrees: number }): Promise<Grid> {
  const image = await loadImage(geographyFile(name))
  const { width, height } = image
  const canvas = createCanvas(width, height).getContext('2d')
  canvas.drawImage(image, 0, 0)
  const values = canvas.getImageData(0, 0, width, height).data
  const step = grid.degrees / width
  return {
    west: grid.west + step / 2,
    north: grid.north - step / 2,
    columns: width,
    rows: height,
    step,
    depth: 4,
    values,
  }
}

/** Metres above the sea, negative below it: the globe every 10 minutes, China every 5. */
const globe = heights(
  new Int8Array(unpacked('elevation-world.gz')),
  { west: -180, north: 90, columns: 2160, rows: 1081, step: 1 / 6 },
  root => Math.sign(root) * (root / 1.24) ** 2,
)
const china = heights(
  new Int16Array(unpacked('elevation-china.gz')),
  { west: 95, north: 50, columns: 481, rows: 481, step: 1 / 12 },
  metres => metres,
)
const globeGround = await colours('ground-world.webp', { west: -180, north: 90, degrees: 360 })
const chinaGround = await colours('ground-china.webp', { west: 95, north: 50, degrees: 40 })

/** Metres above the sea, without anything smaller than some ten kilometres. */
export function heightAt(lng: number, lat: number): number {
  return smooth(inChina(lng, lat) ? china : globe, lng, lat, 0)
}

/** Red, green or blue of the ground as satellites see it, without towns and anything smaller than ten kilometres. */
export function groundAt(lng: number, lat: number, part: 0 | 1 | 2): number {
  return smooth(inChina(lng, lat) ? chinaGround : globeGround, lng, lat, part)
}

const inChina = (lng: number, lat: number) => lng > 95.3 && lng < 134.7 && lat > 10.3 && lat < 49.7

/** Cubic spline over the sixteen neighbours: straight lines between them would show as edges on a hillside. */
function smooth(
  { west, north, columns, rows, step, depth, values }: Grid,
  lng: number,
  lat: number,
  part: number,
) {
  const u = (lng - west) / step
  const v = (north - lat) / step
  const x0 = Math.floor(u)
  const y0 = Math.floor(v)
  const wx = weights(u - x0)
  const wy = weights(v - y0)
  let sum = 0
  for (let j = 0; j < 4; j++) {
    const row = clamp(y0 + j - 1, 0, rows - 1) * columns
    let line = 0
    for (let i = 0; i < 4; i++) {
      const column = (x0 + i - 1 + columns) % columns
      line += wx[i]! * values[(row + column) * depth + part]!
    }
    sum += wy[j]! * line
  }
  return sum
}

const weights = (t: number) => {
  const s = 1 - t
  return [s * s * s, 3 * t * t * t - 6 * t * t + 4, 3 * s * s * s - 6 * s * s + 4, t * t * t].map(w => w / 6)
}

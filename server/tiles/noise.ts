import { ease } from '../world/smooth'

/** Smooth noise for drawing: looked up in one repeating picture, since a tile asks millions of times. */

const size = 1024
const mask = size - 1
/** Points of the picture between two grid points of the noise. */
const step = 8

const picture = paint()

/** About -1..1, with a grid point at every whole number; repeats after 128. */
export function noise(x: number, y: number): number {
  const u = x * step
  const v = y * step
  const x0 = Math.floor(u)
  const y0 = Math.floor(v)
  const fx = u - x0
  const fy = v - y0
  const row = (y0 & mask) * size
  const below = ((y0 + 1) & mask) * size
  const left = x0 & mask
  const right = (x0 + 1) & mask
  const above = picture[row + left]! + (picture[row + right]! - picture[row + left]!) * fx
  const under = picture[below + left]! + (picture[below + right]! - picture[below + left]!) * fx
  return above + (under - above) * fy
}

/** Noise of several sizes: each next one half as large and `gain` times as strong. About -1..1. */
export function layered(x: number, y: number, layers: number, gain = 0.5): number {
  let sum = 0
  let strength = 1
  let total = 0
  let scale = 1
  for (let i = 0; i < layers; i++) {
    // Moved aside each time, so that the layers' grids never meet.
    sum += strength * noise(x * scale + i * 17.31, y * scale + i * 41.77)
    total += strength
    strength *= gain
    scale *= 2.03
  }
  return sum / total
}

/** 0..1, always the same for the same pair of whole numbers. */
export function chance(x: number, y: number, seed = 0): number {
  let h = Math.imul(x | 0, 374761393) ^ Math.imul(y | 0, 668265263) ^ Math.imul(seed + 1, 1442695041)
  h = Math.imul(h ^ (h >>> 13), 1274126177)
  h = Math.imul(h ^ (h >>> 15), 2246822519)
  return ((h ^ (h >>> 16)) >>> 0) / 4294967296
}

/** Gradient noise whose grid repeats with the picture. */
function paint(): Float32Array {
  const cells = size / step
  const [east, south] = [new Float64Array(cells * cells), new Float64Array(cells * cells)]
  for (let i = 0; i < cells * cells; i++) {
    const angle = Math.fround(chance(i % cells, Math.floor(i / cells), 7) * Math.PI * 2)
    east[i] = Math.cos(angle)
    south[i] = Math.sin(angle)
  }
  const slope = (cx: number, cy: number, dx: number, dy: number) => {
    const cell = (cy % cells) * cells + (cx % cells)
    return east[cell]! * dx + south[cell]! * dy
  }
  const out = new Float32Array(size * size)
  for (let y = 0; y < size; y++) {
    for (let x = 0; x < size; x++) {
      const cx = Math.floor(x / step)
      const cy = Math.floor(y / step)
      const fx = x / step - cx
      const fy = y / step - cy
      const u = ease(fx)
      const upper = slope(cx, cy, fx, fy) * (1 - u) + slope(cx + 1, cy, fx - 1, fy) * u
      const lower = slope(cx, cy + 1, fx, fy - 1) * (1 - u) + slope(cx + 1, cy + 1, fx - 1, fy - 1) * u
      out[y * size + x] = (upper + (lower - upper) * ease(fy)) * 1.5
    }
  }
  return out
}

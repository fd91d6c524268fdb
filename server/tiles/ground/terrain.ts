import { clamp } from '../../../src/base/numbers'
import { landmarks } from '../../world/geography/landmarks'
import { step } from '../../world/smooth'
import { Field } from '../Field'
import { type TileFrame, toDegrees, toPlane } from '../frame'
import { noise } from '../noise'
import { heightAt } from './relief'
import { worn } from './worn'

/** Metres above the sea. */
const hillHeights: Record<string, number> = {
  云顶岩: 339,
  日光岩: 93,
  五老峰: 184,
  仙岳山: 212,
  狐尾山: 140,
  天竺山: 933,
  蔡尖尾山: 384,
  南太武山: 561,
  太武山: 253,
}

const hills = landmarks.flatMap(({ name, position }) => {
  const height = hillHeights[name]
  return height ? [{ ...toPlane(position.lng, position.lat), height, radius: 400 + height * 3 }] : []
})

/** Units of the largest made-up hills; what is wider than that the heights know. */
const largestWave = 9000

/** Pixels between two points of the ground's form. */
const grain = 2

/** The form of a tile's ground, in metres. The valleys and ridges that the data are too coarse for are made up. */
export interface Terrain {
  /** Without the small forms; negative under the sea. */
  low: Field
  height: Field
  /** Towards the upper left, in metres a unit: what light from there falls on. */
  slope: Field
}

export function terrainOf(frame: TileFrame): Terrain {
  const { size, scale } = frame
  const near = hills.filter(hill => frame.touches(hill, hill.radius * 2.5))
  const layers = clamp(Math.round(Math.log2((largestWave * scale) / grain)), 0, 14)
  const corners = size / grain + 1
  // One more on each side, so that neighbouring tiles agree about the slopes on their border.
  const columns = corners + 2
  const base = new Float32Array(columns * columns)
  const full = new Float32Array(columns * columns)
  for (let row = 0, at = 0; row < columns; row++) {
    for (let column = 0; column < columns; column++, at++) {
      const { x, y } = frame.under((column - 1) * grain, (row - 1) * grain)
      const { lng, lat } = toDegrees({ x, y })
      const low = heightAt(lng, lat)
      const ground = low + hillHeight(near, x, y)
      base[at] = low
      full[at] = ground + ruggedness(ground) * worn(x / largestWave, y / largestWave, layers)
    }
  }
  const inner = (value: (at: number) => number) => {
    const values = new Float32Array(corners * corners)
    for (let i = 0; i < values.length; i++) {
      values[i] = value((Math.floor(i / corners) + 1) * columns + (i % corners) + 1)
    }
    return new Field(values, grain, size)
  }
  const across = (2 * grain) / scale
  return {
    low: inner(at => base[at]!),
    height: inner(at => full[at]!),
    slope: inner(at => (full[at + 1]! - full[at - 1]! + full[at + columns]! - full[at - columns]!) / across),
  }
}

/** Metres by which a point stands out from the country around it; right to some ten metres. */
export function rises(frame: TileFrame): (x: number, y: number) => number {
  const near = hills.filter(hill => frame.touches(hill, hill.radius * 2.5 + 400))
  return (x, y) => {
    const { lng, lat } = toDegrees({ x, y })
    const hill = hillHeight(near, x, y)
    return hill + ruggedness(heightAt(lng, lat) + hill) * worn(x / largestWave, y / largestWave, 5)
  }
}

/** Metres between valleys and ridges: plains are flat, mountains steep. */
function ruggedness(height: number): number {
  if (height < 0) return Math.min(80, 2 - height * 0.12)
  return 3 + Math.min(1100, height * 1.5 * step(5, 60, height))
}

function hillHeight(near: typeof hills, x: number, y: number): number {
  let sum = 0
  for (const hill of near) {
    const dx = (x - hill.x) / hill.radius
    const dy = (y - hill.y) / hill.radius
    if (dx * dx + dy * dy > 6) continue
    // Bent, so that a hill has spurs and hollows and is not round.
    const bendX = dx + 0.5 * noise(dx * 1.3 + hill.height, dy * 1.3)
    const bendY = dy + 0.5 * noise(dx * 1.3, dy * 1.3 + hill.height)
    sum += hill.height * 0.8 * Math.exp(-1.6 * (bendX * bendX + bendY * bendY))
  }
  return sum
}

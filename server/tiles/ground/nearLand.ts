import { clamp } from '../../../src/base/numbers'
import { Field } from '../Field'
import type { TileFrame } from '../frame'
import { blankCanvas } from '../scratch'
import { fillFreshWater, landOn } from './land'

/** Points by which the mask reaches beyond the tile. */
const margin = 32

/** Land and water on a tile and around it, coarsely: for what must keep off the other one. */
export class NearLand {
  /** Pixels of the tile to a point of the mask: more on the nearest views, so that whole blocks find room on it. */
  private readonly cell: number
  private readonly columns: number
  private mask?: Float32Array

  constructor(private readonly frame: TileFrame) {
    this.cell = 8 * 2 ** Math.max(0, Math.ceil(Math.log2(frame.scale)))
    this.columns = frame.size / this.cell + 2 * margin
  }

  /** How much of each point is land, 0..1; drawn when first asked for, since far views need none. */
  private get dry(): Float32Array {
    this.mask ??= this.drawMask()
    return this.mask
  }

  private drawMask(): Float32Array {
    const { frame } = this
    const wide = frame.widened(this.columns, margin * this.cell)
    const pen = blankCanvas('mask', this.columns).getContext('2d')
    landOn(frame).fill(pen, wide)
    pen.globalCompositeOperation = 'destination-out'
    fillFreshWater(pen, wide)
    const { data } = pen.getImageData(0, 0, this.columns, this.columns)
    return Float32Array.from({ length: this.columns ** 2 }, (_, i) => data[i * 4 + 3]! / 255)
  }

  isDry(x: number, y: number): boolean {
    return this.shareAt(x, y) > 0.6
  }

  private shareAt(x: number, y: number): number {
    const at = this.frame.pixel({ x, y })
    const column = Math.floor(at.x / this.cell) + margin
    const row = Math.floor(at.y / this.cell) + margin
    const isInside = column >= 0 && row >= 0 && column < this.columns && row < this.columns
    return isInside ? this.dry[row * this.columns + column]! : 0
  }

  /** How much land lies within some `metres`: about a half on the shore, 0 far out. */
  around(metres: number): Field {
    const radius = clamp(Math.round((metres * this.frame.scale) / this.cell), 1, 10)
    const values = blurred(this.dry, this.columns, radius)
    const corners = this.frame.size / this.cell + 1
    const inner = new Float32Array(corners * corners)
    for (let i = 0; i < inner.length; i++) {
      const at = (Math.floor(i / corners) + margin) * this.columns + (i % corners) + margin
      // A corner lies between four points of the mask.
      const above = values[at - this.columns]! + values[at - this.columns - 1]!
      inner[i] = (values[at]! + values[at - 1]! + above) / 4
    }
    return new Field(inner, this.cell, this.frame.size)
  }
}

/** Three passes of a plain mean come close to a bell curve. */
export function blurred(values: Float32Array, size: number, radius: number): Float32Array {
  let from = values
  for (let pass = 0; pass < 3; pass++) {
    from = meanOfRows(meanOfRows(from, size, radius), size, radius)
  }
  return from
}

/** The mean along the rows, turned by a corner, so that the next call takes the columns. */
function meanOfRows(values: Float32Array, size: number, radius: number): Float32Array {
  const out = new Float32Array(size * size)
  for (let row = 0; row < size; row++) {
    const start = row * size
    let sum = values[start]! * (radius + 1)
    for (let i = 1; i <= radius; i++) sum += values[start + i]!
    for (let i = 0; i < size; i++) {
      out[i * size + row] = sum / (2 * radius + 1)
      sum += values[start + Math.min(size - 1, i + radius + 1)]! - values[start + Math.max(0, i - radius)]!
    }
  }
  return out
}

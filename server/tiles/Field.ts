import type { TileFrame } from './frame'

/** Values at the corners of a grid over a tile, read between them. */
export class Field {
  private readonly corners: number
  private readonly line: Float32Array

  constructor(
    readonly values: Float32Array,
    /** Pixels between two corners. */
    readonly cell: number,
    size: number,
  ) {
    this.corners = size / cell + 1
    this.line = new Float32Array(this.corners)
  }

  /** Asks for the value over each corner's place on the plane. */
  static of(frame: TileFrame, cell: number, value: (x: number, y: number) => number): Field {
    const corners = frame.size / cell + 1
    const values = new Float32Array(corners * corners)
    const { origin, right, down } = frame
    for (let row = 0, at = 0; row < corners; row++) {
      for (let column = 0; column < corners; column++, at++) {
        const px = column * cell
        const py = row * cell
        values[at] = value(origin.x + px * right.x + py * down.x, origin.y + px * right.y + py * down.y)
      }
    }
    return new Field(values, cell, frame.size)
  }

  /** Makes ready to read along a row of pixels. */
  toRow(py: number) {
    const { corners, cell, line, values } = this
    const row = Math.min(corners - 2, Math.floor(py / cell))
    const t = py / cell - row
    const at = row * corners
    for (let i = 0; i < corners; i++) line[i] = values[at + i]! * (1 - t) + values[at + corners + i]! * t
  }

  /** The value in that row. */
  at(px: number): number {
    const u = px / this.cell
    const i = u | 0
    const a = this.line[i]!
    const b = this.line[i + 1]
    return b === undefined ? a : a + (b - a) * (u - i)
  }
}

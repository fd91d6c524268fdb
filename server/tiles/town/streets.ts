import type { Point, TileFrame } from '../frame'
import { chance, noise } from '../noise'

/** Units from street to street, along and across. */
const along = 150
const across = 112
/** Every so many streets one is broad. */
const broadEvery = 4
const cos = Math.cos(0.22)
const sin = Math.sin(0.22)
/** Units by which the web of streets is pulled out of straight. */
const bend = 230

/** The ground between four streets of the made-up web that fills all towns. */
export interface Block {
  column: number
  row: number
  /** Upper left, upper right, lower right, lower left, before the web was bent and turned. */
  corners: [Point, Point, Point, Point]
  middle: Point
}

/** Where two streets of the web meet. */
function crossing(column: number, row: number): Point {
  const u = (column + 0.2 * (chance(column, row, 21) - 0.5)) * along
  const v = (row + 0.2 * (chance(column, row, 22) - 0.5)) * across
  return {
    x: u * cos - v * sin + bend * noise(u / 2700, v / 2700),
    y: u * sin + v * cos + bend * noise(v / 2500 + 40, u / 2500),
  }
}

/** The block that a point lies on, as far as a view needs it that shows blocks as mere spots. */
export function blockUnder(x: number, y: number): { column: number; row: number } {
  const u0 = x * cos + y * sin
  const v0 = y * cos - x * sin
  const bentX = x - bend * noise(u0 / 2700, v0 / 2700)
  const bentY = y - bend * noise(v0 / 2500 + 40, u0 / 2500)
  return {
    column: Math.floor((bentX * cos + bentY * sin) / along),
    row: Math.floor((bentY * cos - bentX * sin) / across),
  }
}

export const isBroad = (line: number) => line % broadEvery === 0

/** The blocks that may reach into a tile; most of them lie in open country. */
export function* blocksOn(frame: TileFrame): Generator<Block> {
  const reach = bend + along
  const { x, y } = frame.origin
  const ends = [x - reach, x + frame.width + reach].flatMap(px =>
    [y - reach, y + frame.width + reach].map(py => ({ u: px * cos + py * sin, v: py * cos - px * sin })),
  )
  const range = (values: number[], size: number) => [
    Math.floor(Math.min(...values) / size),
    Math.ceil(Math.max(...values) / size),
  ]
  const [left, right] = range(
    ends.map(end => end.u),
    along,
  ) as [number, number]
  const [top, bottom] = range(
    ends.map(end => end.v),
    across,
  ) as [number, number]
  for (let row = top; row < bottom; row++) {
    for (let column = left; column < right; column++) {
      const corners: Block['corners'] = [
        crossing(column, row),
        crossing(column + 1, row),
        crossing(column + 1, row + 1),
        crossing(column, row + 1),
      ]
      const middle = {
        x: (corners[0].x + corners[2].x) / 2,
        y: (corners[0].y + corners[2].y) / 2,
      }
      if (frame.touches(middle, along)) yield { column, row, corners, middle }
    }
  }
}

import type { Point } from '../frame'
import { chance } from '../noise'
import type { TownBlock } from './blocks'
import { isBroad } from './streets'

export interface Building {
  corners: [Point, Point, Point, Point]
  /** Metres. */
  height: number
  roof: string
}

/** A place on a block's ground, as shares of its two sides. */
interface Plot {
  left: number
  top: number
  right: number
  bottom: number
}

const grey = ['#a3a098', '#aeaba3', '#97948e', '#b5b2a9', '#9f9a90', '#8f8c87']
const red = ['#8f7b70', '#998578', '#87736a', '#98928a', '#a09a91', '#898580']

interface Plan {
  columns: number
  rows: number
  /** How much of its part of the block a building takes, along and across. */
  width: number
  depth: number
  height: number
  roofs: string[]
  /** Share of the places that stay empty. */
  gaps: number
}

/** High towers, long flats in rows that all face south, close-set old houses. */
function planOf({ quarter, column, lot }: TownBlock): Plan | undefined {
  if (quarter === 'towers') {
    return { columns: 4, rows: 3, width: 0.58, depth: 0.6, height: 40 + 45 * lot, roofs: grey, gaps: 0.25 }
  }
  if (quarter === 'slabs') {
    const rows = 3 + Math.floor(lot * 3)
    return { columns: 2 + (column & 1), rows, width: 0.84, depth: 0.42, height: 18, roofs: grey, gaps: 0.08 }
  }
  return quarter === 'houses'
    ? { columns: 8, rows: 5, width: 0.97, depth: 0.74, height: 9, roofs: red, gaps: 0.08 }
    : undefined
}

export function buildingsOn(block: TownBlock): Building[] {
  const plan = planOf(block)
  if (!plan) return []
  const { columns, rows, width, depth, height, roofs, gaps } = plan
  const rim = pavement(block)
  const [wide, deep] = [(1 - 2 * rim) / columns, (1 - 2 * rim) / rows]
  const buildings: Building[] = []
  for (let row = 0; row < rows; row++) {
    for (let column = 0; column < columns; column++) {
      const [x, y] = [block.column * 8 + column, block.row * 8 + row]
      if (chance(x, y, 51) < gaps) continue
      const margin = (1 - width) / 2
      const left = rim + wide * (column + margin)
      const right = rim + wide * (column + 1 - margin)
      const top = rim + deep * (row + (1 - depth) / 2)
      const plot = { left, top, right, bottom: top + deep * depth }
      // Neighbours were often built, and roofed, together.
      const roof = roofs[Math.floor(chance(x >> 1, y, 61) * roofs.length)]!
      buildings.push({ corners: cornersOf(block, plot), height, roof })
    }
  }
  return buildings
}

/** As a share of the block: half of the street's width and the pavement. */
export const pavement = ({ column, row }: TownBlock) => (isBroad(column) || isBroad(row) ? 0.09 : 0.055)

export const cornersOf = (block: TownBlock, { left, top, right, bottom }: Plot): Building['corners'] => [
  within(block, left, top),
  within(block, right, top),
  within(block, right, bottom),
  within(block, left, bottom),
]

/** The point at these shares of a block's sides. */
export function within({ corners: [a, b, c, d] }: TownBlock, along: number, across: number): Point {
  return between(between(a, b, along), between(d, c, along), across)
}

const between = (a: Point, b: Point, t: number): Point => ({
  x: a.x + (b.x - a.x) * t,
  y: a.y + (b.y - a.y) * t,
})

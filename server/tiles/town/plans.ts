import type { Point } from '../frame'
import { chance } from '../noise'
import type { TownBlock } from './blocks'
import { type Quarter, quarterAt } from './quarters'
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

const grey = ['#a9a59c', '#b8b4ab', '#989590', '#c4c0b6', '#a39c90', '#8e8b86']
const red = ['#a8705a', '#b58068', '#9c6553', '#a9a098', '#b3aaa0', '#8f8a84']
const metal = ['#8fb0c6', '#c9d3d8', '#7e9fb8', '#b9c2c6', '#d8dcdc', '#9eb4b0']
const containers = ['#b5533c', '#3f6f96', '#c98a3c', '#4f7f62', '#a9aaa4', '#7d4f4a']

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

/** Halls in the works' quarters, containers by the port, high towers, long flats in rows that all face south, close-set old houses. */
function planOf(quarter: Quarter, { column, lot }: TownBlock): Plan | undefined {
  if (quarter === 'halls') {
    const [columns, rows] = [lot > 0.5 ? 2 : 1, lot > 0.75 ? 1 : 2]
    return { columns, rows, width: 0.88, depth: 0.82, height: 9, roofs: metal, gaps: 0 }
  }
  if (quarter === 'port') {
    return { columns: 7, rows: 12, width: 0.9, depth: 0.62, height: 7, roofs: containers, gaps: 0.12 }
  }
  if (quarter === 'towers') {
    return { columns: 4, rows: 3, width: 0.58, depth: 0.6, height: 40 + 45 * lot, roofs: grey, gaps: 0.25 }
  }
  if (quarter === 'slabs') {
    const rows = 3 + Math.floor(lot * 3)
    return { columns: 2 + (column & 1), rows, width: 0.84, depth: 0.42, height: 18, roofs: grey, gaps: 0.08 }
  }
  return quarter === 'houses'
    ? { columns: 8, rows: 5, width: 0.64, depth: 0.66, height: 9, roofs: red, gaps: 0.14 }
    : undefined
}

export function buildingsOn(block: TownBlock): Building[] {
  const plan = planOf(quarterAt(block.middle, block.density, block.lot), block)
  if (!plan) return []
  const { columns, rows, width, depth, height, roofs, gaps } = plan
  const rim = pavement(block)
  const [wide, deep] = [(1 - 2 * rim) / columns, (1 - 2 * rim) / rows]
  const buildings: Building[] = []
  for (let row = 0; row < rows; row++) {
    for (let column = 0; column < columns; column++) {
      const [x, y] = [block.column * 8 + column, block.row * 8 + row]
      if (chance(x, y, 51) < gaps) continue
      const left = rim + wide * (column + (1 - width) * chance(x, y, 41))
      const top = rim + deep * (row + (1 - depth) * chance(x, y, 42))
      const plot = { left, top, right: left + wide * width, bottom: top + deep * depth }
      const roof = roofs[Math.floor(chance(x, y, 61) * roofs.length)]!
      buildings.push({ corners: cornersOf(block, plot), height, roof })
    }
  }
  return buildings
}

/** As a share of the block: half of the street's width and the pavement. */
export const pavement = ({ column, row }: TownBlock) => (isBroad(column) || isBroad(row) ? 0.1 : 0.07)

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

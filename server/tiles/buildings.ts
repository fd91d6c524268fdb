/*
 * Plans the towns of a map tile and draws them from above. `townBlocks` picks the blocks that can
 * be built on, `quarterAt` chooses what stands on each, and that quarter's plan returns buildings
 * with corners on the plane; `drawTowns` gathers them into paths by colour and fills these in
 * layers. Nothing is stored between tiles: choices come from `chance` and `noise` over block
 * numbers and places, so that a block cut by a tile's edge fits together. The land cover uses
 * `lotOf` and `quarterAt` too, so a change to them also recolours towns seen from afar.
 */
import { Path2D, type SKRSContext2D } from '@napi-rs/canvas'
import { isAirfield } from './airport'
import { type Point, type TileFrame, toPlane } from './frame'
import type { NearLand } from './nearLand'
import { chance, noise } from './noise'
import { type Block, blocksOn, isBroad } from './streets'
import { rises } from './terrain'
import { townsOver } from './towns'

/** A block as the ground plan of a town needs it: places in it are given as shares of its two sides. */
export interface Built extends Block {
  /** How dense the town is here, from about a half. */
  density: number
  /** 0..1, always the same for the block. */
  lot: number
}

export interface Building {
  /**
   * In order around the building; `castBy` relies on it for the outline of the shadow.
   */
  corners: [Point, Point, Point, Point]
  /** Metres. */
  height: number
  roof: string
}

/** The blocks of a tile on which a town stands. */
export function townBlocks(frame: TileFrame, land: NearLand): Built[] {
  const town = townsOver(frame)
  const rise = rises(frame)
  const blocks: Built[] = []
  for (const block of blocksOn(frame)) {
    const { x, y } = block.middle
    const density = town(x, y)
    if (density < 0.62 || rise(x, y) > 42 || isAirfield(block.middle)) continue
    // One wet corner drops the whole block, so none is built in part.
    if (!land.isDry(x, y) || !block.corners.every(corner => land.isDry(corner.x, corner.y))) continue
    blocks.push({ ...block, density, lot: lotOf(block.column, block.row) })
  }
  return blocks
}

const GREY = ['#a9a59c', '#b8b4ab', '#989590', '#c4c0b6', '#a39c90', '#8e8b86']
const RED = ['#a8705a', '#b58068', '#9c6553', '#a9a098', '#b3aaa0', '#8f8a84']
const HALLS = ['#8fb0c6', '#c9d3d8', '#7e9fb8', '#b9c2c6', '#d8dcdc', '#9eb4b0']

/** Where the narrow streets of a hundred years ago have stayed: longitude, latitude and metres around. */
const OLD_TOWNS = [
  [118.0772, 24.4562, 950],
  [118.0635, 24.4475, 900],
  [118.119, 24.4295, 420],
  [118.0975, 24.5722, 700],
  [118.1445, 24.7345, 700],
].map(([lng, lat, radius]) => ({ ...toPlane(lng!, lat!), radius: radius! }))

function isOldTown(x: number, y: number): boolean {
  for (const town of OLD_TOWNS) {
    // The first comparison is a shortcut: who is too far off in x alone cannot be in the circle.
    if (Math.abs(x - town.x) < town.radius && Math.hypot(x - town.x, y - town.y) < town.radius) return true
  }
  return false
}

export type Quarter = 'park' | 'halls' | 'houses' | 'towers' | 'slabs'

/** What stands on a block: halls in the works' quarters, towers in the middle, old houses at the rim. */
export function quarterAt({ x, y }: Point, density: number, lot: number): Quarter {
  // Comes first, so that parks exist in old towns, too. `drawTrees` tests for the same 0.07 and
  // has to change with it.
  if (lot < 0.07) return 'park'
  if (isOldTown(x, y)) return 'houses'
  // The noise changes slowly over the plane, so halls fill whole districts instead of single
  // blocks.
  if (density < 1.7 && noise(x / 2100 + 9, y / 2100) > 0.3) return 'halls'
  // The lot blurs the border: at density 1.0 a lot of 0.5 gives houses (limit 1.1), one of 0.1
  // gives slabs (limit 0.98).
  if (density < 0.95 + lot * 0.3) return 'houses'
  return lot > 0.62 ? 'towers' : 'slabs'
}

export const lotOf = (column: number, row: number) => chance(column, row, 31)

const PLANS: Record<Quarter, (block: Built) => Building[]> = { park: () => [], halls, houses, towers, slabs }

export const buildingsOf = (block: Built): Building[] =>
  PLANS[quarterAt(block.middle, block.density, block.lot)](block)

/** Long blocks of flats in rows, all facing south. */
function slabs(block: Built): Building[] {
  // Slabs get lots up to 0.62 only, which makes three rows, or four from a third on.
  const rows = 3 + Math.floor(block.lot * 3)
  return row(rows).flatMap(j =>
    row(2 + (block.column & 1)).flatMap((i, _, all) => {
      // With four rows and a margin of 0.07 the first slab begins at 0.109 and is 0.105 deep, the
      // next begins at 0.324: about as much yard as house.
      const v = margin(block) + ((1 - 2 * margin(block)) * (j + 0.18)) / rows
      const from = margin(block) + ((1 - 2 * margin(block)) * (i + 0.07)) / all.length
      const to = margin(block) + ((1 - 2 * margin(block)) * (i + 0.9)) / all.length
      return gap(block, i, j, 0.08)
        ? []
        : [building(block, from, v, to, v + 0.42 / rows, 18, GREY, i * 7 + j)]
    }),
  )
}

function towers(block: Built): Building[] {
  return row(3).flatMap(j =>
    row(4).flatMap(i => {
      // Odd rows are shifted a little. Beside a broad street the last tower ends at 0.1 + 0.06 +
      // 0.675 + 0.03 + 0.13 = 0.995, just inside the block.
      const u = margin(block) + 0.06 + i * 0.225 + (j & 1) * 0.03
      const v = margin(block) + 0.08 + j * 0.29
      return gap(block, i, j, 0.25)
        ? []
        : [building(block, u, v, u + 0.13, v + 0.17, 40 + 45 * block.lot, GREY, i + j)]
    }),
  )
}

function halls(block: Built): Building[] {
  // Lots up to 0.5 give two halls behind each other, those up to 0.75 four, higher ones two side
  // by side.
  const columns = block.lot > 0.5 ? 2 : 1
  const rows = block.lot > 0.75 ? 1 : 2
  return row(rows).flatMap(j =>
    row(columns).map(i => {
      const inner = 1 - 2 * margin(block)
      const u = margin(block) + (inner * (i + 0.05)) / columns
      const v = margin(block) + (inner * (j + 0.06)) / rows
      return building(
        block,
        u,
        v,
        u + (inner * 0.88) / columns,
        v + (inner * 0.82) / rows,
        9,
        HALLS,
        i + 2 * j,
      )
    }),
  )
}

/** The close-set houses of villages that the town has grown around. */
function houses(block: Built): Building[] {
  return row(5).flatMap(j =>
    row(8).flatMap(i => {
      // Houses are numbered through the whole town, so that the next block doesn't repeat the same
      // irregularities.
      const [column, line] = [block.column * 8 + i, block.row * 5 + j]
      const u = margin(block) + i * 0.112 + chance(column, line, 41) * 0.03
      const v = margin(block) + j * 0.175 + chance(column, line, 42) * 0.03
      const wide = 0.055 + chance(column, line, 43) * 0.03
      return gap(block, i, j, 0.14) ? [] : [building(block, u, v, u + wide, v + 0.115, 9, RED, i * 5 + j)]
    }),
  )
}

const row = (count: number) => Array.from({ length: count }, (_, i) => i)

/** Half of the street's width and the pavement. */
const margin = ({ column, row: line }: Block) => (isBroad(column) || isBroad(line) ? 0.1 : 0.07)

/**
 * Leaves out about this share of the places. The factor 16 keeps blocks apart as long as `i` and
 * `j` stay below it.
 */
const gap = ({ column, row: line }: Block, i: number, j: number, share: number) =>
  chance(column * 16 + i, line * 16 + j, 51) < share

function building(
  block: Built,
  u0: number,
  v0: number,
  u1: number,
  v1: number,
  height: number,
  roofs: string[],
  seed: number,
): Building {
  // Seeds must stay below 64, or they run into those of the next column; the highest is 39, from
  // `houses`.
  const roof = roofs[Math.floor(chance(block.column * 64 + seed, block.row, 61) * roofs.length)]!
  const corners: Building['corners'] = [
    within(block, u0, v0),
    within(block, u1, v0),
    within(block, u1, v1),
    within(block, u0, v1),
  ]
  return { corners, height, roof }
}

/** The point at these shares of a block's sides. */
export function within({ corners: [a, b, c, d] }: Block, u: number, v: number): Point {
  // Shares below 0 or above 1 give points outside the block, which `drawTowns` uses for the
  // streets.
  return between(between(a, b, u), between(d, c, u), v)
}

const between = (a: Point, b: Point, t: number): Point => ({
  x: a.x + (b.x - a.x) * t,
  y: a.y + (b.y - a.y) * t,
})

/** The building with its shadow, which falls to the lower right as on the hills. */
function castBy([a, b, c, d]: Building['corners'], length: number): Point[] {
  // Moved by 0.7 along both axes, the shadow is about `length` long, as 0.7 * √2 is 0.99. Corner
  // `c` is left out because it lies within the outline.
  const away = length * 0.7
  return [a, b, moved(b, away), moved(c, away), moved(d, away), d]
}

const moved = ({ x, y }: Point, away: number): Point => ({ x: x + away, y: y + away })

/** Towns as seen from above: lawns and yards, then the buildings with their shadows. */
export function drawTowns(pen: SKRSContext2D, frame: TileFrame, land: NearLand) {
  const blocks = townBlocks(frame, land)
  const colours = new Map<string, Path2D>()
  const pathOf = (colour: string) => {
    const path = colours.get(colour) ?? new Path2D()
    colours.set(colour, path)
    return path
  }
  const add = (path: Path2D, corners: Point[]) => {
    corners.forEach((corner, i) => {
      const { x, y } = frame.pixel(corner)
      if (i === 0) path.moveTo(x, y)
      else path.lineTo(x, y)
    })
    path.closePath()
  }
  const streets = new Path2D()
  const yards = new Path2D()
  const lawns = new Path2D()
  const shadows = new Path2D()
  for (const block of blocks) {
    add(streets, [
      within(block, -0.05, -0.06),
      within(block, 1.05, -0.06),
      within(block, 1.05, 1.06),
      within(block, -0.05, 1.06),
    ])
    const inset = margin(block) - 0.025
    const ground = [
      within(block, inset, inset),
      within(block, 1 - inset, inset),
      within(block, 1 - inset, 1 - inset),
      within(block, inset, 1 - inset),
    ]
    add(block.lot < 0.3 ? lawns : yards, ground)
    for (const { corners, height, roof } of buildingsOf(block)) {
      add(shadows, castBy(corners, height * 0.42))
      add(pathOf(roof), corners)
    }
  }
  pen.fillStyle = '#93918b'
  // Street areas of neighbouring blocks may overlap; `evenodd` would leave holes there.
  pen.fill(streets, 'nonzero')
  pen.fillStyle = '#7f8874'
  pen.fill(yards)
  pen.fillStyle = '#5f7350'
  pen.fill(lawns)
  // After the ground and before shadows and roofs, so that buildings cover the crowns and shade
  // them.
  drawTrees(pen, frame, blocks)
  pen.fillStyle = 'rgba(28, 34, 36, 0.5)'
  // All shadows are one path: filled singly, the half-transparent colour would darken where they
  // overlap.
  pen.fill(shadows)
  for (const [colour, path] of colours) {
    pen.fillStyle = colour
    pen.fill(path)
  }
}

/** Along the pavements, and all over the parks. */
function drawTrees(pen: SKRSContext2D, frame: TileFrame, blocks: Built[]) {
  // Even the widest crown, 4.4 metres, would be less than 1.5 pixels in radius.
  if (frame.scale < 1 / 3) return
  const [shade, crown] = [new Path2D(), new Path2D()]
  for (const block of blocks) {
    const isPark = block.lot < 0.07
    // Farther away there are fewer trees, but those left keep their places, since each depends on
    // `i` alone. At scale 1/3 a park has 47 of its 70.
    const count = (isPark ? 70 : 30) * Math.min(1, 0.5 + frame.scale / 2)
    for (let i = 0; i < count; i++) {
      const [a, b] = [
        chance(block.column * 99 + i, block.row, 81),
        chance(block.column * 99 + i, block.row, 82),
      ]
      // Bit 2 of `i` chooses the near or far rim and bit 1 the axis, so four trees in turn go to
      // four sides.
      const rim = i & 2 ? 0.05 + 0.02 * b : 0.95 - 0.02 * b
      const [u, v] = isPark ? [0.08 + a * 0.84, 0.08 + b * 0.84] : i & 1 ? [a, rim] : [rim, a]
      const { x, y } = frame.pixel(within(block, u, v))
      const radius = (2.4 + 2 * b) * frame.scale
      dot(shade, x + radius * 0.3, y + radius * 0.3, radius)
      dot(crown, x, y, radius * 0.8)
    }
  }
  pen.fillStyle = 'rgba(34, 46, 30, 0.8)'
  pen.fill(shade)
  pen.fillStyle = '#566f45'
  pen.fill(crown)
}

/** Nobody sees whether a small one is round. */
function dot(path: Path2D, x: number, y: number, radius: number) {
  if (radius < 2) return path.rect(x - radius, y - radius, 1.8 * radius, 1.8 * radius)
  // Without this move a line would join the circle to the dot before. The arc's end, 7, is more
  // than 2π and so closes it.
  path.moveTo(x + radius, y)
  path.arc(x, y, radius, 0, 7)
}

import { Path2D, type SKRSContext2D } from '@napi-rs/canvas'
import type { Point, TileFrame } from '../frame'
import type { NearLand } from '../ground/nearLand'
import { chance } from '../noise'
import { type TownBlock, townBlocks } from './blocks'
import { type Building, buildingsOn, cornersOf, pavement, within } from './plans'
import type { Quarter } from './quarters'

/** What lies between the buildings of a block. */
const yards: Record<Quarter, { colour: string; trees: number }> = {
  park: { colour: '#5d6d4b', trees: 70 },
  houses: { colour: '#7d8570', trees: 50 },
  towers: { colour: '#7d8570', trees: 50 },
  slabs: { colour: '#747f64', trees: 50 },
}

/** Towns as seen from above: streets, lawns and yards, then the buildings with their shadows. */
export function drawTowns(pen: SKRSContext2D, frame: TileFrame, land: NearLand) {
  const blocks = townBlocks(frame, land)
  const ground = new Layers(frame)
  const roofs = new Layers(frame)
  const shadows = new Layers(frame)
  for (const block of blocks) {
    ground.add('#8f8d87', cornersOf(block, { left: -0.05, top: -0.06, right: 1.05, bottom: 1.06 }))
    const [start, end] = [pavement(block) - 0.025, 1.025 - pavement(block)]
    const yard = cornersOf(block, { left: start, top: start, right: end, bottom: end })
    ground.add(yards[block.quarter].colour, yard)
    for (const { corners, height, roof } of buildingsOn(block)) {
      shadows.add('rgba(28, 34, 36, 0.5)', castBy(corners, height * 0.15))
      roofs.add(roof, corners)
    }
  }
  ground.fill(pen)
  if (frame.scale >= 1 / 3) drawTrees(pen, frame, blocks)
  shadows.fill(pen)
  roofs.fill(pen)
}

/** All areas of one colour as one path, which is much faster to fill. */
class Layers {
  private readonly paths = new Map<string, Path2D>()

  constructor(private readonly frame: TileFrame) {}

  add(colour: string, corners: Point[]) {
    const path = this.paths.get(colour) ?? new Path2D()
    this.paths.set(colour, path)
    this.frame.trace(path, corners)
    path.closePath()
  }

  /** In the order in which the colours came first. */
  fill(pen: SKRSContext2D) {
    for (const [colour, path] of this.paths) {
      pen.fillStyle = colour
      pen.fill(path)
    }
  }
}

/** The building with its shadow, which falls to the lower right as on the hills. */
const castBy = ([a, b, c, d]: Building['corners'], away: number): Point[] => [
  a,
  b,
  moved(b, away),
  moved(c, away),
  moved(d, away),
  d,
]

const moved = ({ x, y }: Point, away: number): Point => ({ x: x + away, y: y + away })

/** Along the pavements, in the yards and all over the parks. */
function drawTrees(pen: SKRSContext2D, frame: TileFrame, blocks: TownBlock[]) {
  const [shade, crown] = [new Path2D(), new Path2D()]
  for (const block of blocks) {
    const count = yards[block.quarter].trees * Math.min(1, 0.5 + frame.scale / 2)
    for (let i = 0; i < count; i++) {
      const { x, y } = frame.pixel(placeOfTree(block, i))
      const radius = (2.4 + 2 * chance(block.column * 99 + i, block.row, 82)) * frame.scale
      dot(shade, x + radius * 0.3, y + radius * 0.3, radius)
      dot(crown, x, y, radius * 0.8)
    }
  }
  pen.fillStyle = 'rgba(44, 56, 38, 0.6)'
  pen.fill(shade)
  pen.fillStyle = '#5c6f4a'
  pen.fill(crown)
}

function placeOfTree(block: TownBlock, i: number): Point {
  const a = chance(block.column * 99 + i, block.row, 81)
  const b = chance(block.column * 99 + i, block.row, 83)
  // Roofs hide those that stand under them.
  if (block.quarter === 'park' || i % 5 > 1) return within(block, 0.08 + a * 0.84, 0.08 + b * 0.84)
  const rim = i & 2 ? 0.05 + 0.02 * b : 0.95 - 0.02 * b
  return i & 1 ? within(block, a, rim) : within(block, rim, a)
}

/** Nobody sees whether a small one is round. */
function dot(path: Path2D, x: number, y: number, radius: number) {
  if (radius < 2) return path.rect(x - radius, y - radius, 1.8 * radius, 1.8 * radius)
  path.moveTo(x + radius, y)
  path.arc(x, y, radius, 0, 7)
}

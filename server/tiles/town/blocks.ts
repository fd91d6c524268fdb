import type { TileFrame } from '../frame'
import type { NearLand } from '../ground/nearLand'
import { rises } from '../ground/terrain'
import { isAirfield } from './airfield'
import { townsOver } from './density'
import { lotOf, type Quarter, quarterOf } from './quarters'
import { type Block, blocksOn } from './streets'

/** A block with houses on it. */
export interface TownBlock extends Block {
  quarter: Quarter
  /** 0..1, always the same for the block. */
  lot: number
}

/** Metres above the country around; nobody builds on steeper hills. */
const tooHigh = 42

/** The blocks of a tile on which a town stands. */
export function townBlocks(frame: TileFrame, land: NearLand): TownBlock[] {
  const town = townsOver(frame)
  const rise = rises(frame)
  const blocks: TownBlock[] = []
  for (const block of blocksOn(frame)) {
    const { x, y } = block.middle
    const density = town(x, y)
    if (density < 0.62 || rise(x, y) > tooHigh || isAirfield(block.middle)) continue
    if (!land.isDry(x, y) || !block.corners.every(corner => land.isDry(corner.x, corner.y))) continue
    const lot = lotOf(block.column, block.row)
    blocks.push({ ...block, quarter: quarterOf(density, lot), lot })
  }
  return blocks
}

import { draw as drawTile, type TileKind } from './draw'
import { TileFrame } from './frame'

/** A tile to draw: the sheet of the office's orders. */
export interface TileOrder {
  kind: TileKind
  system: 'gcj02' | 'wgs84'
  z: number
  x: number
  y: number
  format: 'png' | 'jpeg'
  yearsAgo?: number
  /** Leaves to the app the names that it writes over the map. */
  underApp?: boolean
}

export function draw({ kind, system, z, x, y, format, yearsAgo, underApp }: TileOrder): Uint8Array {
  const canvas = drawTile(kind, TileFrame.ofTile(z, x, y, system, yearsAgo), underApp)
  return format === 'png' ? canvas.encodeSync('png') : canvas.encodeSync('jpeg', 88)
}

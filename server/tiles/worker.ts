import { draw as drawTile, type TileKind } from './draw'
import { TileFrame } from './frame'

/** A tile to draw. */
export interface TileOrder {
  kind: TileKind
  system: 'gcj02' | 'wgs84'
  z: number
  x: number
  y: number
  yearsAgo?: number
  /** Leaves to the app the names that it writes over the map. */
  underApp?: boolean
}

/** As a WebP of half the bytes that a JPEG or PNG would take; a plain map needs more of them to keep its edges clean. */
export function draw({ kind, system, z, x, y, yearsAgo, underApp }: TileOrder): Uint8Array {
  const canvas = drawTile(kind, TileFrame.ofTile(z, x, y, system, yearsAgo), underApp)
  return canvas.encodeSync('webp', kind === 'standard' ? 90 : 80)
}

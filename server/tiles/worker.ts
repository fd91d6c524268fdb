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

/** Of a WebP. A plain map needs more bytes to keep its edges clean; on the ground nobody sees what is left out. */
const quality: Record<TileKind, number> = { satellite: 70, standard: 90, roads: 80, coasts: 80 }

/** As a WebP of half the bytes that a JPEG or PNG would take. */
export function draw({ kind, system, z, x, y, yearsAgo, underApp }: TileOrder): Uint8Array {
  const canvas = drawTile(kind, TileFrame.ofTile(z, x, y, system, yearsAgo), underApp)
  return canvas.encodeSync('webp', quality[kind])
}

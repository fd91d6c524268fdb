import { TileFrame } from './frame'
import { drawSatellite } from './satellite'
import { drawRoadOverlay, drawStandard } from './standard'

const kinds = { satellite: drawSatellite, standard: drawStandard, roads: drawRoadOverlay }

/** A tile to draw. */
export interface TileOrder {
  kind: keyof typeof kinds
  system: 'gcj02' | 'wgs84'
  z: number
  x: number
  y: number
  yearsAgo?: number
  /** Leaves to the app the names that it writes over the map for its users. */
  underApp?: boolean
}

/** As a WebP of half the bytes that a JPEG or PNG would take; a plain map needs more of them to keep its edges clean. */
export function drawTile({ kind, system, z, x, y, yearsAgo, underApp }: TileOrder): Buffer {
  const canvas = kinds[kind](TileFrame.ofTile(z, x, y, system, yearsAgo), underApp)
  return canvas.encodeSync('webp', kind === 'standard' ? 90 : 80)
}

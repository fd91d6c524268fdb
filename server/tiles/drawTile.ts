import { TileFrame } from './frame'
import { drawSatellite } from './satellite'
import { drawCoasts, drawRoadOverlay, drawStandard } from './standard'

const kinds = {
  satellite: drawSatellite,
  standard: drawStandard,
  roads: drawRoadOverlay,
  coasts: drawCoasts,
}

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

/** Of a WebP. A plain map needs more bytes to keep its edges clean; on the ground nobody sees what is left out. */
const quality: Record<TileOrder['kind'], number> = { satellite: 70, standard: 90, roads: 80, coasts: 80 }

/** As a WebP of half the bytes that a JPEG or PNG would take. */
export function drawTile({ kind, system, z, x, y, yearsAgo, underApp }: TileOrder): Buffer {
  const canvas = kinds[kind](TileFrame.ofTile(z, x, y, system, yearsAgo), underApp)
  return canvas.encodeSync('webp', quality[kind])
}

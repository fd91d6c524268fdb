import sharp, { type WebpOptions } from 'sharp'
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

/**
 * Lines on nothing take the fewest bytes when hardly anything of them is left out. A plain map needs more bytes to keep
 * its edges clean; on the ground nobody sees what is missing.
 */
const formats: Record<TileOrder['kind'], WebpOptions> = {
  satellite: { quality: 70, effort: 6 },
  standard: { quality: 90 },
  roads: { nearLossless: true, quality: 40 },
  coasts: { quality: 80 },
}

/** As a WebP of half the bytes that a JPEG or PNG would take. */
export function drawTile({ kind, system, z, x, y, yearsAgo, underApp }: TileOrder): Promise<Buffer> {
  const canvas = kinds[kind](TileFrame.ofTile(z, x, y, system, yearsAgo), underApp)
  const { width, height } = canvas
  const { data } = canvas.getContext('2d').getImageData(0, 0, width, height)
  return sharp(data, { raw: { width, height, channels: 4 } })
    .webp(formats[kind])
    .toBuffer()
}

import type { Box, Position } from '../base/coordinates'

/** What the camera shows where it came to rest. */
export interface MapRegion {
  box: Box
  zoom: number
}

export interface MapTap {
  /** Pixels from the map's upper left corner. */
  point: { x: number; y: number }
  position: Position
}

/** Something drawn under the finger. */
export interface MapHit {
  /** The layer's id. */
  layer: string
  /** The drawn properties; they hold the id by which the overlay finds its own record. */
  properties: Record<string, unknown>
  /** Where the finger was. */
  position: Position
}

import type { Canvas } from '@napi-rs/canvas'
import type { TileFrame } from './frame'
import { drawSatellite } from './satellite'
import { drawCoasts, drawRoadOverlay, drawStandard } from './standard'

const drawings = {
  satellite: drawSatellite,
  standard: drawStandard,
  roads: drawRoadOverlay,
  coasts: drawCoasts,
}
export type TileKind = keyof typeof drawings

/** `underApp`: without the names that the app itself writes over the map for its users. */
export const draw = (kind: TileKind, frame: TileFrame, underApp?: boolean): Canvas =>
  drawings[kind](frame, underApp)

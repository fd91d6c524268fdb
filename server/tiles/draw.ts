import type { Canvas } from '@napi-rs/canvas'
import type { TileFrame } from './frame'
import { drawSatellite } from './satellite'
import { drawRoadOverlay, drawStandard } from './standard'

const drawings = { satellite: drawSatellite, standard: drawStandard, roads: drawRoadOverlay }
export type TileKind = keyof typeof drawings

export const draw = (kind: TileKind, frame: TileFrame): Canvas => drawings[kind](frame)

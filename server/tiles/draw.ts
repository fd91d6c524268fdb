import type { Canvas } from '@napi-rs/canvas'
import type { TileFrame } from './frame'
import { drawSatellite } from './satellite'

export type TileKind = 'satellite'

export function draw(kind: TileKind, frame: TileFrame): Canvas {
  void kind
  return drawSatellite(frame)
}

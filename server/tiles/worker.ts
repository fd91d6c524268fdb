import { parentPort } from 'node:worker_threads'
import { draw, type TileKind } from './draw'
import { TileFrame } from './frame'

/** A tile to draw: the sheet of the pool's orders. */
export interface TileOrder {
  kind: TileKind
  system: 'gcj02' | 'wgs84'
  z: number
  x: number
  y: number
  format: 'png' | 'jpeg'
  yearsAgo?: number
}

parentPort!.on('message', ({ kind, system, z, x, y, format, yearsAgo }: TileOrder) => {
  const canvas = draw(kind, TileFrame.ofTile(z, x, y, system, yearsAgo))
  const picture = format === 'png' ? canvas.encodeSync('png') : canvas.encodeSync('jpeg', 88)
  parentPort!.postMessage(new Uint8Array(picture))
})
parentPort!.postMessage(undefined)

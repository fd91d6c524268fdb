import type { SKRSContext2D } from '@napi-rs/canvas'
import { fontOf } from '../../world/fonts'
import { type TileFrame, zoomOf } from '../frame'
import { hasFineShores } from './land'

/** From this level on the islands that the coarse data leave out would be more than dots. */
const from = 9

/** Says on the sea where small islands are missing: nobody shall take them for water. Comes after the land, before the sea. */
export function noteCoarseShores(pen: SKRSContext2D, frame: TileFrame, colour: string) {
  if (zoomOf(frame) < from || hasFineShores(frame)) return
  const { size } = frame
  const { data } = pen.getImageData(size * 0.3, size / 2, size * 0.4, 1)
  if (data.some(part => part > 0)) return
  pen.fillStyle = colour
  pen.font = fontOf(size / 24)
  pen.textAlign = 'center'
  pen.fillText('小岛和礁石未画出', size / 2, size / 2)
}

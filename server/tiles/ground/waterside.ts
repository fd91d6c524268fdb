import type { SKRSContext2D } from '@napi-rs/canvas'
import { landmarks } from '../../world/geography/landmarks'
import { type TileFrame, toPlane } from '../frame'
import { landOn } from './land'

const beaches = landmarks
  .filter(({ kind }) => kind === 'beach')
  .map(({ position }) => toPlane(position.lng, position.lat))

/** Units along the shore that a beach reaches to both sides. */
const beachReach = 520

/** Sand along the shore; to be drawn while only the land takes colour. */
export function drawBeaches(pen: SKRSContext2D, frame: TileFrame) {
  for (const beach of beaches) {
    if (!frame.touches(beach, beachReach)) continue
    const { x, y } = frame.pixel(beach)
    pen.save()
    pen.beginPath()
    pen.arc(x, y, beachReach * frame.scale, 0, 7)
    pen.clip()
    pen.lineJoin = 'round'
    for (const [width, colour] of [
      [84, 'rgba(205, 190, 150, 0.55)'],
      [58, '#dccfa9'],
      [14, '#c3b48d'],
    ] as const) {
      pen.strokeStyle = colour
      landOn(frame).stroke(pen, frame, width * frame.scale)
    }
    pen.restore()
  }
}

/** Where the waves break: two broken lines of foam. */
export function drawSurf(pen: SKRSContext2D, frame: TileFrame) {
  pen.lineJoin = 'round'
  for (const [width, gap, strength] of [
    [3, 23, 0.42],
    [6, 61, 0.1],
  ] as const) {
    pen.strokeStyle = `rgba(238, 244, 240, ${strength})`
    // In units, since the shore is drawn in them.
    pen.setLineDash([gap * 2.2, gap, gap * 0.8, gap * 0.4])
    landOn(frame).stroke(pen, frame, width * frame.scale)
  }
  pen.setLineDash([])
}

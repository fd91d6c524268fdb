/*
 * Writes the names of one tile. The layout is made for the whole world at a zoom, in the app's
 * pixels; here the part near the tile is picked out and drawn at the tile's own resolution, first
 * letters along lines, then names with their icons.
 */
import type { SKRSContext2D } from '@napi-rs/canvas'
import { fontOf } from '../../world/fonts'
import { type TileFrame, world, zoomOf } from '../frame'
import { drawIcon } from './icons'
import { letteringOf, styles } from './lettering'

/** That of the app's own names over the map. */
const appColour = '#333333'

interface Manner {
  underApp: boolean
  /** Over a view from above, where thin and coloured letters get lost. */
  onPicture?: boolean
}

export function drawLabels(pen: SKRSContext2D, frame: TileFrame, { underApp, onPicture = false }: Manner) {
  const zoom = zoomOf(frame)
  const { names, letters } = letteringOf(zoom, underApp)
  const perUnit = (256 * 2 ** zoom) / world
  const ratio = frame.size / 256
  const middle = frame.under(frame.size / 2, frame.size / 2)
  // Half a tile of 256 and a margin of 90, so that a name centred in the next tile still gets its
  // part drawn here.
  const reach = 128 + 90
  const isNear = (x: number, y: number) =>
    Math.abs(x - middle.x * perUnit) < reach && Math.abs(y - middle.y * perUnit) < reach
  const write = (text: string, size: number, colour: string, bold = false) => {
    pen.font = fontOf(size, onPicture || bold ? 'Bold' : 'Medium')
    pen.strokeStyle = 'rgba(255, 255, 255, 0.92)'
    pen.lineWidth = 3
    // The white outline goes first, or it would cover the letters.
    pen.strokeText(text, 0, 0)
    pen.fillStyle = onPicture ? appColour : colour
    pen.fillText(text, 0, 0)
  }
  pen.textAlign = 'center'
  pen.textBaseline = 'middle'
  pen.lineJoin = 'round'
  for (const { text, size, angle, x, y, colour } of letters) {
    if (!isNear(x, y)) continue
    const at = frame.pixel({ x: x / perUnit, y: y / perUnit })
    pen.setTransform(ratio, 0, 0, ratio, at.x, at.y)
    pen.rotate(angle)
    write(text, size, colour)
  }
  for (const { text, look, left, top, width, height, x, y } of names) {
    if (!isNear(left + width / 2, top)) continue
    const [size, colour, bold] = styles[look]
    const at = frame.pixel({ x, y })
    pen.setTransform(ratio, 0, 0, ratio, at.x, at.y)
    drawIcon(pen, look)
    // From the label's point, where the icon sits, to the middle of the text. For a hill of size
    // 11 that is 9 + 13.75 / 2, about 15.9 down.
    pen.translate(left + width / 2 - x * perUnit, top + height / 2 - y * perUnit)
    write(text, size, colour, bold)
  }
  pen.resetTransform()
}

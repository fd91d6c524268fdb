import type { SKRSContext2D } from '@napi-rs/canvas'
import { fontOf } from '../../world/fonts'
import { type TileFrame, world, zoomOf } from '../frame'
import { drawIcon } from './icons'
import { letteringOf, styles } from './lettering'

export interface Ink {
  /** Of the rim round the letters. */
  rim: string
  rimWidth: number
  /** One colour for all, or each its own. */
  text?: string
}

export function drawLabels(pen: SKRSContext2D, frame: TileFrame, ink: Ink, underApp: boolean) {
  const zoom = zoomOf(frame)
  const { names, letters } = letteringOf(zoom, underApp)
  const perUnit = (256 * 2 ** zoom) / world
  const ratio = frame.size / 256
  const middle = frame.under(frame.size / 2, frame.size / 2)
  const reach = 128 + 90
  const isNear = (x: number, y: number) =>
    Math.abs(x - middle.x * perUnit) < reach && Math.abs(y - middle.y * perUnit) < reach
  pen.textAlign = 'center'
  pen.textBaseline = 'middle'
  pen.lineJoin = 'round'
  for (const { text, size, angle, x, y, colour } of letters) {
    if (!isNear(x, y)) continue
    const at = frame.pixel({ x: x / perUnit, y: y / perUnit })
    pen.setTransform(ratio, 0, 0, ratio, at.x, at.y)
    pen.rotate(angle)
    write(pen, text, fontOf(size), colour, ink)
  }
  for (const { text, look, left, top, width, height, x, y } of names) {
    if (!isNear(left + width / 2, top)) continue
    const [size, colour, bold] = styles[look]
    const at = frame.pixel({ x, y })
    pen.setTransform(ratio, 0, 0, ratio, at.x, at.y)
    drawIcon(pen, look)
    pen.translate(left + width / 2 - x * perUnit, top + height / 2 - y * perUnit)
    write(pen, text, fontOf(size, bold ? 'Bold' : 'Medium'), colour, ink)
  }
  pen.resetTransform()
}

function write(
  pen: SKRSContext2D,
  text: string,
  font: string,
  colour: string,
  { rim, rimWidth, text: one }: Ink,
) {
  pen.font = font
  pen.strokeStyle = rim
  pen.lineWidth = rimWidth
  pen.strokeText(text, 0, 0)
  pen.fillStyle = one ?? colour
  pen.fillText(text, 0, 0)
}

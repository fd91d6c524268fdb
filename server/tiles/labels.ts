import type { SKRSContext2D } from '@napi-rs/canvas'
import { fontOf } from '../world/fonts'
import { type TileFrame, WORLD } from './frame'
import { drawIcon, hasIcon } from './icons'
import { type Label, type Look, labels } from './labelList'
import { type LineLetter, lettersAlongWays } from './lineLabels'

/** Size in the app's pixels, colour on the map, and whether bold. */
const STYLES: Record<Look, [size: number, colour: string, bold?: boolean]> = {
  capital: [14, '#2b2f36', true],
  city: [13, '#3a3f47', true],
  town: [12, '#4d535c'],
  village: [11, '#666b73'],
  sea: [13, '#4a7fae'],
  water: [11, '#3f7fb5'],
  island: [11.5, '#54595f'],
  hill: [11, '#6d7350'],
  park: [11, '#3c8a4a'],
  harbour: [11, '#3573a8'],
  beach: [11, '#a8762c'],
  sight: [11, '#8a5a9c'],
  station: [11.5, '#3d5f9e'],
  airport: [11.5, '#3d5f9e'],
  bridge: [11, '#5b6068'],
  shop: [10.5, '#b5652e'],
}

interface Placed extends Label {
  /** The text's middle, in the app's pixels of the whole world at this zoom. */
  left: number
  top: number
  width: number
  height: number
}

/** What the letters of a zoom take up: one picture of the whole world, so that no tile cuts or repeats a name. */
export interface Lettering {
  names: Placed[]
  letters: LineLetter[]
}

const letterings = new Map<number, Lettering>()

/** Boxes that are taken, in drawers of a hundred pixels. */
export class Room {
  private readonly taken = new Map<string, [number, number, number, number][]>()

  /** Takes all the boxes when every one of them is free. */
  take(boxes: [left: number, top: number, right: number, bottom: number][]): boolean {
    const free = boxes.every(box =>
      this.drawers(box).every(key =>
        (this.taken.get(key) ?? []).every(
          other => box[2] < other[0] || box[0] > other[2] || box[3] < other[1] || box[1] > other[3],
        ),
      ),
    )
    if (free) {
      for (const box of boxes) {
        for (const key of this.drawers(box)) this.taken.set(key, [...(this.taken.get(key) ?? []), box])
      }
    }
    return free
  }

  private drawers([left, top, right, bottom]: [number, number, number, number]): string[] {
    const keys: string[] = []
    for (let x = Math.floor(left / 100); x <= Math.floor(right / 100); x++) {
      for (let y = Math.floor(top / 100); y <= Math.floor(bottom / 100); y++) keys.push(`${x} ${y}`)
    }
    return keys
  }
}

function letteringOf(zoom: number): Lettering {
  const known = letterings.get(zoom)
  if (known) return known
  const room = new Room()
  const perUnit = (256 * 2 ** zoom) / WORLD
  const names = labels.flatMap(label => {
    if (zoom < label.from || zoom > label.to) return []
    const [size] = STYLES[label.look]
    const width = lengthOf(label.text) * size
    const height = size * 1.25
    const x = label.x * perUnit
    const y = label.y * perUnit
    // A point's name stands below its icon.
    const top = hasIcon(label.look) ? y + 9 : y - height / 2
    const placed = { ...label, left: x - width / 2, top, width, height }
    const box: [number, number, number, number] = [
      placed.left - 5,
      (hasIcon(label.look) ? y - 8 : top) - 3,
      placed.left + width + 5,
      top + height + 3,
    ]
    return room.take([box]) ? [placed] : []
  })
  const lettering = { names, letters: lettersAlongWays(zoom, room) }
  letterings.set(zoom, lettering)
  return lettering
}

/** In units of the font's size: Chinese letters are square, others half as wide. */
export const lengthOf = (text: string) =>
  [...text].reduce((sum, letter) => sum + (letter > '\u2e80' ? 1 : 0.56), 0)

export interface Ink {
  /** Of the rim round the letters. */
  rim: string
  rimWidth: number
  /** One colour for all, or each its own. */
  text?: string
}

export function drawLabels(pen: SKRSContext2D, frame: TileFrame, ink: Ink) {
  const zoom = Math.round(Math.log2(WORLD / frame.width))
  const { names, letters } = letteringOf(zoom)
  const perUnit = (256 * 2 ** zoom) / WORLD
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
    const [size, colour, bold] = STYLES[look]
    const at = frame.pixel({ x, y })
    pen.setTransform(ratio, 0, 0, ratio, at.x, at.y)
    drawIcon(pen, look)
    pen.translate(0, top + height / 2 - y * perUnit)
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

import { WORLD } from '../frame'
import { hasIcon } from './icons'
import { type Label, type Look, labels } from './labelList'
import { type LineLetter, lettersAlongWays } from './lineNames'
import { Room } from './Room'

/** Size in the app's pixels, colour on the map, and whether bold. */
export const STYLES: Record<Look, [size: number, colour: string, bold?: boolean]> = {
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
interface Lettering {
  names: Placed[]
  letters: LineLetter[]
}

const letterings = new Map<number, Lettering>()

export function letteringOf(zoom: number): Lettering {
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
const lengthOf = (text: string) => [...text].reduce((sum, letter) => sum + (letter > '\u2e80' ? 1 : 0.56), 0)

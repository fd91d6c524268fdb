import { clamp } from '../../common/numbers'
import type { Size } from '../../platform/camera'
import {
  addressLine,
  coordinatesLine,
  formatWatermarkTime,
  type Shot,
  type WatermarkSettings,
  watermarkTextColour,
} from './watermarkSettings'

interface Look {
  /** Pixels of the photo, as all lengths here. */
  size: number
  weight: number
}

export interface StampText extends Look {
  text: string
  left: number
  /** Of the line on which the letters stand. */
  baseline: number
}

/** A stamp laid out for a photo; the page and the saved photo are drawn from it alike. */
export interface Stamp {
  photo: Size
  /** Stays free along the photo's edges. */
  margin: number
  left: number
  top: number
  width: number
  height: number
  colour: string
  texts: StampText[]
  logo?: { left: number; top: number; side: number }
}

/** How wide a text is, and how far it reaches above and below its line. */
export type Measure = (text: string, look: Look) => { width: number; ascent: number; descent: number }

const brand = 'Ostrelle'

/** Missing when nothing is switched on. */
export function layOutStamp(
  photo: Size,
  shot: Shot,
  settings: WatermarkSettings,
  measure: Measure,
): Stamp | undefined {
  const { width, height } = photo
  const short = Math.min(width, height)
  const margin = clamp(0.025 * short, 18, 96)
  const gap = clamp(0.006 * short, 4, 22)
  const logoGap = clamp(0.005 * short, 4, 16)
  const time: Look = { size: clamp(0.04 * short, 28, 112), weight: 600 }
  const other: Look = { size: clamp(0.032 * short, 24, 92), weight: 500 }
  const title: Look = { ...other, weight: 600 }

  const wantedLeft = settings.leftFraction === undefined ? margin : settings.leftFraction * width
  const wantedBottom = settings.bottomFraction === undefined ? margin : settings.bottomFraction * height
  const limit = clamp(width - wantedLeft - margin, 0.2 * short, width - margin)

  // A stamp dragged to the right edge has exactly the room that it needs.
  const fits = (look: Look, room: number) => (text: string) => measure(text, look).width <= room + 1
  const rows: { text: string; look: Look; indent: number; space: number }[] = []
  const add = (look: Look, texts: string[], indent = 0) => {
    const space = rows.length > 0 ? gap : 0
    rows.push(...texts.map((text, row) => ({ text, look, indent, space: row === 0 ? space : 0 })))
  }
  if (settings.showTime) add(time, wrap(formatWatermarkTime(shot.time), 1, fits(time, limit)))
  if (settings.showCoordinates) add(other, wrap(coordinatesLine(shot.position), 1, fits(other, limit)))
  if (settings.showAddress) add(other, wrap(addressLine(shot.address), 2, fits(other, limit)))
  const side = 1.1 * other.size
  const indent = side + logoGap
  if (settings.showBrand) add(title, wrap(brand, 1, fits(title, limit - indent)), indent)
  if (rows.length === 0) return undefined

  let bottom = 0
  const lines = rows.map(({ text, look, indent, space }) => {
    const { width, ascent, descent } = measure(text, look)
    const top = bottom + space
    // Only the logo may be higher than its text.
    const height = Math.max(ascent + descent, indent && side)
    bottom = top + height
    const baseline = top + (height - ascent - descent) / 2 + ascent
    return { text, look, indent, width, top, height, baseline }
  })
  const size = { width: Math.max(...lines.map(line => line.indent + line.width)), height: bottom }
  const left = Math.round(within(wantedLeft, width, size.width, margin))
  const top = Math.round(height - within(wantedBottom, height, size.height, margin) - size.height)
  const last = lines.at(-1)!
  return {
    photo,
    margin,
    left,
    top,
    ...size,
    colour: watermarkTextColour(settings),
    texts: lines.map(({ text, look, indent, baseline }) => ({
      text,
      ...look,
      left: left + indent,
      baseline: top + baseline,
    })),
    logo: settings.showBrand ? { left, top: top + last.top + (last.height - side) / 2, side } : undefined,
  }
}

/** So far from the edge of a photo that the stamp lies on it whole. */
const within = (wanted: number, photo: number, own: number, margin: number) =>
  clamp(wanted, margin, clamp(photo - own - margin, margin, photo - margin))

/** Where a stamp lies that was dragged so many pixels to the right and down. */
export function dragStamp(
  { photo, margin, left, top, width, height }: Stamp,
  right: number,
  down: number,
): Pick<WatermarkSettings, 'leftFraction' | 'bottomFraction'> {
  const bottom = photo.height - top - height
  return {
    leftFraction: within(left + right, photo.width, width, margin) / photo.width,
    bottomFraction: within(bottom - down, photo.height, height, margin) / photo.height,
  }
}

/** Breaks between words and between Chinese characters; what is too much for the last line ends in "…". */
export function wrap(text: string, most: number, fits: (text: string) => boolean): string[] {
  if (fits(text)) return [text]
  if (most === 1) return [`${longest([...text], part => fits(`${part}…`))}…`]
  const line = longest(text.match(/[!-~]+\s*|./gsu) ?? [], fits) || longest([...text], fits)
  if (!line) return wrap(text, 1, fits)
  return [line.trimEnd(), ...wrap(text.slice(line.length).trimStart(), most - 1, fits)]
}

/** As many pieces from the beginning as fit. */
function longest(pieces: string[], fits: (text: string) => boolean): string {
  let known = ''
  for (const piece of pieces) {
    if (!fits(known + piece)) break
    known += piece
  }
  return known
}

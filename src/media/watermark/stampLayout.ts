import { clamp } from '../../base/numbers'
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

/** How far black shades reach around each letter, in its size: it can be read on concrete and on a bright sky, too. */
export const stampShades = [0.2, 0.1]

const brand = 'Ostrelle'

/** A line of the stamp, with the room above it. */
interface Row {
  text: string
  look: Look
  indent: number
  space: number
}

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
  const wantedLeft = settings.leftFraction === undefined ? margin : settings.leftFraction * width
  const wantedBottom = settings.bottomFraction === undefined ? margin : settings.bottomFraction * height
  const room = clamp(width - wantedLeft - margin, 0.2 * short, width - margin)

  const logoSide = 1.1 * otherSize(short)
  const rows = rowsOf({ shot, settings, short, room, logoSide }, measure)
  if (rows.length === 0) return undefined
  const lines = stack(rows, logoSide, measure)
  const last = lines.at(-1)!
  const size = {
    width: Math.max(...lines.map(line => line.indent + line.width)),
    height: last.top + last.height,
  }
  const left = Math.round(within(wantedLeft, width, size.width, margin))
  const top = Math.round(height - within(wantedBottom, height, size.height, margin) - size.height)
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
    logo: settings.showBrand
      ? { left, top: top + last.top + (last.height - logoSide) / 2, side: logoSide }
      : undefined,
  }
}

const otherSize = (short: number) => clamp(0.032 * short, 24, 92)

interface Content {
  shot: Shot
  settings: WatermarkSettings
  /** The photo's shorter side. */
  short: number
  /** How long a line may be. */
  room: number
  logoSide: number
}

/** What is switched on, broken into lines that fit. */
function rowsOf({ shot, settings, short, room, logoSide }: Content, measure: Measure): Row[] {
  const gap = clamp(0.006 * short, 4, 22)
  const time: Look = { size: clamp(0.04 * short, 28, 112), weight: 600 }
  const other: Look = { size: otherSize(short), weight: 500 }
  const rows: Row[] = []
  const add = (text: string, most: number, look: Look, indent = 0) => {
    // A stamp dragged to the right edge has exactly the room that it needs.
    const fits = (part: string) => measure(part, look).width <= room - indent + 1
    const space = rows.length > 0 ? gap : 0
    const texts = wrap(text, most, fits)
    rows.push(...texts.map((text, row) => ({ text, look, indent, space: row === 0 ? space : 0 })))
  }
  if (settings.showTime) add(formatWatermarkTime(shot.time), 1, time)
  if (settings.showCoordinates) add(coordinatesLine(shot), 1, other)
  if (settings.showAddress) add(addressLine(shot), 2, other)
  if (settings.showBrand) add(brand, 1, { ...other, weight: 600 }, logoSide + clamp(0.005 * short, 4, 16))
  return rows
}

/** Where each line lies, counted from the stamp's upper edge. */
function stack(rows: Row[], logoSide: number, measure: Measure) {
  let bottom = 0
  return rows.map(({ text, look, indent, space }) => {
    const { width, ascent, descent } = measure(text, look)
    const top = bottom + space
    // Only the logo may be higher than its text.
    const height = Math.max(ascent + descent, indent && logoSide)
    bottom = top + height
    const baseline = top + (height - ascent - descent) / 2 + ascent
    return { text, look, indent, width, top, height, baseline }
  })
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
function wrap(text: string, most: number, fits: (text: string) => boolean): string[] {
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

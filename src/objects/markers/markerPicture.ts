import { dotPath, type Sign, signPath } from '../../shared/signs'
import type { MarkerStyle } from './markerStyle'

/** Pixels of a pin's picture, before the map makes it larger or smaller. */
export const pinSize = 47

/** Drawn on a square of 94, the point of the pin at the lower edge. */
const outline =
  'M47 1.9C69.4 1.9 83.2 17.8 83.2 38.1C83.2 60.5 62.9 75.9 50.4 91.2A6.5 6.5 0 0 1 43.6 91.2C31.1 75.9 10.8 60.5 10.8 38.1C10.8 17.8 24.6 1.9 47 1.9Z'
const head = { x: 47, y: 37.3, radius: 30.2 }

/** What a pin shows; markers that look alike share one picture. */
interface Pin {
  sign?: Sign
  character?: string
  insideScale: number
  insideColor: string
  fill: string
  shell: string
  border: string
  shadow: boolean
}

const pinWord = 'own marker '
const dotWord = 'own marker, from afar '

/** The name under which the map asks for a marker's picture; it holds all that the picture shows. */
export function markerPictureName(style: MarkerStyle): string {
  const { showsCharacter, character, kind, characterScale, signScale } = style
  const inside = showsCharacter
    ? { character: firstCharacter(character) || firstCharacter(kind.name), insideScale: characterScale }
    : { sign: kind.sign, insideScale: signScale }
  const pin: Pin = {
    ...inside,
    insideColor: style.insideColor,
    fill: style.fillColor,
    shell: style.shellColor,
    border: style.borderColor,
    shadow: style.shadow,
  }
  return pinWord + JSON.stringify(pin)
}

export const markerDotName = ({ fillColor }: MarkerStyle) => dotWord + fillColor

/** The address of the picture of this name; nothing when it is not one of a marker. */
export function markerPicture(name: string): string | undefined {
  if (name.startsWith(dotWord)) return address(9, dotPath(name.slice(dotWord.length), 4.5, 4))
  if (name.startsWith(pinWord)) return address(94, drawPin(JSON.parse(name.slice(pinWord.length))), pinSize)
  return undefined
}

function address(field: number, drawing: string, size = field) {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${field} ${field}" width="${size}" height="${size}">${drawing}</svg>`
  return `data:image/svg+xml,${encodeURIComponent(svg)}`
}

function drawPin(pin: Pin) {
  const { x, y, radius } = head
  return `${pin.shadow ? `<filter id="soft"><feGaussianBlur stdDeviation="2"/></filter><path d="${outline}" transform="translate(0 3)" opacity=".25" filter="url(#soft)"/>` : ''}
    <path d="${outline}" fill="${pin.shell}"/>
    <path d="${outline}" fill="none" stroke="${pin.fill}" stroke-opacity=".3" stroke-width="2"/>
    <circle cx="${x}" cy="${y}" r="${radius}" fill="${pin.fill}" stroke="${pin.border}" stroke-width="2"/>
    ${pin.character ? drawCharacter(pin, pin.character) : drawSign(pin)}`
}

function drawSign({ sign = 'hook', insideScale, insideColor }: Pin) {
  const scale = (head.radius * 1.35 * insideScale) / 24
  return `<g transform="translate(${head.x} ${head.y}) scale(${scale}) translate(-12 -12)">${signPath(sign, insideColor)}</g>`
}

/** As character codes, since a user may have chosen "<". */
function drawCharacter({ insideScale, insideColor }: Pin, character: string) {
  const size = 0.95 * head.radius * insideScale
  const written = Array.from(character, each => `&#${each.codePointAt(0)};`).join('')
  return `<text x="${head.x}" y="${head.y}" dy=".36em" text-anchor="middle" font-family="sans-serif" font-weight="700" font-size="${size}" fill="${insideColor}">${written}</text>`
}

/** Counted as a reader does: a flag is one character, though it is stored as two. */
export function firstCharacter(text: string): string {
  const [first] = new Intl.Segmenter('zh').segment(text.trim())
  return first?.segment ?? ''
}

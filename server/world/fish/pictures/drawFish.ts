/*
 * Builds the picture of a fish as SVG text from the measures and colours in its look. Fins, gill
 * line, mouth and eye are placed by the body's edges at some share of its length, so a change of
 * shape moves them along. Later elements cover earlier ones, hence the order in drawFish:
 * background, fins, body, marks, breast fin, feelers and head.
 */
import { clamp } from '../../../../src/base/numbers'
import { bodyPath, edges, left, length, middle, n, xOf } from './fishBody'
import { finPath, tailPath } from './fishFins'
import type { FishLook } from './fishLook'
import { marksOf } from './fishMarks'

/** A stroke with round ends: where it begins, and how it bends from there. */
function stroke([x, y]: [number, number], bend: number[], colour: string, width: number): string {
  // The bend holds a control point and an end point, both counted from the start, as a relative q
  // curve wants them.
  const path = `M${n(x)} ${n(y)}q${bend.map(n).join(' ')}`
  return `<path d="${path}" stroke="${colour}" stroke-width="${width}" fill="none" stroke-linecap="round"/>`
}

const disc = (x: number, y: number, radius: number, colour: string) =>
  `<circle cx="${n(x)}" cy="${n(y)}" r="${n(radius)}" fill="${colour}"/>`

function headOf(look: FishLook): string {
  const { mouthSize = 0.07, eye = 0.022, barbels = 0, depth, back } = look
  const tip = edges(look, 0)
  const gill = edges(look, 0.235)
  const tall = gill.bottom - gill.top
  // The mouth grows longer and droops further with its size: the default 0.07 ends 36.4 units to
  // the right and 20.5 lower.
  const mouth = [mouthSize * 312, 4 + mouthSize * 60, mouthSize * length, 10 + mouthSize * 150]
  const whiskers = Array.from({ length: barbels }, (_, i) =>
    stroke([left + 8 + i * 12, tip.bottom + 8 + i * 6], [i * 10 - 6, 34, i * 22 - 26, 52], back, 5),
  )
  // The eye sits further back on a deeper fish: a depth of 0.3 puts it at 0.11 of the length, and
  // the limits keep it between 0.085 and 0.13.
  return [
    stroke(
      [xOf(0.22), gill.top + tall * 0.2],
      [tall * 0.2, tall * 0.3, -tall * 0.08, tall * 0.66],
      '#00000050',
      4,
    ),
    stroke([left + 1, tip.top + 3], mouth, '#00000088', 4.5),
    ...whiskers,
    eyeOf(look, clamp(depth * 0.3 + 0.02, 0.085, 0.13), eye * length),
  ].join('')
}

function eyeOf(look: FishLook, at: number, radius: number): string {
  const { top, bottom } = edges(look, at)
  const [x, y] = [xOf(at), top + (bottom - top) * 0.38]
  return (
    disc(x, y, radius * 1.35, look.iris ?? '#f6edcf') +
    disc(x, y, radius * 0.86, '#15191d') +
    disc(x - radius * 0.3, y - radius * 0.32, radius * 0.26, '#ffffff')
  )
}

/** Colours that change from top to bottom. */
function downwards(id: string, ...stops: [offset: number, colour: string][]): string {
  // The first stop's colour also fills everything above it, so the top 30% of the skin stay plain.
  const marks = stops.map(([offset, colour]) => `<stop offset="${offset}" stop-color="${colour}"/>`)
  return `<linearGradient id="${id}" x1="0" y1="0" x2="0" y2="1">${marks.join('')}</linearGradient>`
}

/** The fish from its left side, on light water unless it lies on land. */
export function drawFish(look: FishLook, side: number, { onLand = false } = {}): string {
  const body = bodyPath(look)
  const chest = edges(look, 0.27)
  // Only an explicit false leaves the belly fin out; a look that says nothing has it.
  const pelvic = (look.pelvic ?? true) ? finPath(look, { from: 0.36, to: 0.45, height: 0.11 }, 1) : ''
  const fins = [
    ...look.dorsal.map(fin => finPath(look, fin, -1)),
    look.anal ? finPath(look, look.anal, 1) : '',
    pelvic,
    tailPath(look),
  ]
  const [x, y] = [xOf(0.27), chest.top + (chest.bottom - chest.top) * 0.68]
  const pectoral = `M${n(x)} ${n(y - 10)}q62 -6 92 34q-58 18 -92 -10z`
  const feelers = Array.from({ length: look.feelers ?? 0 }, (_, i) =>
    stroke([x - 6, y + 14], [18 + i * 10, 50, 26 + i * 26, 96 - i * 9], look.fins, 4),
  )
  // The shadow lies lower under a deeper body: at 559 for a depth of 0.3.
  const water = `<rect width="800" height="800" fill="url(#water)"/>
    <ellipse cx="400" cy="${n(middle + look.depth * 330 + 60)}" rx="250" ry="13" fill="#2a6d8022"/>`
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 800" width="${side}" height="${side}">
    <defs>
      ${downwards('water', [0, '#eef7f9'], [1, '#c9e2ea'])}
      ${downwards('skin', [0.3, look.back], [0.58, look.side], [1, look.underside])}
      <clipPath id="body"><path d="${body}"/></clipPath>
    </defs>
    ${onLand ? '' : water}
    <path d="${fins.join('')}" fill="${look.fins}"/>
    <path d="${body}" fill="url(#skin)"/>
    <g clip-path="url(#body)">${marksOf(look)}</g>
    <path d="${pectoral}" fill="${look.fins}" stroke="#00000030" stroke-width="2"/>
    ${feelers.join('')}
    ${headOf(look)}
  </svg>`
}

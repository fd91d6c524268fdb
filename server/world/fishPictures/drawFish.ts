/*
 * Composes a fish as one SVG text: background, fins, body, marks, breast fin and head, each
 * covering what comes before it. drawFish takes the body's outline, the fins and the marks from
 * the helpers and adds headOf last, which places gill line, mouth, barbels and eye by the body's
 * edges near the snout.
 */
import { bodyPath, edges, left, length, middle, n, steps, xOf } from './fishBody'
import { finPath, tailPath } from './fishFins'
import type { FishLook } from './fishLook'
import { marksOf } from './fishMarks'

function headOf(look: FishLook): string {
  const { mouthSize = 0.07, eye = 0.022, barbels = 0, depth } = look
  // Deeper fish have their eyes further back, within limits: a depth of 0.5 would give 0.17 and is
  // held at 0.13, while one of 0.1 is raised from 0.05 to 0.085.
  const eyeAt = Math.max(0.085, Math.min(0.13, depth * 0.3 + 0.02))
  const head = edges(look, eyeAt)
  const tip = edges(look, 0)
  const gill = edges(look, 0.235)
  const tall = gill.bottom - gill.top
  const [x, y, r] = [xOf(eyeAt), head.top + (head.bottom - head.top) * 0.38, eye * length]
  const mouth = `M${n(left + 1)} ${n(tip.top + 3)}q${n(mouthSize * length * 0.6)} ${n(4 + mouthSize * 60)} ${n(mouthSize * length)} ${n(10 + mouthSize * 150)}`
  // The gill line begins a fifth below the back, ends at 0.86 of the height there and leans
  // slightly towards the snout.
  const cover = `M${n(xOf(0.22))} ${n(gill.top + tall * 0.2)}q${n(tall * 0.2)} ${n(tall * 0.3)} ${n(-tall * 0.08)} ${n(tall * 0.66)}`
  // Math.max keeps the count of steps at 1 for a single barbel or none; the slice then cuts the
  // surplus, so that a fish without barbels gets an empty path.
  const whiskers = steps(0, barbels - 1, Math.max(barbels - 1, 1))
    .slice(0, barbels)
    .map(
      i =>
        `M${n(left + 8 + i * 12)} ${n(tip.bottom + 8 + i * 6)}q${n(-6 + i * 10)} ${n(34)} ${n(-26 + i * 22)} ${n(52)}`,
    )
  return `
    <path d="${cover}" stroke="#00000050" stroke-width="4" fill="none" stroke-linecap="round"/>
    <path d="${mouth}" stroke="#00000088" stroke-width="4.5" fill="none" stroke-linecap="round"/>
    <path d="${whiskers.join('')}" stroke="${look.back}" stroke-width="5" fill="none" stroke-linecap="round"/>
    <circle cx="${n(x)}" cy="${n(y)}" r="${n(r * 1.35)}" fill="#f6edcf"/>
    <circle cx="${n(x)}" cy="${n(y)}" r="${n(r * 0.86)}" fill="#15191d"/>
    <circle cx="${n(x - r * 0.3)}" cy="${n(y - r * 0.32)}" r="${n(r * 0.26)}" fill="#fff"/>`
}

/** The fish from its left side, on light water. */
export function drawFish(look: FishLook, side: number): string {
  const body = bodyPath(look)
  const chest = edges(look, 0.27)
  // Fish more slender than a depth of 0.13 go without belly fins; at 0.13 itself they still have
  // them.
  const pelvic = look.depth < 0.13 ? '' : finPath(look, { from: 0.36, to: 0.45, height: 0.11 }, 1)
  const fins = [
    ...look.dorsal.map(fin => finPath(look, fin, -1)),
    look.anal ? finPath(look, look.anal, 1) : '',
    pelvic,
    tailPath(look),
  ]
  const [x, y] = [xOf(0.27), chest.top + (chest.bottom - chest.top) * 0.68]
  const pectoral = `M${n(x)} ${n(y - 10)}q62 -6 92 34q-58 18 -92 -10z`
  // The side only scales the picture, as the coordinates belong to a square of 800.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 800" width="${side}" height="${side}">
    <defs>
      <linearGradient id="water" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#eef7f9"/><stop offset="1" stop-color="#c9e2ea"/></linearGradient>
      <linearGradient id="skin" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="${look.back}"/><stop offset="0.3" stop-color="${look.back}"/><stop offset="0.58" stop-color="${look.side}"/><stop offset="1" stop-color="${look.underside}"/></linearGradient>
      <clipPath id="body"><path d="${body}"/></clipPath>
    </defs>
    <rect width="800" height="800" fill="url(#water)"/>
    <ellipse cx="400" cy="${n(middle + look.depth * 330 + 60)}" rx="250" ry="13" fill="#2a6d8022"/>
    <path d="${fins.join('')}" fill="${look.fins}"/>
    <path d="${body}" fill="url(#skin)"/>
    <g clip-path="url(#body)">${marksOf(look)}</g>
    <path d="${pectoral}" fill="${look.fins}" stroke="#00000030" stroke-width="2"/>
    ${headOf(look)}
  </svg>`
}

/*
 * Draws the round icons that mark some kinds of name on the map, and tells which kinds have one.
 * The table decides both, so a look added to it gets its picture here and, through `hasIcon`, a
 * place above its name in the layout.
 */
import { Path2D, type SKRSContext2D } from '@napi-rs/canvas'
import type { Look } from './labelList'

/** Round, 14 pixels across, with a white sign; the sign is drawn in a square from -4 to 4. */
const icons: Partial<Record<Look, [colour: string, sign: string]>> = {
  hill: ['#8b8f63', 'M-4 3 L0 -4 L4 3 Z'],
  park: ['#4fa35c', 'M0 -4 A2.8 2.8 0 1 1 -0.01 -4 Z M-0.6 1 H0.6 V4 H-0.6 Z'],
  harbour: [
    '#3f82bb',
    'M-0.6 -4 H0.6 V-2 H2.4 V-1 H0.6 V2.6 Q3 2.2 3.2 0 L4.3 1 Q3.6 4 0 4 Q-3.6 4 -4.3 1 L-3.2 0 Q-3 2.2 -0.6 2.6 V-1 H-2.4 V-2 H-0.6 Z',
  ],
  beach: ['#d99a3d', 'M-4 0 A4 4 0 0 1 4 0 Z M-0.4 0 H0.4 V4 H-0.4 Z'],
  sight: [
    '#a06bb3',
    'M0 -4 L1.2 -1.2 L4 -1 L1.8 0.9 L2.5 3.8 L0 2.2 L-2.5 3.8 L-1.8 0.9 L-4 -1 L-1.2 -1.2 Z',
  ],
  station: ['#4a6fb3', 'M-2.8 -4 H2.8 V2 H-2.8 Z M-3 4 L-1.6 2.4 H1.6 L3 4 Z'],
  airport: [
    '#4a6fb3',
    'M0 -4.4 L0.9 -1.4 L4.4 0.8 V1.8 L0.8 0.8 L0.6 3 L1.8 4 H-1.8 L-0.6 3 L-0.8 0.8 L-4.4 1.8 V0.8 L-0.9 -1.4 Z',
  ],
  shop: [
    '#dd7b3f',
    'M-3.4 -1.4 H3.4 L2.6 3.6 H-2.6 Z M-1.8 -1.4 A1.8 2.2 0 0 1 1.8 -1.4 H1 A1 1.4 0 0 0 -1 -1.4 Z',
  ],
}

export const hasIcon = (look: Look) => look in icons

/** Round the pen's origin, in the app's pixels. */
export function drawIcon(pen: SKRSContext2D, look: Look) {
  const icon = icons[look]
  if (!icon) return
  const [colour, sign] = icon
  pen.beginPath()
  // The end angle of 7 is more than a full turn of about 6.28 radians, so the circle closes.
  pen.arc(0, 0, 7, 0, 7)
  pen.fillStyle = colour
  pen.fill()
  pen.strokeStyle = '#ffffff'
  // Half of this rim lies outside the circle, which makes the icon 15.2 across.
  pen.lineWidth = 1.2
  pen.stroke()
  pen.fillStyle = '#ffffff'
  pen.fill(new Path2D(sign))
}

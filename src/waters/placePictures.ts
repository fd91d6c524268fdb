import { kindsOfPlaces, sharedDots, signColours } from '../shared/placeKind'
import { dotPath, type Sign, signPath } from '../shared/signs'
import { ownDot } from './place'

const { green, orange, blue, cyan, violet, red } = signColours
const kinds = Object.values(kindsOfPlaces)

const badges: Record<string, [Sign, string]> = {
  ...Object.fromEntries(kinds.map(({ icon, badge }) => [icon, badge])),
  diaodian: ['hook', cyan],
  shuiku: ['waves', blue],
  heliu: ['river', blue],
  catchIcon: ['fish', orange],
  dakaIcon: ['check', green],
  jindiao1: ['ban', red],
  tag1: ['flag', red],
  tag2: ['flag', orange],
  tag3: ['flag', green],
  tag4: ['flag', blue],
  tag5: ['flag', violet],
}

const dots: Record<string, string> = {
  ...Object.fromEntries(kinds.map(({ icon, badge: [, colour] }) => [ownDot(icon), colour])),
  ...sharedDots,
}

export const placePictureNames = [...Object.keys(badges), ...Object.keys(dots)]

/**
 * The picture of a kind of place as an address for `<img>` and for the map; another name gives a plain pin.
 * @param count how much was caught there
 */
export function placePicture(name: string, size = 80, count?: string): string {
  const badge = badges[name]
  const dot = dots[name]
  const drawing = badge ? drawBadge(...badge, count) : dot ? dotPath(dot, 20, 9.5) : drawPin()
  // A dot fills its frame, as the map leaves it out where something else overlaps the frame.
  const [start, side] = !badge && dot ? [9, 22] : [0, 40]
  const length = (size * side) / 40
  const frame = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${start} ${start} ${side} ${side}" width="${length}" height="${length}">${drawing}</svg>`
  return `data:image/svg+xml,${encodeURIComponent(frame)}`
}

const drawBadge = (sign: Sign, colour: string, count?: string) =>
  `<circle cx="20" cy="20" r="18.5" fill="${colour}" stroke="#fff" stroke-width="2.5"/>
  ${count === undefined ? `<g transform="translate(8 8)">${signPath(sign, '#fff')}</g>` : drawCounted(sign, count)}`

const drawCounted = (sign: Sign, count: string) =>
  `<g transform="translate(12.5 3) scale(.62)">${signPath(sign, '#fff')}</g>
  <text x="20" y="32.5" text-anchor="middle" font-family="sans-serif" font-weight="700" fill="#fff"
    font-size="${count.length > 3 ? 12 : 16}">${count}</text>`

const drawPin = () =>
  `<path d="M20 37C11 26 8 21 8 15.5a12 12 0 0 1 24 0C32 21 29 26 20 37Z" fill="${blue}" stroke="#fff"
    stroke-width="2.5"/><circle cx="20" cy="15.5" r="4.5" fill="#fff"/>`

/** Lines on a field of 24 by 24, drawn in white on a round badge. */
const signs = {
  hook: 'M14 4v10a4.5 4.5 0 0 1-9 0v-2l2.5 2.5M12.5 4h3',
  rod: 'M4 20 16.5 4.5c1.5 1 2.5 3 2.5 6V15m-1.5 0h3v2.5h-3ZM7 12.5l3 2.4',
  bridge: 'M3 16h18M6 19V7m12 12V7M3 10c2 0 3-3 3-3 2 5 10 5 12 0 0 0 1 3 3 3M10 16v-5m4 5v-5',
  fish: 'M3.5 12c3-5.5 9.5-5.5 13 0-3.5 5.5-10 5.5-13 0ZM16.5 12l4-3.5v7ZM8 11v.1',
  waves: 'M3 8c2-2 4-2 6 0s4 2 6 0 4-2 6 0M3 13c2-2 4-2 6 0s4 2 6 0 4-2 6 0M3 18c2-2 4-2 6 0s4 2 6 0 4-2 6 0',
  drop: 'M12 3.5c4 4.5 6 7.5 6 10.5a6 6 0 0 1-12 0c0-3 2-6 6-10.5ZM9.5 14l2 2 3.5-3.5',
  gauge: 'M7 3v13M7 5h4M7 9h3M7 13h4M3 19c2-2 4-2 6 0s4 2 6 0 4-2 6 0M17 5v8m-2.5-2.5L17 13l2.5-2.5',
  tide: 'M3 14c2-2 4-2 6 0s4 2 6 0 4-2 6 0M3 19c2-2 4-2 6 0s4 2 6 0 4-2 6 0M12 10V3.5M9 6l3-3 3 3',
  shop: 'M5 11v9h14v-9M4 8.5 6 4h12l2 4.5c0 3-4 3-4 0 0 3-4 3-4 0 0 3-4 3-4 0 0 3-4 3-4 0ZM10 20v-5h4v5',
  basket: 'M3.5 10h17L18.5 19.5h-13ZM8 10l3-6m5 6-3-6M9.5 13.5v3m5-3v3',
  river: 'M8 3c-4 5 6 6 2 11-2 2.5-3 4-2.5 7M15 3c-4 5 6 6 2 11-2 2.5-3 4-2.5 7',
  check: 'M5 12.5l4.5 4.5L19 7',
  ban: 'M12 4a8 8 0 1 0 0 16 8 8 0 0 0 0-16ZM6.5 6.5l11 11',
  flag: 'M7 21V4c4-2 6 2 11 0v9c-5 2-7-2-11 0',
} as const
type Sign = keyof typeof signs

const green = '#2b9a68'
const orange = '#dd7a2c'
const slate = '#647686'
const blue = '#2480c9'
const cyan = '#1298ab'
const violet = '#8163c9'
const red = '#cf4f4a'

const badges: Record<string, [Sign, string]> = {
  diaodian: ['hook', cyan],
  yediao: ['hook', green],
  heikeng: ['rod', orange],
  qiao: ['bridge', slate],
  shuiyu: ['waves', blue],
  shuiku: ['waves', blue],
  heliu: ['river', blue],
  shuizhi: ['drop', blue],
  shuiwen: ['gauge', '#4a68c4'],
  chaoxida: ['tide', cyan],
  yujudian: ['shop', violet],
  caishichang: ['basket', red],
  yuhuo: ['fish', green],
  yuhuo1: ['fish', orange],
  yuhuo2: ['fish', red],
  catchIcon: ['fish', orange],
  daka: ['check', green],
  dakaIcon: ['check', green],
  jindiao1: ['ban', red],
  jindiao2: ['ban', orange],
  tag1: ['flag', red],
  tag2: ['flag', orange],
  tag3: ['flag', green],
  tag4: ['flag', blue],
  tag5: ['flag', violet],
}

/** For places that are too many to show their sign. */
const dots: Record<string, string> = {
  ddXiao: green,
  syXiao: blue,
  qXiao: slate,
  cxXiao: cyan,
  yjdXiao: violet,
}

export const placePictureNames = [...Object.keys(badges), ...Object.keys(dots), 'location_icon']

/** The picture of a kind of place as an address for `<img>` and for the map; another name gives a plain pin. */
export function placePicture(name: string, size = 80): string {
  const badge = badges[name]
  const dot = dots[name]
  const drawing = badge ? drawBadge(...badge) : dot ? drawDot(dot) : drawPin()
  const frame = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40" width="${size}" height="${size}">${drawing}</svg>`
  return `data:image/svg+xml,${encodeURIComponent(frame)}`
}

const drawBadge = (sign: Sign, colour: string) =>
  `<circle cx="20" cy="20" r="18.5" fill="${colour}" stroke="#fff" stroke-width="2.5"/>
  <path transform="translate(8 8)" d="${signs[sign]}" fill="none" stroke="#fff" stroke-width="2"
    stroke-linecap="round" stroke-linejoin="round"/>`

const drawDot = (colour: string) =>
  `<circle cx="20" cy="20" r="9" fill="${colour}" stroke="#fff" stroke-width="3"/>`

const drawPin = () =>
  `<path d="M20 37C11 26 8 21 8 15.5a12 12 0 0 1 24 0C32 21 29 26 20 37Z" fill="${blue}" stroke="#fff"
    stroke-width="2.5"/><circle cx="20" cy="15.5" r="4.5" fill="#fff"/>`

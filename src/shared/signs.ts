/** Line drawings on a field of 24 by 24, plain enough to be told apart at a width of ten pixels. */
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
  // For the users' own markers.
  scenery: 'M2.5 19.5 9 9.5l4 6 2.5-3.5 6 7.5ZM17.5 5.2a1.8 1.8 0 1 0 .1 0',
  meal: 'M7 11v9.5M4 3.5V8a3 3 0 0 0 6 0V3.5M7 3.5V8M17 20.5V14h-3c0-6 1-9.5 3-10.5Z',
  bed: 'M3 5.5v14M3 16h18v3.5M21 16v-2.5a3 3 0 0 0-3-3h-8V16M6.5 11v.1',
  cross: 'M9.5 4h5v5.5H20v5h-5.5V20h-5v-5.5H4v-5h5.5Z',
  cup: 'M5.5 4h13l-2 16.5h-9ZM6.3 10.5c2-1.7 3.7 1.7 5.7 0s3.7 1.7 5.7 0',
  tower:
    'M12 10v11M8 21h8M12 8v.1M8.2 11.8a5.4 5.4 0 0 1 0-7.6M15.8 4.2a5.4 5.4 0 0 1 0 7.6M5 15a10 10 0 0 1 0-14M19 1a10 10 0 0 1 0 14',
  signpost: 'M12 2.5v19M5 4.5h11l3 2.5-3 2.5H5ZM19 12.5H8L5 15l3 2.5h11Z',
  toilet: 'M7 4v.1M4.5 8h5l1 6H9v6.5H5V14H3.5ZM17 4v.1M14.5 8h5v6H18.5v6.5h-3V14h-1Z',
  bench: 'M5 6h14M5 10.5h14M3 15h18M6 15v5M18 15v5',
  tent: 'M12 5 3 20h18ZM12 5l-1.5-2.5M12 5l1.5-2.5M12 12.5 8.5 20M12 12.5l3.5 7.5',
  warning: 'M12 3.5 2.5 20h19ZM12 9.5v5M12 17.3v.1',
  cliff: 'M4 20.5v-16h7l1.5 5.5 4.5 2.5v8M2 20.5h20M8 8.5v3.5M12.5 14.5v2.5',
  waterfall: 'M4 3.5h16M7 3.5v10M12 3.5V15M17 3.5v10M3 19c2-2 4-2 6 0s4 2 6 0 4-2 6 0',
  summit: 'M2.5 20.5 12 8l9.5 12.5ZM12 8V2.5l5 2-5 2',
  cave: 'M3 20.5C3 10.5 6.5 4.5 12 4.5s9 6 9 16h-5c0-4.5-1.5-7.5-4-7.5s-4 3-4 7.5Z',
  stairs: 'M3.5 20.5h4.5v-4.5h4v-4.5h4V7h4.5V3.5',
  dam: 'M4 4h4l3.5 16H4ZM12.5 9.5c1.5-1.5 3-1.5 4.3 0s2.7 1.5 4.2 0M13.5 15c1.5-1.5 2.5-1.5 3.7 0s2.3 1.5 3.8 0',
  pond: 'M12 7.5c5.5 0 9.5 2 9.5 5.2S17.5 18.5 12 18.5s-9.5-2.6-9.5-5.8S6.5 7.5 12 7.5ZM7.5 12.5h4.5M12.5 15.3h4',
  boat: 'M2.5 14.5h19L19 20.5H5ZM12.5 14.5V3l6 8.5h-6M9 14.5V7',
  snow: 'M12 2.5v19M3.8 7.3l16.4 9.4M3.8 16.7l16.4-9.4M9.3 4.3 12 7l2.7-2.7M9.3 19.7 12 17l2.7 2.7',
} as const
export type Sign = keyof typeof signs

/** As a part of an SVG text. */
export const signPath = (sign: Sign, colour: string) =>
  `<path d="${signs[sign]}" fill="none" stroke="${colour}" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"/>`

/** A place from afar. Its edge is dark: a dot with a white ring is where the user himself is. */
export const dotPath = (colour: string, middle: number, radius: number) =>
  `<circle cx="${middle}" cy="${middle}" r="${radius}" fill="${colour}" stroke="#0b2b4a" stroke-opacity=".45" stroke-width="${radius / 4.75}"/>`

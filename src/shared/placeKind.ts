import type { Sign } from './signs'

/**
 * The server's numbers of the kinds of places; the map's layers of places bear the same. A new kind takes one from 20
 * on: the smaller ones that are free here mean groups of layers and types of reviews.
 */
export const placeKind = {
  water: 1,
  spot: 8,
  fishingGround: 9,
  bridge: 10,
  catch: 12,
  qualityStation: 13,
  levelStation: 14,
  tideStation: 15,
  shop: 17,
  market: 18,
  marker: 19,
} as const
export type PlaceKind = (typeof placeKind)[keyof typeof placeKind]

/** Something about each kind, read with any number: the server may know more kinds than the app. */
export const byKind = <T>(table: Record<PlaceKind, T>): Readonly<Record<PlaceKind, T> & Record<number, T>> =>
  table

export const signColours = {
  green: '#2b9a68',
  orange: '#dd7a2c',
  slate: '#647686',
  blue: '#2480c9',
  indigo: '#4a68c4',
  cyan: '#1298ab',
  violet: '#8163c9',
  red: '#cf4f4a',
}
const { green, orange, slate, blue, indigo, cyan, violet, red } = signColours

/** Dots for places on a map of a large region, where their signs have no room, and for waters with nothing new. */
export const sharedDots = { ddXiao: green, syXiao: blue, qXiao: slate, cxXiao: cyan, yjdXiao: violet }

interface KindOfPlace {
  label: string
  /** The name of its picture. */
  icon: string
  /** On the map, where that is another. */
  mapIcon?: string
  /** What the picture shows, and on which colour. */
  badge: [Sign, colour: string]
  /** Its dot on a map of a large region, where it shares one with other kinds; else a dot in its badge's colour. */
  dot?: keyof typeof sharedDots
}

/** How each kind is called and drawn, in the app and by the server. */
export const kindsOfPlaces = byKind<KindOfPlace>({
  [placeKind.water]: {
    label: '水域',
    icon: 'shuiyu',
    mapIcon: 'diaodian',
    badge: ['waves', blue],
    dot: 'ddXiao',
  },
  [placeKind.spot]: { label: '钓点', icon: 'yediao', badge: ['hook', green], dot: 'ddXiao' },
  [placeKind.fishingGround]: { label: '钓场', icon: 'heikeng', badge: ['rod', orange], dot: 'ddXiao' },
  [placeKind.bridge]: { label: '桥梁', icon: 'qiao', badge: ['bridge', slate], dot: 'qXiao' },
  [placeKind.catch]: { label: '渔获', icon: 'yuhuo', badge: ['fish', green], dot: 'ddXiao' },
  [placeKind.qualityStation]: { label: '水质站点', icon: 'shuizhi', badge: ['drop', blue], dot: 'cxXiao' },
  [placeKind.levelStation]: { label: '水文站点', icon: 'shuiwen', badge: ['gauge', indigo], dot: 'cxXiao' },
  [placeKind.tideStation]: { label: '潮汐观测站', icon: 'chaoxida', badge: ['tide', cyan], dot: 'cxXiao' },
  [placeKind.shop]: { label: '渔具店', icon: 'yujudian', badge: ['shop', violet], dot: 'yjdXiao' },
  [placeKind.market]: { label: '菜市场', icon: 'caishichang', badge: ['basket', red], dot: 'yjdXiao' },
  // Each marker has one of five flags, by its own number.
  [placeKind.marker]: { label: '标记', icon: 'tag1', badge: ['flag', red] },
})

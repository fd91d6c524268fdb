import type { Gcj02 } from '../common/coordinates'
import { type LooseRecord, text, wholeNumber } from '../common/values'

/** A point of the map as its page gets it, whether tapped, searched or followed. */
export interface MapPlace {
  /** At its source: of a spot, a station, a shop … */
  id: string
  /** One of `placeKinds`, or a number that only the server knows. */
  placeType: number
  name: string
  position: Gcj02
  /** From where distances count, when it is known. */
  userPosition?: Gcj02
  address?: string
  /** Where it was opened: "map:" and the layer, "search", "favorite:page" … */
  source: string
  /** As the server or the map told it. */
  properties: LooseRecord
}

interface PlaceKind {
  label: string
  /** In lists. */
  icon: string
  /** On the map. */
  mapIcon: string
  colour: ColourRole
}
type ColourRole = 'primary' | 'success' | 'warning' | 'danger' | 'accent' | 'text-muted'

const sameIcon = (label: string, icon: string, colour: ColourRole): PlaceKind => ({
  label,
  icon,
  mapIcon: icon,
  colour,
})

/** The server's numbers. The icon of a marker depends on its own number, too. */
const placeKinds: Record<number, PlaceKind> = {
  1: { label: '水域', icon: 'shuiyu', mapIcon: 'diaodian', colour: 'primary' },
  8: sameIcon('钓点', 'yediao', 'success'),
  9: sameIcon('钓场', 'heikeng', 'warning'),
  10: sameIcon('桥梁', 'qiao', 'text-muted'),
  12: sameIcon('渔获', 'yuhuo', 'success'),
  13: sameIcon('水质站点', 'shuizhi', 'primary'),
  14: sameIcon('水文站点', 'shuiwen', 'primary'),
  15: sameIcon('潮汐观测站', 'chaoxida', 'primary'),
  17: sameIcon('渔具店', 'yujudian', 'warning'),
  18: sameIcon('菜市场', 'caishichang', 'danger'),
  19: sameIcon('标记', 'tag', 'accent'),
}
const MARKER = 19

/** The kinds that a search result or a followed place opens a page for. */
export const hasPlacePage = (placeType: number) => placeType in placeKinds

export const pointTypeLabel = (placeType: number, otherwise = '地图点位') =>
  placeKinds[placeType]?.label ?? otherwise

/** Title of the page; a water has one of its own, so here its number stands for any point. */
export const placePageTitle = (placeType: number) =>
  `${placeType === 1 ? '地图点位' : pointTypeLabel(placeType)}详情`

/** Names of `placePictures`. */
export function pointListIcon(placeType: number, markerIcon?: unknown): string {
  if (placeType === MARKER) return `tag${text(markerIcon) ?? '1'}`
  return placeKinds[placeType]?.icon ?? 'diaodian'
}

export function pointMapIcon(placeType: number, markerIcon?: unknown): string {
  if (placeType === MARKER) return `tag${pointTagIndex(markerIcon)}`
  return placeKinds[placeType]?.mapIcon ?? 'diaodian'
}

function pointTagIndex(markerIcon: unknown): number {
  const index = wholeNumber(markerIcon) ?? 0
  return index >= 1 && index <= 5 ? index : 5
}

const namedColours: Record<string, ColourRole> = {
  blue: 'primary',
  cyan: 'primary',
  green: 'success',
  orange: 'warning',
  red: 'danger',
  purple: 'accent',
}

/** As a CSS colour. Kinds outside the table go by the name of a colour that the server sends. */
export const pointTypeColour = (placeType: number, colourName = '') =>
  `var(--${placeKinds[placeType]?.colour ?? namedColours[colourName] ?? 'text-muted'})`

/** What the server measures distances from: the user, else the place itself. */
export function askFrom({ userPosition, position }: MapPlace): { lat: number; lon: number } {
  const { lat, lng } = userPosition ?? position
  return { lat, lon: lng }
}

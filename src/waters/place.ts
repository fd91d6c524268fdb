import { type Gcj02, gcj02 } from '../base/coordinates'
import { type LooseRecord, text, wholeNumber } from '../base/values'
import { placeKind } from '../common/placeKind'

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
  /** In lists, and on the map unless `mapIcon` says otherwise. */
  icon: string
  mapIcon?: string
}

/** By the server's numbers. The icon of a marker depends on its own number, too. */
const placeKinds: Record<number, PlaceKind> = {
  [placeKind.water]: { label: '水域', icon: 'shuiyu', mapIcon: 'diaodian' },
  [placeKind.spot]: { label: '钓点', icon: 'yediao' },
  [placeKind.fishingGround]: { label: '钓场', icon: 'heikeng' },
  [placeKind.bridge]: { label: '桥梁', icon: 'qiao' },
  [placeKind.catch]: { label: '渔获', icon: 'yuhuo' },
  [placeKind.qualityStation]: { label: '水质站点', icon: 'shuizhi' },
  [placeKind.levelStation]: { label: '水文站点', icon: 'shuiwen' },
  [placeKind.tideStation]: { label: '潮汐观测站', icon: 'chaoxida' },
  [placeKind.shop]: { label: '渔具店', icon: 'yujudian' },
  [placeKind.market]: { label: '菜市场', icon: 'caishichang' },
  [placeKind.marker]: { label: '标记', icon: 'tag' },
}

/** The kinds that a search result or a followed place opens a page for. */
export const hasPlacePage = (placeType: number) => placeType in placeKinds

export const pointTypeLabel = (placeType: number, otherwise = '地图点位') =>
  placeKinds[placeType]?.label ?? otherwise

/** Title of the page; a water has one of its own, so here its number stands for any point. */
export const placePageTitle = (placeType: number) =>
  `${placeType === placeKind.water ? '地图点位' : pointTypeLabel(placeType)}详情`

/** Names of `placePictures`. */
export function pointListIcon(placeType: number, markerIcon?: unknown): string {
  if (placeType === placeKind.marker) return `tag${text(markerIcon) ?? '1'}`
  return placeKinds[placeType]?.icon ?? 'diaodian'
}

export function pointMapIcon(placeType: number, markerIcon?: unknown): string {
  if (placeType === placeKind.marker) return `tag${pointTagIndex(markerIcon)}`
  const { icon = 'diaodian', mapIcon = icon } = placeKinds[placeType] ?? {}
  return mapIcon
}

function pointTagIndex(markerIcon: unknown): number {
  const index = wholeNumber(markerIcon) ?? 0
  return index >= 1 && index <= 5 ? index : 5
}

/** Where an answer says that something lies, else what was known before. */
export const positionOr = ({ lat, lng }: { lat?: number; lng?: number }, known: Gcj02): Gcj02 =>
  lat === undefined || lng === undefined ? known : gcj02(lat, lng)

/** What the server measures distances from: the user, else the place itself. */
export function askFrom({ userPosition, position }: MapPlace): { lat: number; lon: number } {
  const { lat, lng } = userPosition ?? position
  return { lat, lon: lng }
}

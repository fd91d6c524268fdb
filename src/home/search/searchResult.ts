import { type Box, type Gcj02, readGcj02 } from '../../base/coordinates'
import {
  flat,
  listOf,
  map,
  named,
  number,
  optional,
  orElse,
  record,
  text,
  textOrEmpty,
  wholeNumber,
} from '../../base/readers'
import { fromKilometres } from '../../common/units'
import { pointTypeLabel } from '../../waters/place'
import { placePicture } from '../../waters/placePictures'

export interface MapSearchResult {
  id: string
  name: string
  /** Kind of place; 0 when the server gave none. */
  placeType: number
  typeName: string
  /** Missing when the server does not know where it is. */
  position?: Gcj02
  /** All of a lake or a river. */
  box?: Box<'gcj02'>
  /** Metres */
  distance?: number
  address: string
  icon?: string
}

export const readSearchResult = map(
  record({
    id: textOrEmpty,
    name: textOrEmpty,
    placeType: named('type', orElse(wholeNumber, 0)),
    typeName: textOrEmpty,
    position: optional(flat(readGcj02)),
    distance: fromKilometres,
    address: textOrEmpty,
    icon: optional(text),
    bbox: optional(listOf(number)),
  }),
  ({ bbox, ...result }): MapSearchResult => ({ ...result, box: boxOf(bbox) }),
)

/** West, south, east and north, as GeoJSON has them. */
function boxOf([west, south, east, north]: number[] = []): Box<'gcj02'> | undefined {
  if (west === undefined || south === undefined || east === undefined || north === undefined) return undefined
  return { west, south, east, north, system: 'gcj02' }
}

/** The zoom at which a found place of this kind fits the screen; others are shown from near by. */
const zoomLevels: Record<string, number> = {
  城市: 10,
  区县: 11,
  乡镇: 13,
  岛屿: 12,
  海湾: 11,
  水道: 12,
  河口: 12,
  海域: 7,
  山峰: 14,
}
export const zoomFor = ({ typeName }: MapSearchResult): number | undefined => zoomLevels[typeName]

/** The filter under which a result is found; kinds that have no number share one. */
export const searchTypeKey = ({ placeType }: Pick<MapSearchResult, 'placeType'>) =>
  placeType === 0 ? 'unknown' : String(placeType)

export const otherType = '其他'
export const searchTypeLabel = ({ placeType, typeName }: MapSearchResult) =>
  pointTypeLabel(placeType, typeName || otherType)

/** Names that the server has for pictures which the app calls otherwise. */
const otherNames: Record<string, string> = { chaoxi: 'chaoxida', qiaoliang: 'qiao', biaoji: 'tag1' }

/** An address for `<img>`: a picture of the web, or the app's own that the server's path stands for. */
export function searchResultPicture({ icon = '' }: MapSearchResult): string {
  if (/^(https?:\/\/|data:image)/i.test(icon)) return icon
  const file = icon.slice(icon.lastIndexOf('/') + 1).replace(/\.(png|svg)$/, '')
  if (icon.startsWith('/static/images/point-icons/')) {
    const name = file.trim().toLowerCase()
    return placePicture(otherNames[name] ?? name)
  }
  const known = icon.startsWith('/static/images/pointIcon/') || icon.startsWith('assets/')
  return placePicture(known ? file.trim() : '')
}

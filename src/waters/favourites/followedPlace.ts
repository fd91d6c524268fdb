/*
 * Reads one entry of the list of favourites into a FollowedPlace, and turns that into the MapPlace
 * with which the page of a place opens.
 */
import { type Gcj02, readGcj02 } from '../../base/coordinates'
import {
  flat,
  map,
  moment,
  named,
  optional,
  orElse,
  type Reader,
  record,
  text,
  wholeNumber,
} from '../../base/readers'
import { isPlaceKind, type MapPlace, pointTypeLabel } from '../place'

/** A place that the user has marked to find it again. */
export interface FollowedPlace {
  id: string
  name: string
  placeType: number
  typeLabel: string
  /**
   * The server's description, or typeLabel where there is none, so it is always filled.
   */
  category: string
  position: Gcj02
  icon?: string
  createTime?: Date
}

/**
 * The id, type and position have no fallback, unlike the name: without them a place could be
 * neither identified nor put on the map.
 */
export const readFollowedPlace: Reader<FollowedPlace> = map(
  record({
    id: text,
    name: orElse(text, '未命名点位'),
    placeType: named('type', wholeNumber),
    typeName: optional(text),
    description: optional(text),
    position: flat(readGcj02),
    icon: optional(text),
    createTime: optional(moment),
  }),
  ({ typeName, description, ...place }) => {
    // Worked out before the result is put together, as category falls back on it too.
    const typeLabel = pointTypeLabel(place.placeType, typeName ?? '未知类型')
    return { ...place, typeLabel, category: description ?? typeLabel }
  },
)

/** As its page gets it; kinds without a page give nothing. */
export function mapPlaceOf(followed: FollowedPlace, userPosition?: Gcj02): MapPlace | undefined {
  const { id, placeType, name, position, icon } = followed
  // Besides turning other kinds away, the check narrows placeType from a plain number to what
  // MapPlace accepts.
  if (!isPlaceKind(placeType)) return undefined
  return { id, placeType, name, position, userPosition, icon, source: 'favorite:page' }
}

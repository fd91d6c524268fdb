import { type Gcj02, gcj02 } from '../../base/coordinates'
import {
  map,
  moment,
  named,
  number,
  optional,
  orElse,
  type Reader,
  record,
  text,
  wholeNumber,
} from '../../base/values'
import { ellipsoidDistanceMeters } from '../../common/distance'
import { hasPlacePage, type MapPlace, pointTypeLabel } from '../place'

/** A place that the user has marked to find it again. */
export interface FollowedPlace {
  id: string
  name: string
  type: number
  typeLabel: string
  category: string
  position: Gcj02
  icon?: string
  createTime?: Date
}

export const readFollowedPlace: Reader<FollowedPlace> = map(
  record({
    id: text,
    name: orElse(text, '未命名点位'),
    type: wholeNumber,
    typeName: optional(text),
    description: optional(text),
    lat: number,
    lng: named(['lon', 'lng'], number),
    icon: optional(text),
    createTime: optional(moment),
  }),
  ({ lat, lng, typeName, description, ...place }) => {
    const typeLabel = pointTypeLabel(place.type, typeName ?? '未知类型')
    return { ...place, typeLabel, category: description ?? typeLabel, position: gcj02(lat, lng) }
  },
)

/** Missing when nobody knows where the user is. */
export const distanceKm = ({ position }: FollowedPlace, from?: Gcj02) =>
  from && ellipsoidDistanceMeters(position, from) / 1000

/** As its page gets it; kinds without a page give nothing. */
export function mapPlaceOf(followed: FollowedPlace, userPosition?: Gcj02): MapPlace | undefined {
  const { id, type, name, position, icon, category } = followed
  if (!hasPlacePage(type)) return undefined
  const properties = { id, name, type, category, icon }
  return { id, placeType: type, name, position, userPosition, source: 'favorite:page', properties }
}

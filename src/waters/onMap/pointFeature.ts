import type { Feature } from 'geojson'
import { type Gcj02, gcj02 } from '../../base/coordinates'
import {
  listOf,
  map,
  number,
  optional,
  orElse,
  record,
  text,
  wholeMap,
  wholeNumber,
  yesNo,
} from '../../base/values'
import { kindsOfPlaces, placeKind } from '../../common/placeKind'
import { pointMapIcon } from '../place'

/** A fishing place, a shop, a station … */
export interface PointFeature {
  id: string
  type: number
  name: string
  position: Gcj02
  free: boolean
  /** Catches that were made there; missing where nobody counts them. */
  num?: number
  /** Only of markers: which of their pictures. */
  icon?: string
}

const readPoint = map(
  record({
    id: text,
    name: orElse(text, ''),
    lat: number,
    lon: number,
    free: orElse(yesNo, false),
    num: optional(wholeNumber),
    icon: optional(text),
  }),
  ({ lat, lon, ...point }) => ({ ...point, position: gcj02(lat, lon) }),
)

/** The server sorts its points by type. */
export const readPointGroups = map(
  listOf(record({ type: wholeNumber, geoData: listOf(readPoint, wholeMap) })),
  (groups): PointFeature[] =>
    groups.flatMap(({ type, geoData }) => geoData.map(point => ({ ...point, type }))),
)

const smallPointIcon = (type: number, icon?: string) =>
  type === placeKind.marker ? pointMapIcon(type, icon) : (kindsOfPlaces[type]?.dot ?? 'ddXiao')

export function pointOnMap({ id, type, name, position, num, icon }: PointFeature, active: boolean): Feature {
  return {
    type: 'Feature',
    geometry: { type: 'Point', coordinates: [position.lng, position.lat] },
    properties: {
      pointId: id,
      name,
      pointype: type,
      displayIconSmall: smallPointIcon(type, icon),
      displayIcon: pointMapIcon(type, icon),
      // The layers compare texts.
      active: String(active),
      ...(num !== undefined && { fishNum: num }),
    },
  }
}

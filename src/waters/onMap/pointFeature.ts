import type { Feature } from 'geojson'
import { type Gcj02, gcj02 } from '../../base/coordinates'
import {
  listOf,
  map,
  named,
  number,
  optional,
  record,
  text,
  textOrEmpty,
  wholeMap,
  wholeNumber,
} from '../../base/readers'
import { placeKey, pointDot, pointMapIcon } from '../place'

/** A fishing place, a shop, a station … */
export interface PointFeature {
  id: string
  placeType: number
  name: string
  position: Gcj02
  /** Catches that were made there; missing where nobody counts them. */
  num?: number
  /** Only of markers: which of their pictures. */
  icon?: string
  /** Only of tide stations whose number is not their id. */
  stationNo?: string
}

const readPoint = map(
  record({
    id: text,
    name: textOrEmpty,
    lat: number,
    lon: number,
    num: optional(wholeNumber),
    icon: optional(text),
    stationNo: named(['stationNo', 'station_no'], optional(text)),
  }),
  ({ lat, lon, ...point }) => ({ ...point, position: gcj02(lat, lon) }),
)

/** The server sorts its points by type. */
export const readPointGroups = map(
  listOf(record({ placeType: named('type', wholeNumber), geoData: listOf(readPoint, wholeMap) })),
  (groups): PointFeature[] =>
    groups.flatMap(({ placeType, geoData }) => geoData.map(point => ({ ...point, placeType }))),
)

export function pointOnMap(point: PointFeature, active: boolean): Feature {
  const { placeType, name, position, num, icon } = point
  return {
    type: 'Feature',
    geometry: { type: 'Point', coordinates: [position.lng, position.lat] },
    properties: {
      key: placeKey(point),
      name,
      placeType,
      displayIconSmall: pointDot(placeType, icon),
      displayIcon: pointMapIcon(placeType, icon),
      // The layers compare texts.
      active: String(active),
      ...(num !== undefined && { fishNum: num }),
    },
  }
}

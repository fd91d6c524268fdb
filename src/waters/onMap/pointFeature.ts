import type { Feature } from 'geojson'
import { readGcj02 } from '../../base/coordinates'
import {
  flat,
  listOf,
  map,
  named,
  optional,
  type RecordOf,
  record,
  text,
  textOrEmpty,
  wholeMap,
  wholeNumber,
} from '../../base/readers'
import { placeKey, pointDot, pointMapIcon } from '../place'

const point = {
  id: text,
  name: textOrEmpty,
  position: flat(readGcj02),
  /** Catches that were made there; missing where nobody counts them. */
  num: optional(wholeNumber),
  /** Only of markers: which of their pictures. */
  icon: optional(text),
  /** Only of tide stations whose number is not their id. */
  stationNo: named(['stationNo', 'station_no'], optional(text)),
}
/** A fishing place, a shop, a station … */
type PointFeature = RecordOf<typeof point> & { placeType: number }

/** The server sorts its points by type. */
export const readPointGroups = map(
  listOf(record({ placeType: named('type', wholeNumber), geoData: listOf(record(point), wholeMap) })),
  (groups): PointFeature[] =>
    groups.flatMap(({ placeType, geoData }) => geoData.map(each => ({ ...each, placeType }))),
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

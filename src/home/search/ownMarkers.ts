/*
 * Turns a marker of the user into the shape that server results have, so that one row component
 * can draw both. Name, address and picture are worked out from the marker at each call, and the
 * distance from the user's position at that time.
 */
import { convertCoordinates } from '../../base/coordinates'
import { currentLocation } from '../../location/currentLocation'
import type { MapObject } from '../../objects/mapObject'
import { markerAddress } from '../../objects/markers/markerAddress'
import { positionOf } from '../../objects/markers/markerFeature'
import { markerPicture, markerPictureName } from '../../objects/markers/markerPicture'
import { markerStyleFromJson } from '../../objects/markers/markerStyle'
import { objectName } from '../../objects/objectNames'
import { haversineMeters } from '../../shared/distance'
import { placeKind } from '../../shared/placeKind'
import type { MapSearchResult } from './searchResult'

/** One of the user's own markers, as the search lists it. */
export function markerResult(marker: MapObject): MapSearchResult {
  // A MapSearchResult holds GCJ-02, so the marker's position is converted whatever system it is
  // in.
  const position = convertCoordinates(positionOf(marker), 'gcj02')
  // Without an exact position this is undefined, and so is the distance, which the row then leaves
  // out.
  const user = currentLocation.exactPosition
  return {
    id: marker.id,
    name: objectName(marker),
    placeType: placeKind.marker,
    typeName: '标记',
    position,
    distance: user && haversineMeters(user, position),
    address: markerAddress(marker) ?? '',
    icon: markerPicture(markerPictureName(markerStyleFromJson(marker.style))),
  }
}

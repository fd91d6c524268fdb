import type { Feature, Geometry } from 'geojson'
import { convertCoordinates, isValidPosition, type Position, positionsIn } from '../base/coordinates'
import type { LooseRecord } from '../base/readers'

export interface EmbeddedMapMarker {
  id: string
  position: Position
  /** Written under the picture. */
  title?: string
  /** The address of its picture, when the map's own is not meant. */
  icon?: string
  properties?: LooseRecord
}

/** An area or a line. */
export interface EmbeddedMapPolygon {
  id: string
  /** In WGS-84, as the server tells the shapes of waters and ban zones. */
  geometry: Geometry
  /** From 0, only the outline, to 1. */
  fillOpacity: number
}

export interface EmbeddedMapIconStyle {
  iconPath?: string
  iconSize?: number
  iconAnchor?: 'center' | 'bottom' | 'top'
}

/** Markers whose position makes no sense are left out, the others stay. */
const validMarkers = (markers: readonly EmbeddedMapMarker[]) =>
  markers.filter(({ position }) => isValidPosition(position))

export const positionsOfMarkers = (markers: readonly EmbeddedMapMarker[]): Position[] =>
  validMarkers(markers).map(({ position }) => position)

/** In GCJ-02. Pictures go by their whole address. */
export function markerFeatures(
  markers: readonly EmbeddedMapMarker[],
  style: EmbeddedMapIconStyle,
): Feature[] {
  return validMarkers(markers).map(({ id, position, title, icon, properties }) => {
    const { lng, lat } = convertCoordinates(position, 'gcj02')
    const { iconPath, ...look } = style
    return {
      type: 'Feature',
      properties: { ...look, icon: icon || iconPath, ...properties, id, title },
      geometry: { type: 'Point', coordinates: [lng, lat] },
    }
  })
}

export const polygonFeatures = (polygons: readonly EmbeddedMapPolygon[]): Feature[] =>
  polygons.map(({ id, geometry, fillOpacity }) => ({
    type: 'Feature',
    properties: { id, fillOpacity },
    geometry,
  }))

/** Every place that a view of all the content has to hold. */
export function positionsOf(polygons: readonly EmbeddedMapPolygon[]): Position[] {
  return polygons.flatMap(({ geometry }) => pointsOf(geometry)).filter(isValidPosition)
}

const pointsOf = (geometry: Geometry): Position[] =>
  geometry.type === 'GeometryCollection'
    ? geometry.geometries.flatMap(pointsOf)
    : positionsIn(geometry.coordinates)

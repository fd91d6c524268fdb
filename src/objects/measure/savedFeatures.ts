import type { Feature, Geometry } from 'geojson'
import type { MapObject } from '../mapObject'
import { formatArea } from './measureMath'
import { geometryOf, type Measurement, measurementOf } from './measureRecord'
import { colours } from './runningFeatures'

/** A shape, its edge and its label, each of which knows whose it is. */
export function savedFeatures(object: MapObject): Feature[] {
  const saved = measurementOf(object)
  if (!saved) return []
  const { kind, points, style } = saved
  const properties = {
    measure_id: object.id,
    ...colours(style),
    z_index: style.zIndex,
    show_above_base: style.showAboveBaseMap,
  }
  const feature = (geometry: Geometry, more = {}): Feature => ({
    type: 'Feature',
    geometry,
    properties: { ...properties, ...more },
  })
  const edge = kind === 'area' ? [...points, points[0]!] : points
  const features = [feature(geometryOf('distance', edge))]
  if (kind === 'area') features.push(feature(geometryOf('area', points)))
  const label = labelOf(saved)
  // One point for each, or every tile would write the name of its part of a lake.
  if (label)
    features.push(feature({ type: 'Point', coordinates: labelPlace(object, saved) }, { label_text: label }))
  return features
}

function labelOf({ kind, name, style, areaSquareMeters }: Measurement): string {
  const lines = [
    style.showNameLabel && name.trim(),
    kind === 'area' && style.showAreaValue && formatArea(areaSquareMeters),
  ]
  return lines.filter(Boolean).join('\n')
}

/** The middle of an area; halfway along a line. */
function labelPlace(
  { centroidLat, centroidLon }: MapObject,
  { kind, points }: Measurement,
): [number, number] {
  if (kind === 'area') return [centroidLon, centroidLat]
  const before = points[Math.ceil(points.length / 2) - 1]!
  const after = points[Math.floor(points.length / 2)]!
  return [(before.lng + after.lng) / 2, (before.lat + after.lat) / 2]
}

import type { Feature, Geometry } from 'geojson'
import { zoomRanges } from '../../map/styleParts'
import type { MapObject } from '../mapObject'
import { areaText } from './measureMath'
import { geometryOf, type Measurement, measurementOf } from './measureRecord'
import { colours } from './runningFeatures'

/** Pixels. What is smaller is drawn as a dot, so that thousands of them are drawn quickly. */
const smallestShape = 12

/** A measurement as it looks from this whole number of zoom on. Each feature has the measurement's id, for taps. */
export function savedFeatures(object: MapObject, level: number): Feature[] {
  const saved = measurementOf(object)
  if (!saved) return []
  const { kind, points, style } = saved
  const feature = (geometry: Geometry, more = {}): Feature => ({
    type: 'Feature',
    geometry,
    properties: {
      measure_id: object.id,
      ...colours(style),
      z_index: style.zIndex,
      show_above_base: style.showAboveBaseMap,
      ...more,
    },
  })
  // The name stands at a point of its own. On the area, each map tile that it crosses would write it again.
  const middle = (more: object) => feature({ type: 'Point', coordinates: middleOf(object, saved) }, more)
  const label = labelOf(saved)
  if (sizeAt(level, object) < smallestShape)
    return [middle({ dot: true, label_text: level < zoomRanges.near[0] ? '' : label })]
  const edge = feature(geometryOf('distance', kind === 'area' ? [...points, points[0]!] : points))
  return [
    ...(kind === 'area' ? [feature(geometryOf('area', points))] : []),
    edge,
    ...(label ? [middle({ label_text: label })] : []),
  ]
}

/** Its longer side in pixels. */
function sizeAt(zoom: number, { bboxMinLon, bboxMaxLon, bboxMinLat, bboxMaxLat }: MapObject): number {
  const degrees = Math.max(bboxMaxLon - bboxMinLon, bboxMaxLat - bboxMinLat)
  return (degrees / 360) * 512 * 2 ** zoom
}

function labelOf({ kind, name, style, ...figures }: Measurement): string {
  const lines = [
    style.showNameLabel && name.trim(),
    kind === 'area' && style.showAreaValue && areaText(figures),
  ]
  return lines.filter(Boolean).join('\n')
}

/** Of a line, halfway along it. */
function middleOf({ centroidLat, centroidLon }: MapObject, { kind, points }: Measurement): [number, number] {
  if (kind === 'area') return [centroidLon, centroidLat]
  const before = points[Math.ceil(points.length / 2) - 1]!
  const after = points[Math.floor(points.length / 2)]!
  return [(before.lng + after.lng) / 2, (before.lat + after.lat) / 2]
}

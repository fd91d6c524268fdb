import type { Feature, Geometry } from 'geojson'
import type { Wgs84 } from '../../base/coordinates'
import { fewestPoints, type MeasureKind } from './measureMath'
import { geometryOf, type MeasureStyle } from './measureRecord'

interface Running {
  kind?: MeasureKind
  /** An area that has been closed ends with its first point. */
  points: readonly Wgs84[]
  corners: readonly Wgs84[]
  /** Where a point at the cross would stand. */
  next?: Wgs84
  /** That point would close the area. */
  closing: boolean
  style: MeasureStyle
}

/** The points, the way through them, and dashed the way to where the next one would stand. */
export function runningFeatures({ kind, points, corners, next, closing, style }: Running): Feature[] {
  const feature = (kind: string, geometry: Geometry, more = {}): Feature => ({
    type: 'Feature',
    geometry,
    properties: { kind, ...colours(style), ...more },
  })
  const features = corners.map(({ lng, lat }) => feature('point', { type: 'Point', coordinates: [lng, lat] }))
  if (points.length >= 2) features.push(feature('line', geometryOf('distance', points)))
  if (next) {
    const wayBack = kind === 'area' && corners.length >= 2 && !closing ? corners.slice(0, 1) : []
    const way: Wgs84[] = [corners.at(-1)!, next, ...wayBack]
    features.push(feature('preview-line', geometryOf('distance', way), { snap_active: closing }))
  }
  if (kind === 'area' && corners.length >= fewestPoints.area)
    features.push(feature('polygon', geometryOf('area', corners)))
  return features
}

/** As the layers name them. */
export const colours = ({ strokeColorHex, fillColorHex, strokeWidth }: MeasureStyle) => ({
  stroke_color: strokeColorHex,
  fill_color: fillColorHex,
  stroke_width: strokeWidth,
})

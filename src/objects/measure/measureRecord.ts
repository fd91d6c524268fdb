import type { LineString, Polygon } from 'geojson'
import { positionsIn, type Wgs84 } from '../../base/coordinates'
import { type LooseRecord, map, named, number, orElse, record, yesNo } from '../../base/readers'
import { canonicalHexColor } from '../hexColor'
import { type MapObject, placedAt } from '../mapObject'
import { highestZoom, inOrder, readOnce, within } from '../storedStyle'
import { type Figures, fewestPoints, figuresOf, isSamePlace, type MeasureKind } from './measureMath'

const colour = orElse(canonicalHexColor, '#FF8A00')
const shown = orElse(yesNo, true)

const readStyle = record({
  strokeColorHex: named(['strokeColorHex', 'color'], colour),
  fillColorHex: named(['fillColorHex', 'fillColor'], colour),
  /** Pixels. */
  strokeWidth: within(1, 12, 6),
  /** Measurements with a greater one are drawn above the others. */
  zIndex: map(within(0, 10, 3), Math.round),
  minDisplayZoom: within(0, highestZoom, 3),
  maxDisplayZoom: within(0, highestZoom, 18),
  showNameLabel: shown,
  showAreaValue: shown,
  visibleOnMap: shown,
  showAboveBaseMap: shown,
})

/** How a measurement looks on the map, in its stored form. */
export type MeasureStyle = NonNullable<ReturnType<typeof readStyle>>

/** Usual values stand for what is missing or cannot be read. */
export function measureStyleOf(kind: MeasureKind, stored: LooseRecord): MeasureStyle {
  const style = readStyle(stored)!
  return { ...inOrder(style), showAreaValue: kind === 'area' && style.showAreaValue }
}

/** What a stored distance or area says. */
export interface Measurement extends Figures {
  kind: MeasureKind
  /** An area's corners, each once. */
  points: readonly Wgs84[]
  name: string
  style: MeasureStyle
}

export const kindNames: Record<MeasureKind, string> = { distance: '距离测量', area: '面积测量' }

export const toolNames: Record<MeasureKind, string> = { distance: '测距离', area: '测面积' }

export const objectTypes = { distance: 'measure_distance', area: 'measure_area' } as const

/** Missing for markers, and for shapes that cannot be read. */
export const measurementOf = readOnce((object: MapObject): Measurement | undefined => {
  if (object.objectType === 'marker') return undefined
  const kind = object.objectType === 'measure_area' ? 'area' : 'distance'
  const points = pointsIn(kind, object.geometry)
  if (points.length < fewestPoints[kind]) return undefined
  const measured = figuresOf(kind, points)
  return {
    kind,
    points,
    name: object.title || kindNames[kind],
    style: measureStyleOf(kind, object.style),
    lengthMeters: number(object.metrics.lengthMeters) ?? measured.lengthMeters,
    areaSquareMeters: number(object.metrics.areaSquareMeters) ?? measured.areaSquareMeters,
    isCrossing: measured.isCrossing,
  }
})

function pointsIn(kind: MeasureKind, { type, coordinates }: LooseRecord): readonly Wgs84[] {
  if (kind === 'distance') return type === 'LineString' ? positionsIn(coordinates) : []
  const outerRing = type === 'Polygon' && Array.isArray(coordinates) ? coordinates[0] : []
  return withoutReturn(positionsIn(outerRing))
}

/** Takes off the last point of a ring when it repeats the first. */
export function withoutReturn(ring: readonly Wgs84[]): readonly Wgs84[] {
  const [first] = ring
  const last = ring.at(-1)
  return first && last && ring.length > 1 && isSamePlace(first, last) ? ring.slice(0, -1) : ring
}

/** The fields of an object that hold what has been drawn. */
export function storedShape(kind: MeasureKind, points: readonly Wgs84[]) {
  const { lengthMeters, areaSquareMeters } = figuresOf(kind, points)
  return { ...placedAt(geometryOf(kind, points)), metrics: { lengthMeters, areaSquareMeters } }
}

export function geometryOf(kind: MeasureKind, points: readonly Wgs84[]): LineString | Polygon {
  const path = points.map(({ lat, lng }) => [lng, lat])
  return kind === 'area'
    ? { type: 'Polygon', coordinates: [[...path, ...path.slice(0, 1)]] }
    : { type: 'LineString', coordinates: path }
}

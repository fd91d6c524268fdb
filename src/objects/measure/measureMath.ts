import type { Wgs84 } from '../../base/coordinates'
import { meanOf } from '../../base/numbers'
import { wayLengthMeters } from '../../shared/distance'

export type MeasureKind = 'distance' | 'area'

/** The fewest points that make a line, or an area. */
export const fewestPoints: Record<MeasureKind, number> = { distance: 2, area: 3 }

/** Of the line, or of the area's edge. */
function pathLengthMeters(kind: MeasureKind, points: readonly Wgs84[]): number {
  const closed = kind === 'area' && points.length >= fewestPoints.area
  return wayLengthMeters(closed ? [...points, points[0]!] : points)
}

const earthRadius = 6378137
const radians = Math.PI / 180

/** On a plane that touches the earth at the area's own latitude. */
function polygonAreaSquareMeters(points: readonly Wgs84[]): number {
  const [first] = points
  if (!first || points.length < fewestPoints.area) return 0
  const latitude = meanOf(points.map(({ lat }) => lat))
  // Counted from the first point: with the large numbers of whole coordinates, rounding would spoil a small area.
  const corners = points.map(({ lat, lng }) => ({
    x: (lng - first.lng) * radians * earthRadius * Math.cos(latitude * radians),
    y: (lat - first.lat) * radians * earthRadius,
  }))
  const twice = corners.reduce((sum, { x, y }, index) => {
    const next = corners[(index + 1) % corners.length]!
    return sum + x * next.y - next.x * y
  }, 0)
  return Math.abs(twice) / 2
}

export interface Figures {
  /** Of an area, its edge. */
  lengthMeters: number
  areaSquareMeters: number
}

export const figuresOf = (kind: MeasureKind, points: readonly Wgs84[]): Figures => ({
  lengthMeters: pathLengthMeters(kind, points),
  areaSquareMeters: kind === 'area' ? polygonAreaSquareMeters(points) : 0,
})

export const formatDistanceShort = (metres: number) =>
  metres < 1000 ? `${metres.toFixed(1)} m` : `${(metres / 1000).toFixed(2)} km`

export const formatArea = (squareMetres: number) =>
  squareMetres < 1e6 ? `${squareMetres.toFixed(1)} m²` : `${(squareMetres / 1e6).toFixed(3)} km²`

/** The one figure that the user wants to know. */
export const resultText = (kind: MeasureKind, { lengthMeters, areaSquareMeters }: Figures) =>
  kind === 'area' ? formatArea(areaSquareMeters) : formatDistanceShort(lengthMeters)

/** Within a centimetre. */
export const isSamePlace = (a: Wgs84, b: Wgs84) =>
  Math.abs(a.lat - b.lat) < 1e-7 && Math.abs(a.lng - b.lng) < 1e-7

function metresPerPixel(latitude: number, zoom: number): number {
  return (Math.cos(latitude * radians) * 2 * Math.PI * earthRadius) / (512 * 2 ** zoom)
}

/** A tap so near to the first point means that point: 24 pixels, but 8 to 80 m, and never less than 12 pixels. */
export function snapRadiusMeters(latitude: number, zoom: number): number {
  const pixel = metresPerPixel(latitude, zoom)
  return Math.max(12 * pixel, Math.min(80, Math.max(8, 24 * pixel)))
}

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

interface Corner {
  x: number
  y: number
}

/** In metres, on a plane that touches the earth at the area's own latitude. */
function cornersOf(points: readonly Wgs84[]): Corner[] {
  const [first] = points
  if (!first || points.length < fewestPoints.area) return []
  const latitude = meanOf(points.map(({ lat }) => lat))
  // Counted from the first point: with the large numbers of whole coordinates, rounding would spoil a small area.
  return points.map(({ lat, lng }) => ({
    // The short way, also over the date line.
    x: (((lng - first.lng + 540) % 360) - 180) * radians * earthRadius * Math.cos(latitude * radians),
    y: (lat - first.lat) * radians * earthRadius,
  }))
}

const areaOf = (corners: readonly Corner[]) =>
  Math.abs(corners.reduce((sum, corner, index) => sum + cross(corner, nextOf(corners, index)), 0)) / 2

const nextOf = (corners: readonly Corner[], index: number) => corners[(index + 1) % corners.length]!
const cross = (a: Corner, b: Corner) => a.x * b.y - b.x * a.y

/** On which side of a line from one corner to the next a third one lies. */
const sideOf = (from: Corner, to: Corner, { x, y }: Corner) =>
  Math.sign(cross({ x: to.x - from.x, y: to.y - from.y }, { x: x - from.x, y: y - from.y }))

/** Whether the edge crosses itself; then nobody can say which area is meant. */
const isCrossing = (corners: readonly Corner[]) =>
  corners.some((a, index) => {
    const b = nextOf(corners, index)
    return corners.slice(index + 2).some((c, later) => {
      const d = nextOf(corners, index + 2 + later)
      return sideOf(a, b, c) * sideOf(a, b, d) < 0 && sideOf(c, d, a) * sideOf(c, d, b) < 0
    })
  })

export interface Figures {
  /** Of an area, its edge. */
  lengthMeters: number
  areaSquareMeters: number
  /** The area's edge crosses itself. */
  isCrossing?: boolean
}

export function figuresOf(kind: MeasureKind, points: readonly Wgs84[]): Figures {
  const corners = kind === 'area' ? cornersOf(points) : []
  return {
    lengthMeters: pathLengthMeters(kind, points),
    areaSquareMeters: areaOf(corners),
    isCrossing: isCrossing(corners),
  }
}

export const formatDistanceShort = (metres: number) =>
  metres < 1000 ? `${metres.toFixed(1)} m` : `${(metres / 1000).toFixed(2)} km`

export const formatArea = (squareMetres: number) =>
  squareMetres < 1e6 ? `${squareMetres.toFixed(1)} m²` : `${(squareMetres / 1e6).toFixed(3)} km²`

/** The one figure that the user wants to know. */
export const resultText = (kind: MeasureKind, figures: Figures) =>
  kind === 'area' ? areaText(figures) : formatDistanceShort(figures.lengthMeters)

export const areaText = ({ areaSquareMeters, isCrossing }: Figures) =>
  isCrossing ? '边线交叉' : formatArea(areaSquareMeters)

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

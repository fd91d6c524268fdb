import type { FeatureCollection, Polygon } from 'geojson'
import type { Wgs84 } from '../../../src/common/coordinates'
import { distanceToSegment } from '../../../src/common/lines'
import { readGeography } from './geographyFiles'
import { lakes, rivers } from './waters'

type Line = [lng: number, lat: number][]

/** Degrees of latitude in a metre. */
const METRE = 1 / 111_000

interface Shore {
  line: Line
  west: number
  south: number
  east: number
  north: number
}

let shores: Shore[] | undefined

/** Read when first asked for: coasts of the sea and of islands, lakes and rivers. */
function allShores(): Shore[] {
  const coast = (name: string) =>
    readGeography<FeatureCollection<Polygon>>(name).features.flatMap(
      feature => feature.geometry.coordinates as Line[],
    )
  const isHome = ([lng, lat]: [number, number]) => lng > 117.4 && lng < 119.2 && lat > 23.9 && lat < 25.1
  const lines = [
    ...coast('land-home').map(line => withoutCuts(line)),
    ...coast('land').map(line => withoutCuts(line).filter(point => !isHome(point))),
    ...lakes.flatMap(lake => lake.rings),
    ...rivers.map(river => river.line),
  ]
  return lines.flatMap(inPieces)
}

/** Land ends straight at the border of its data; those corners are no shore. */
const withoutCuts = (line: Line) =>
  line.filter(
    ([lng, lat]) => ![117.4, 119.2, 105, 127].includes(lng) && ![23.9, 25.1, 17.5, 42].includes(lat),
  )

/** Short enough that most of them are out of the question at once. */
function inPieces(line: Line): Shore[] {
  const pieces: Shore[] = []
  for (let i = 0; i < line.length - 1; i += 40) {
    const piece = line.slice(i, i + 41)
    const lngs = piece.map(([lng]) => lng)
    const lats = piece.map(([, lat]) => lat)
    pieces.push({
      line: piece,
      west: Math.min(...lngs),
      south: Math.min(...lats),
      east: Math.max(...lngs),
      north: Math.max(...lats),
    })
  }
  return pieces
}

/** Whether some shore, of the sea or inland, lies within so many metres. */
export function isNearWater({ lat, lng }: Wgs84, metres: number): boolean {
  shores ??= allShores()
  const reach = metres * METRE
  const shrink = Math.cos((lat * Math.PI) / 180)
  const flat = ([x, y]: [number, number]): [number, number] => [(x - lng) * shrink, y - lat]
  return shores.some(
    ({ line, west, south, east, north }) =>
      lng > west - 2 * reach &&
      lng < east + 2 * reach &&
      lat > south - reach &&
      lat < north + reach &&
      line.some((point, i) => {
        const next = line[i + 1]
        if (!next || Math.abs(next[0] - point[0]) + Math.abs(next[1] - point[1]) > 0.1) return false
        return distanceToSegment([0, 0], flat(point), flat(next)) < reach
      }),
  )
}

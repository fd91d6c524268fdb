import type { FeatureCollection, Polygon } from 'geojson'
import type { Wgs84 } from '../../../src/base/coordinates'
import { readGeography } from './geographyFiles'
import { metresToLine } from './outlines'
import { lakes, rivers } from './waters'

type Line = [lng: number, lat: number][]

let shores: Line[] | undefined

/** Read when first asked for: coasts of the sea and of islands, lakes and rivers. */
function allShores(): Line[] {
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
const inPieces = (line: Line): Line[] =>
  Array.from({ length: Math.ceil((line.length - 1) / 40) }, (_, i) => line.slice(i * 40, i * 40 + 41))

/** Metres. */
const near = 500

/** Whether some shore, of the sea or inland, lies close by. */
export function isNearWater(at: Wgs84): boolean {
  shores ??= allShores()
  return shores.some(line => metresToLine(at, line, near, 0.1) < near)
}

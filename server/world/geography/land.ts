import type { FeatureCollection, MultiPolygon, Polygon } from 'geojson'
import type { Wgs84 } from '../../../src/base/coordinates'
import { readGeography } from './geographyFiles'
import { covers } from './outlines'

export type Line = [lng: number, lat: number][]

interface Region {
  land: Line[][]
  /** Whether a point lies within its borders. Land ends straight at them; those corners are no shore. */
  reaches(lng: number, lat: number): boolean
}

const region = (file: string, [west, south, east, north]: [number, number, number, number]): Region => ({
  land: readGeography<FeatureCollection<Polygon | MultiPolygon>>(file).features.flatMap(
    ({ geometry }) =>
      (geometry.type === 'Polygon' ? [geometry.coordinates] : geometry.coordinates) as Line[][],
  ),
  reaches: (lng, lat) => lng > west && lng < east && lat > south && lat < north,
})

let regions: Region[] | undefined

/** Read when first asked for; the more exact ones come first. */
function allRegions(): Region[] {
  regions ??= [
    region('land-home', [117.4, 23.9, 119.2, 25.1]),
    region('land', [105, 17.5, 127, 42]),
    region('land-rest', [73, 17.5, 136, 54]),
    region('land-world', [-180, -90, 180, 90]),
  ]
  return regions
}

const regionAt = (lng: number, lat: number) => allRegions().find(({ reaches }) => reaches(lng, lat))

/** Land has its lakes and rivers in it. */
export const isOnSea = (at: Wgs84): boolean =>
  regionAt(at.lng, at.lat)?.land.some(rings => covers(rings, at)) === false

let coasts: Line[] | undefined

/** Of the sea and of its islands, in pieces. */
export function allCoasts(): Line[] {
  coasts ??= allRegions().flatMap(region =>
    region.land
      .flat()
      .map(line => line.filter(([lng, lat]) => regionAt(lng, lat) === region))
      .flatMap(inPieces),
  )
  return coasts
}

/** Short enough that most of them are out of the question at once. */
export const inPieces = (line: Line): Line[] =>
  Array.from({ length: Math.ceil((line.length - 1) / 40) }, (_, i) => line.slice(i * 40, i * 40 + 41))

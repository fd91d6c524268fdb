import type { FeatureCollection, MultiPolygon, Polygon } from 'geojson'
import type { Wgs84 } from '../../../src/base/coordinates'
import { readGeography } from './geographyFiles'
import { covers, metresToLine } from './outlines'
import { lakes, riverAreas, rivers } from './waters'

type Line = [lng: number, lat: number][]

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
    region('land-world', [-180, -90, 180, 90]),
  ]
  return regions
}

const regionAt = (lng: number, lat: number) => allRegions().find(({ reaches }) => reaches(lng, lat))

let shores: Line[] | undefined

/** Coasts of the sea and of islands, lakes and rivers. */
function allShores(): Line[] {
  const coasts = allRegions().flatMap(region =>
    region.land.flat().map(line => line.filter(([lng, lat]) => regionAt(lng, lat) === region)),
  )
  return [...coasts, ...lakes.flatMap(({ rings }) => rings), ...rivers.map(({ line }) => line)].flatMap(
    inPieces,
  )
}

/** Short enough that most of them are out of the question at once. */
const inPieces = (line: Line): Line[] =>
  Array.from({ length: Math.ceil((line.length - 1) / 40) }, (_, i) => line.slice(i * 40, i * 40 + 41))

/** Metres. */
const near = 500

/** Whether a place lies on water, or close to some shore, of the sea or inland. */
export function isNearWater(at: Wgs84): boolean {
  shores ??= allShores()
  return isOnWater(at) || shores.some(line => metresToLine(at, line, near, 0.1) < near)
}

const isOnWater = (at: Wgs84) =>
  [...lakes, ...riverAreas].some(({ rings }) => covers(rings, at)) ||
  regionAt(at.lng, at.lat)?.land.some(rings => covers(rings, at)) === false

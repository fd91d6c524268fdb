import type { FeatureCollection, LineString, Polygon } from 'geojson'
import { type Wgs84, wgs84 } from '../../../src/base/coordinates'
import { wayLengthMeters } from '../../../src/shared/distance'
import { readGeography } from './geographyFiles'
import { closestOn, covers, extentOf, isInside } from './outlines'
import { reservoirs } from './reservoirs'

interface Body {
  /** Unique over all waters and places. */
  id: number
  name: string
  /** A point on the water: a river's middle, a lake's shore or centre. */
  center: Wgs84
}

export interface Lake extends Body {
  kind: 'lake' | 'reservoir'
  areaKm2: number
  /** The shore, then islands; longitude and latitude, WGS-84. */
  rings: [number, number][][]
}

export interface River extends Body {
  kind: 'river' | 'canal'
  /** Some rivers come in several pieces: the id of the first, which stands for all of them. */
  wholeId: number
  /** 1 is the largest. */
  rank: number
  lengthM: number
  line: [number, number][]
}

interface LakeProperties {
  name?: string
  area: number
}

interface RiverProperties {
  name?: string
  rank: number
  canal?: boolean
  /** Another river has the same name. */
  namesake?: boolean
}

/** Largest first; only those with a name can be found and opened. */
export const lakes: Lake[] = [
  ...lakesIn('lakes'),
  ...reservoirs.map(({ name, areaKm2, ring }) => ({ name, areaKm2, rings: [ring] })),
  // New ones come last, since the order makes the ids.
  ...lakesIn('great-lakes'),
  ...lakesIn('lakes-rest'),
]
  .map((lake, i) => ({
    ...lake,
    id: 100001 + i,
    kind: lake.name.endsWith('水库') ? ('reservoir' as const) : ('lake' as const),
    center: middleOf(lake.rings),
  }))
  .sort((a, b) => b.areaKm2 - a.areaKm2)

const firstPieces = new Map<string, number>()

/** New ones come last here, too. */
export const rivers: River[] = ['rivers', 'rivers-rest']
  .flatMap(riversIn)
  .map(({ properties, geometry }, i) => {
    const line = geometry.coordinates as [number, number][]
    const [lng, lat] = line[Math.floor(line.length / 2)]!
    const { name = '', namesake } = properties
    const id = 200001 + i
    const whole = name && `${name} ${namesake}`
    const wholeId = (whole && firstPieces.get(whole)) || id
    firstPieces.set(whole, wholeId)
    return {
      id,
      wholeId,
      name,
      kind: properties.canal ? 'canal' : 'river',
      rank: properties.rank,
      lengthM: Math.round(lengthOf(line)),
      line,
      center: wgs84(lat, lng),
    }
  })

/** From where all of China is in view, only great waters are shown: the names of its cities need the room. */
export const showsFrom = (zoom: number, water: Lake | River) =>
  zoom >= 5 ||
  ('line' in water ? water.lengthM >= 6_400_000 / 2 ** zoom : water.areaKm2 >= 100_000 / 4 ** zoom)

function lakesIn(file: string) {
  const { features } = readGeography<FeatureCollection<Polygon, LakeProperties>>(file)
  return features.map(({ properties, geometry }) => ({
    name: properties.name ?? '',
    areaKm2: properties.area,
    rings: geometry.coordinates as [number, number][][],
  }))
}

function riversIn(file: string) {
  return readGeography<FeatureCollection<LineString, RiverProperties>>(file).features
}

/** Rivers wide enough for the data to know both their banks. */
export const riverAreas = ['river-areas', 'river-areas-rest'].flatMap(file =>
  readGeography<FeatureCollection<Polygon, { name?: string }>>(file).features.map(
    ({ properties, geometry }) => ({
      name: properties.name ?? '',
      rings: geometry.coordinates as [number, number][][],
    }),
  ),
)

/** The name of the lake or wide river that a point lies on. */
export const waterNameAt = (at: Wgs84): string | undefined =>
  [...lakes, ...riverAreas].find(({ name, rings }) => name && covers(rings, at))?.name

const wideWaters = [...riverAreas, ...lakes].map(({ rings }) => ({
  shore: rings[0]!,
  ...extentOf(rings[0]!),
}))

/** Whether a point lies within the outlines of a lake or wide river, islands and all. */
export const isOnWideWater = (lng: number, lat: number): boolean =>
  wideWaters.some(({ shore, west, east }) => lng > west && lng < east && isInside(shore, lng, lat))

/** Where a lake bends round land or has an island in its middle, the shore that is closest to that. */
function middleOf(rings: Lake['rings']): Wgs84 {
  const center = middle(rings[0]!)
  return covers(rings, center) ? center : closestOn(rings, center)
}

/** The centre of the ring's surface. */
function middle(ring: [number, number][]): Wgs84 {
  let [area, x, y] = [0, 0, 0]
  const [x0, y0] = ring[0]!
  ring.forEach(([lng, lat], i) => {
    const [nextLng, nextLat] = ring[(i + 1) % ring.length]!
    const part = (lng - x0) * (nextLat - y0) - (nextLng - x0) * (lat - y0)
    area += part
    x += part * (lng + nextLng - 2 * x0)
    y += part * (lat + nextLat - 2 * y0)
  })
  return wgs84(y0 + y / (3 * area), x0 + x / (3 * area))
}

function lengthOf(line: [number, number][]): number {
  return wayLengthMeters(line.map(([lng, lat]) => wgs84(lat, lng)))
}

import { canonicalCoordinateType, type System } from '../base/coordinates'
import {
  listOf,
  map,
  number,
  oneOf,
  optional,
  orElse,
  type Reader,
  record,
  text,
  wholeNumber,
} from '../base/readers'

/** The makers of tiles whose maps are told apart, by the domains that they serve them from. */
const xingtuDomain = 'geovisearth.com'
const amapDomains = ['autonavi.com', 'amap.com']

/** Only what is missing gets the usual value: a source with anything odd in it is not taken at all. */
const usually =
  <T>(usual: T, reader: Reader<T>): Reader<T> =>
  value =>
    value === undefined || value === null ? usual : reader(value)

const zoomLevel = map(wholeNumber, level => (level >= 0 ? Math.min(level, 24) : undefined))
const system: Reader<System> = canonicalCoordinateType

/**
 * An address with a place for x, y and z that leads to a web server; one that begins with a slash leads to
 * the app's own.
 */
export const tileAddress: Reader<string> = map(text, address => {
  if (!['{x}', '{y}', '{z}'].every(part => address.includes(part))) return undefined
  const example = address.replace(/\{\w+\}/g, '1')
  if (/^\/[^/]/.test(example)) return address
  return /^https?:\/\/[^/]/i.test(example) && URL.canParse(example) ? address : undefined
})

/** One base map or road network, in the server's own words. */
export const readMapSource = record({
  id: text,
  name: usually('', value => (typeof value === 'string' ? value.trim() : undefined)),
  tileUrl: tileAddress,
  /** 0 and 1 are base maps, 2 is a road network. */
  tileType: usually(0, map(wholeNumber, oneOf(0, 1, 2))),
  coordinateType: system,
  hostStart: usually(0, wholeNumber),
  hostEnd: usually(0, wholeNumber),
  zoomMin: usually(0, zoomLevel),
  zoomMax: usually(18, zoomLevel),
  tileSize: usually(
    256,
    map(number, size => (size >= 64 && size <= 2048 ? size : undefined)),
  ),
  type: map(orElse(text, 'raster'), oneOf('raster')),
  logo: optional(text),
  /** Whose map it is, or its approval number, to be shown on it. */
  sourcesNum: optional(text),
  /** -1 marks a source of the system, which no user may change. */
  sourcesType: optional(wholeNumber),
})

export type MapSource = NonNullable<ReturnType<typeof readMapSource>>
export const readMapSources = listOf(readMapSource)

/** Stands in when neither the server nor the phone has a map. */
export const fallbackSource: MapSource = {
  id: '0',
  name: 'OpenStreetMap',
  tileUrl: 'https://tile.openstreetmap.org/{z}/{x}/{y}.png',
  tileType: 0,
  coordinateType: 'wgs84',
  hostStart: 0,
  hostEnd: 0,
  zoomMin: 3,
  zoomMax: 18,
  tileSize: 256,
  type: 'raster',
  sourcesNum: '© OpenStreetMap contributors',
  sourcesType: -1,
}

/** One address for each of the source's numbered servers. */
export function expandTileUrls({ tileUrl, hostStart, hostEnd }: MapSource): string[] {
  const on = (server: number) => tileUrl.replaceAll('{serverpart}', String(server))
  if (!tileUrl.includes('{serverpart}')) return [tileUrl]
  if (hostStart === hostEnd) return [on(3)]
  if (hostEnd < hostStart) return [on(hostStart)]
  return Array.from({ length: Math.min(hostEnd - hostStart, 15) + 1 }, (_, index) => on(hostStart + index))
}

/** Of one tile. The engine spreads tiles over a source's servers in the same way. */
export function addressOfTile(source: MapSource, { x, y, z }: Record<'x' | 'y' | 'z', number>): string {
  const addresses = expandTileUrls(source)
  const names: Record<string, number> = { '{x}': x, '{y}': y, '{z}': z }
  return addresses[(x + y) % addresses.length]!.replace(/\{[xyz]\}/g, part => String(names[part]))
}

/** Sources with the same signature draw the same tiles. */
export const rasterSourceSignature = (source: MapSource) =>
  [expandTileUrls(source).join('|'), source.tileSize, source.zoomMin, source.zoomMax].join('::')

/** The camera may go one level beyond the sharpest tiles. */
export const sourceMaxZoom = (source: MapSource) => Math.min(24, source.zoomMax + 1)

export const isSystemSource = (source: MapSource) => source.sourcesType === -1

const isXingtuSource = ({ tileUrl }: MapSource) => tileUrl.includes(xingtuDomain)

const isAmapSource = ({ tileUrl, name }: MapSource) =>
  amapDomains.some(domain => tileUrl.toLowerCase().includes(domain)) || name.includes('高德')

export function isSatelliteSource({ name, tileUrl }: MapSource): boolean {
  const holdsAny = (where: string, parts: string[]) => parts.some(part => where.toLowerCase().includes(part))
  return (
    holdsAny(name, ['卫星', 'satellite', '影像']) ||
    holdsAny(tileUrl, ['/img/', 'imagery', 'tmsids=w', 'style=6'])
  )
}

/** A map that shows roads and names by itself. Users' own sources may be anything, so only a plain name counts. */
export const isRoadMap = (source: MapSource) =>
  /标准|道路|街道|矢量/.test(source.name) && !isSatelliteSource(source)

/** Imagery of 星图地球 is offered only when there is no other base map. */
export function baseMapsOf(sources: readonly MapSource[]): MapSource[] {
  const all = sources.filter(source => source.tileType !== 2)
  const others = all.filter(source => !isXingtuSource(source))
  return others.length > 0 ? others : all
}

export const roadNetworksOf = (sources: readonly MapSource[]) =>
  sources.filter(source => source.tileType === 2)

export function pickDefaultBaseMap(baseMaps: readonly MapSource[]): MapSource | undefined {
  const tiers = [
    (source: MapSource) => isAmapSource(source) && isSatelliteSource(source),
    (source: MapSource) => !isXingtuSource(source) && isSatelliteSource(source),
    isAmapSource,
    (source: MapSource) => !isXingtuSource(source),
    () => true,
  ]
  const tier = tiers.map(belongs => baseMaps.filter(belongs)).find(found => found.length > 0) ?? []
  return tier.toSorted((a, b) => a.id.localeCompare(b.id, 'en', { numeric: true }))[0]
}

/** A road network fits a base map of the same coordinate system, best one from the same server. */
export function matchRoadNetworkOverlay(
  base: MapSource,
  roadNetworks: readonly MapSource[],
): MapSource | undefined {
  const fitting = roadNetworks.filter(roads => roads.coordinateType === base.coordinateType)
  const key = tileAddressKey(base)
  return fitting.find(roads => key !== '' && tileAddressKey(roads) === key) ?? fitting[0]
}

/** The first two parts of the host's name. */
const tileAddressKey = ({ tileUrl }: MapSource) =>
  tileUrl.match(/(?:https?:\/\/)?(?:[\w-]+\.)*?([\w-]+\.[\w-]+)/)?.[1] ?? ''

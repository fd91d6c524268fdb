import type { FeatureCollection, GeoJSON, Geometry } from 'geojson'
import { clamp } from './numbers'
import { map, named, number, type Reader, record } from './readers'

/**
 * WGS-84 is what satellites measure, GCJ-02 the shifted system of Chinese base maps and of the server,
 * BD-09 the further shifted one of a single Chinese map vendor.
 */
export type System = 'wgs84' | 'gcj02' | 'bd09'

/** Degrees. The system is part of the type, so that two of them cannot be mixed. */
export interface Position<S extends System = System> {
  lat: number
  lng: number
  system: S
}
export type Wgs84 = Position<'wgs84'>
export type Gcj02 = Position<'gcj02'>

/** Degrees; `west` is greater than `east` only where a box crosses the date line. */
export interface Box<S extends System = System> {
  west: number
  south: number
  east: number
  north: number
  system: S
}

export const wgs84 = (lat: number, lng: number): Wgs84 => ({ lat, lng, system: 'wgs84' })
export const gcj02 = (lat: number, lng: number): Gcj02 => ({ lat, lng, system: 'gcj02' })

type Names = string | readonly string[]

/** Reads what a record has under these names. Servers and cameras that know no place write zeros. */
export const positionUnder = <P extends Position>(
  make: (lat: number, lng: number) => P,
  lat: Names = ['lat', 'latitude'],
  lng: Names = ['lng', 'lon', 'longitude'],
): Reader<P> =>
  map(record({ lat: named(lat, number), lng: named(lng, number) }), read => {
    const isKnown = isValidPosition(read) && Math.hypot(read.lat, read.lng) >= 1e-6
    return isKnown ? make(read.lat, read.lng) : undefined
  })
export const readWgs84 = positionUnder(wgs84)
export const readGcj02 = positionUnder(gcj02)

/** As questions to the server name it. */
export const latLon = (position?: Gcj02) => ({ lat: position?.lat, lon: position?.lng })

export function convertCoordinates<S extends System>(position: Position, system: S): Position<S> {
  if (isIn(position, system)) return position
  const [lng, lat] = convertPair(position.lng, position.lat, position.system, system)
  return { lat: clamp(lat, -90, 90), lng: wrapLongitude(lng), system }
}

/** Converts the south-west and the north-east corner. The shift differs so little in a box that it stays one. */
export function convertBox<S extends System>(box: Box, system: S): Box<S> {
  const southWest = convertCoordinates({ lat: box.south, lng: box.west, system: box.system }, system)
  const northEast = convertCoordinates({ lat: box.north, lng: box.east, system: box.system }, system)
  return { west: southWest.lng, south: southWest.lat, east: northEast.lng, north: northEast.lat, system }
}

export function boxContains(box: Box, position: Position): boolean {
  const { lat, lng } = convertCoordinates(position, box.system)
  const inLongitude =
    box.west <= box.east ? lng >= box.west && lng <= box.east : lng >= box.west || lng <= box.east
  return inLongitude && lat >= box.south && lat <= box.north
}

function convertGeometry<G extends Geometry>(geometry: G, from: System, to: System): G {
  if (from === to) return geometry
  if (geometry.type === 'GeometryCollection') {
    return { ...geometry, geometries: geometry.geometries.map(part => convertGeometry(part, from, to)) }
  }
  return { ...geometry, coordinates: convertNested(geometry.coordinates, from, to) }
}

/** Heights and other properties stay as they are. */
export function convertGeoJson<G extends GeoJSON>(data: G, from: System, to: System): G
export function convertGeoJson(data: GeoJSON, from: System, to: System): GeoJSON {
  if (from === to) return data
  if (data.type === 'FeatureCollection') return convertCollection(data, from, to)
  if (data.type !== 'Feature') return convertGeometry(data, from, to)
  // Features without a place are allowed to have no geometry.
  return data.geometry ? { ...data, geometry: convertGeometry(data.geometry, from, to) } : data
}

/** The corners of a shape in WGS-84, in their order, however deep its lists lie in one another. */
export function positionsIn(coordinates: unknown): Wgs84[] {
  if (!Array.isArray(coordinates)) return []
  const [lng, lat] = coordinates
  if (typeof lng === 'number' && typeof lat === 'number') return [wgs84(lat, lng)]
  return coordinates.flatMap(positionsIn)
}

/** Reads the many spellings of a system; anything unknown counts as GCJ-02. */
export function canonicalCoordinateType(text: unknown): System {
  const name = String(text ?? '')
    .trim()
    .toLowerCase()
    .replace('-', '')
  if (name === 'wgs' || name === 'wgs84') return 'wgs84'
  if (name === 'bd' || name === 'bd09') return 'bd09'
  return 'gcj02'
}

/** A position that can lie on a map: finite, within the poles and one turn of the globe. */
export function isValidPosition({ lat, lng }: { lat: number; lng: number }): boolean {
  return Math.abs(lat) <= 90 && Math.abs(lng) <= 180
}

function isIn<S extends System>(position: Position, system: S): position is Position<S> {
  return position.system === system
}

function wrapLongitude(lng: number): number {
  return lng >= -180 && lng < 180 ? lng : ((((lng + 180) % 360) + 360) % 360) - 180
}

function convertCollection(data: FeatureCollection, from: System, to: System): FeatureCollection {
  return { ...data, features: data.features.map(feature => convertGeoJson(feature, from, to)) }
}

function convertNested<T>(value: T, from: System, to: System): T
function convertNested(value: unknown, from: System, to: System): unknown {
  if (!Array.isArray(value)) return value
  const [lng, lat, ...others] = value
  if (typeof lng !== 'number' || typeof lat !== 'number') {
    return value.map(part => convertNested(part, from, to))
  }
  return [...convertPair(lng, lat, from, to), ...others]
}

type Pair = [lng: number, lat: number]

/** WGS-84 and BD-09 always meet through GCJ-02. */
function convertPair(lng: number, lat: number, from: System, to: System): Pair {
  if (from === to) return [lng, lat]
  const inGcj02 = from === 'wgs84' ? shift(lng, lat) : from === 'bd09' ? bd09ToGcj02(lng, lat) : [lng, lat]
  const [gcjLng, gcjLat] = inGcj02 as Pair
  if (to === 'wgs84') return shiftBack(gcjLng, gcjLat)
  return to === 'bd09' ? gcj02ToBd09(gcjLng, gcjLat) : [gcjLng, gcjLat]
}

// The ellipsoid of Krasovsky, 1940, on which the shift is defined.
const semiMajorAxis = 6378245
const eccentricitySquared = 0.006693421622965943
const { PI, sin, cos, sqrt, abs } = Math

/** Into GCJ-02. */
function shift(lng: number, lat: number): Pair {
  // Only China is shifted; the bounds belong to it.
  if (lng < 72.004 || lng > 137.8347 || lat < 0.8293 || lat > 55.8271) return [lng, lat]
  const x = lng - 105
  const y = lat - 35
  const radLat = (lat / 180) * PI
  const magic = 1 - eccentricitySquared * sin(radLat) ** 2
  const metresPerRadianNorth = (semiMajorAxis * (1 - eccentricitySquared)) / (magic * sqrt(magic))
  const metresPerRadianEast = (semiMajorAxis / sqrt(magic)) * cos(radLat)
  return [
    lng + (longitudeOffset(x, y) * 180) / (metresPerRadianEast * PI),
    lat + (latitudeOffset(x, y) * 180) / (metresPerRadianNorth * PI),
  ]
}

/**
 * Out of GCJ-02. Each step takes off what the last guess still misses by. The first alone is off by up to three
 * metres, so a marker would move a little with every edit.
 */
function shiftBack(lng: number, lat: number): Pair {
  let guess: Pair = [lng, lat]
  for (let step = 0; step < 4; step++) {
    const [shiftedLng, shiftedLat] = shift(...guess)
    guess = [guess[0] + lng - shiftedLng, guess[1] + lat - shiftedLat]
  }
  return guess
}

/** Metres. */
function latitudeOffset(x: number, y: number): number {
  const waves =
    20 * sin(6 * x * PI) +
    20 * sin(2 * x * PI) +
    20 * sin(y * PI) +
    40 * sin((y / 3) * PI) +
    160 * sin((y / 12) * PI) +
    320 * sin((y * PI) / 30)
  return -100 + 2 * x + 3 * y + 0.2 * y * y + 0.1 * x * y + 0.2 * sqrt(abs(x)) + (waves * 2) / 3
}

/** Metres. */
function longitudeOffset(x: number, y: number): number {
  const waves =
    20 * sin(6 * x * PI) +
    20 * sin(2 * x * PI) +
    20 * sin(x * PI) +
    40 * sin((x / 3) * PI) +
    150 * sin((x / 12) * PI) +
    300 * sin((x / 30) * PI)
  return 300 + x + 2 * y + 0.1 * x * x + 0.1 * x * y + 0.1 * sqrt(abs(x)) + (waves * 2) / 3
}

const bdTurn = (PI * 3000) / 180

function gcj02ToBd09(lng: number, lat: number): Pair {
  const radius = sqrt(lng * lng + lat * lat) + 0.00002 * sin(lat * bdTurn)
  const angle = Math.atan2(lat, lng) + 0.000003 * cos(lng * bdTurn)
  return [radius * cos(angle) + 0.0065, radius * sin(angle) + 0.006]
}

function bd09ToGcj02(lng: number, lat: number): Pair {
  const x = lng - 0.0065
  const y = lat - 0.006
  const radius = sqrt(x * x + y * y) - 0.00002 * sin(y * bdTurn)
  const angle = Math.atan2(y, x) - 0.000003 * cos(x * bdTurn)
  return [radius * cos(angle), radius * sin(angle)]
}

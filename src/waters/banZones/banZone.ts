/*
 * Reads ban zones from a GeoJSON answer and tells whether a place lies in one. The properties of
 * each feature get their defaults first and then the colours of their type, so that the map can
 * draw a zone from its properties alone. The shapes stay in WGS 84 with longitude first, and a
 * place is converted to that before it is compared.
 */
import type { Feature, MultiPolygon, Polygon } from 'geojson'
import { convertCoordinates, type Position } from '../../base/coordinates'
import {
  anyRecord,
  listOf,
  map,
  oneOf,
  orElse,
  record,
  textOrEmpty,
  wholeMap,
  yesNo,
} from '../../base/readers'
import { surrounds } from '../../common/lines'

/** What a ban rests on, with its colours on the map. */
export const banZoneTypes = {
  national: { title: '国家级禁渔区', colour: '#D32F2F', darkColour: '#B71C1C' },
  provincial: { title: '省级禁渔区', colour: '#E53935', darkColour: '#C62828' },
  protected: { title: '水产种质保护区', colour: '#8E24AA', darkColour: '#6A1B9A' },
  source: { title: '饮用水源保护区', colour: '#1E88E5', darkColour: '#1565C0' },
  municipal: { title: '市县级禁渔区', colour: '#EF5350', darkColour: '#E53935' },
}
type BanZoneType = keyof typeof banZoneTypes

/**
 * Object.keys is typed as plain strings, hence the cast. A type added to the table is accepted by
 * the reader as well.
 */
const codes = Object.keys(banZoneTypes) as BanZoneType[]

/** When in doubt a zone counts as banned. */
export const banZoneFromProperties = record({
  name: textOrEmpty,
  typeCode: orElse(oneOf(...codes), 'provincial'),
  province: textOrEmpty,
  isCurrentlyBanned: orElse(yesNo, true),
})
export type BanZone = NonNullable<ReturnType<typeof banZoneFromProperties>>

/**
 * Only the type and the outermost list are read here; the points within are passed on as they
 * came.
 */
const readShape = record({
  type: oneOf('Polygon', 'MultiPolygon'),
  coordinates: listOf(value => value, wholeMap),
})

const readFeature = map(
  record({ geometry: readShape, properties: anyRecord }),
  ({ geometry, properties }) => {
    const zone = banZoneFromProperties(properties)
    if (!zone) return undefined
    // An unknown code has become 'provincial' by now, so there is an entry for it.
    const { colour, darkColour } = banZoneTypes[zone.typeCode]
    const drawn = { ...zone, fillColor: colour, borderColor: darkColour }
    return { type: 'Feature', geometry: geometry as Polygon, properties: drawn } satisfies Feature
  },
)

export function covers({ geometry }: Feature, place: Position): boolean {
  const { lat, lng } = convertCoordinates(place, 'wgs84')
  const { type, coordinates } = geometry as Polygon | MultiPolygon
  // A MultiPolygon has one level more, a list of polygons, and flat() makes it a list of rings
  // like that of a Polygon. A place outside is in 0 rings, one in the water in 1, and one on an
  // island in 2, so an odd number means covered.
  const rings = type === 'Polygon' ? coordinates : coordinates.flat()
  // Within a hole, two of them run round the place.
  return rings.filter(ring => surrounds(ring, [lng, lat])).length % 2 === 1
}

/** On another day than the answer came the ban may have begun. */
export const inDoubt = (zones: readonly Feature[]): Feature[] =>
  zones.map(zone => ({ ...zone, properties: { ...zone.properties, isCurrentlyBanned: true } }))

export const readBanZoneCollection = map(
  record({ type: oneOf('FeatureCollection'), features: listOf(readFeature, wholeMap) }),
  ({ features }): Feature[] => features,
)

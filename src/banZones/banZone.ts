import type { Feature, MultiPolygon, Polygon } from 'geojson'
import { convertCoordinates, type Position } from '../base/coordinates'
import { anyRecord, listOf, map, oneOf, orElse, record, textOrEmpty, wholeMap, yesNo } from '../base/readers'
import { distanceToSegment, surrounds } from '../common/lines'

/** What a ban rests on, with its colours on the map. */
export const banZoneTypes = {
  national: { title: '国家级禁渔区', colour: '#D32F2F', darkColour: '#B71C1C' },
  provincial: { title: '省级禁渔区', colour: '#E53935', darkColour: '#C62828' },
  protected: { title: '水产种质保护区', colour: '#8E24AA', darkColour: '#6A1B9A' },
  source: { title: '饮用水源保护区', colour: '#1E88E5', darkColour: '#1565C0' },
  municipal: { title: '市县级禁渔区', colour: '#EF5350', darkColour: '#E53935' },
}
type BanZoneType = keyof typeof banZoneTypes

const codes = Object.keys(banZoneTypes) as BanZoneType[]

/** When in doubt a zone counts as banned. */
export const banZoneFromProperties = record({
  name: textOrEmpty,
  typeCode: orElse(oneOf(...codes), 'provincial'),
  province: textOrEmpty,
  isCurrentlyBanned: orElse(yesNo, true),
})
export type BanZone = NonNullable<ReturnType<typeof banZoneFromProperties>>

const readShape = record({
  type: oneOf('Polygon', 'MultiPolygon'),
  coordinates: listOf(value => value, wholeMap),
})

const readFeature = map(
  record({ geometry: readShape, properties: anyRecord }),
  ({ geometry, properties }) => {
    const zone = banZoneFromProperties(properties)
    if (!zone) return undefined
    const { colour, darkColour } = banZoneTypes[zone.typeCode]
    const drawn = { ...zone, fillColor: colour, borderColor: darkColour }
    return { type: 'Feature', geometry: geometry as Polygon, properties: drawn } satisfies Feature
  },
)

/** In degrees, some 50 metres: whoever stands at the water's edge fishes in it. */
const edge = 0.00045

/** Whether fishing is forbidden there now, as far as these zones tell. */
export function isClosedBy(zones: readonly Feature[], place: Position): boolean {
  const { lat, lng } = convertCoordinates(place, 'wgs84')
  const shrink = Math.cos((lat * Math.PI) / 180)
  const flat = ([x = 0, y = 0]: number[]) => [(x - lng) * shrink, y - lat]
  return zones.some(({ geometry, properties }) => {
    if (!properties?.isCurrentlyBanned) return false
    const { type, coordinates } = geometry as Polygon | MultiPolygon
    const rings = (type === 'Polygon' ? coordinates : coordinates.flat()).map(ring => ring.map(flat))
    const isAtEdge = rings.some(ring =>
      ring.some((point, i) => i > 0 && distanceToSegment([0, 0], ring[i - 1]!, point) < edge),
    )
    // Within a hole, two of them run round the place.
    return isAtEdge || rings.filter(ring => surrounds(ring, [0, 0])).length % 2 === 1
  })
}

/** On another day than the answer came the ban may have begun. */
export const inDoubt = (zones: readonly Feature[]): Feature[] =>
  zones.map(zone => ({ ...zone, properties: { ...zone.properties, isCurrentlyBanned: true } }))

export const readBanZoneCollection = map(
  record({ type: oneOf('FeatureCollection'), features: listOf(readFeature, wholeMap) }),
  ({ features }): Feature[] => features,
)

import type { Feature, MultiPolygon, Polygon } from 'geojson'
import { convertCoordinates, type Position } from '../base/coordinates'
import {
  anyRecord,
  listOf,
  map,
  oneOf,
  optional,
  orElse,
  type RecordOf,
  record,
  text,
  textOrEmpty,
  wholeMap,
  yesNo,
} from '../base/readers'
import { distanceToSegment, surrounds } from '../shared/lines'
import { isInSeason, isSeason } from '../shared/season'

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

const banZone = {
  name: textOrEmpty,
  typeCode: orElse(oneOf(...codes), 'provincial'),
  province: textOrEmpty,
  /** On the day of the answer. When in doubt a zone counts as banned. */
  isCurrentlyBanned: orElse(yesNo, true),
  /** Missing where the server tells none: then nobody knows about other days. */
  season: optional(map(text, season => (isSeason(season) ? season : undefined))),
}
export type BanZone = RecordOf<typeof banZone>
export const banZoneFromProperties = record(banZone)

export type BanZoneFeature = Feature<
  Polygon | MultiPolygon,
  BanZone & Record<'fillColor' | 'borderColor', string>
>

const readShape = record({
  type: oneOf('Polygon', 'MultiPolygon'),
  coordinates: listOf(value => value, wholeMap),
})

const readFeature = map(
  record({ geometry: readShape, properties: anyRecord }),
  ({ geometry, properties }): BanZoneFeature | undefined => {
    const zone = banZoneFromProperties(properties)
    if (!zone) return undefined
    const { colour, darkColour } = banZoneTypes[zone.typeCode]
    const drawn = { ...zone, fillColor: colour, borderColor: darkColour }
    return { type: 'Feature', geometry: geometry as Polygon, properties: drawn }
  },
)

const ringsOf = ({ geometry }: BanZoneFeature) =>
  geometry.type === 'Polygon' ? geometry.coordinates : geometry.coordinates.flat()

/** In degrees, some 50 metres: whoever stands at the water's edge fishes in it. */
const edge = 0.00045

/** The zones in which a place lies, or at whose edge. */
export function zonesAt(zones: readonly BanZoneFeature[], place: Position): BanZone[] {
  const { lat, lng } = convertCoordinates(place, 'wgs84')
  const shrink = Math.cos((lat * Math.PI) / 180)
  const flat = ([x = 0, y = 0]: number[]) => [(x - lng) * shrink, y - lat]
  return zones
    .filter(zone => {
      const rings = ringsOf(zone).map(ring => ring.map(flat))
      const isAtEdge = rings.some(ring =>
        ring.some((point, i) => i > 0 && distanceToSegment([0, 0], ring[i - 1]!, point) < edge),
      )
      // Within a hole, two of them run round the place.
      return isAtEdge || rings.filter(ring => surrounds(ring, [0, 0])).length % 2 === 1
    })
    .map(({ properties }) => properties)
}

/**
 * The season tells, as the server's clock may be slow. Where none is known, a ban may have begun since the day of the
 * answer.
 */
export const asOnDay = (zones: readonly BanZoneFeature[], day: string, told?: string): BanZoneFeature[] =>
  zones.map(zone => {
    const { season, isCurrentlyBanned } = zone.properties
    const isClosed = season ? isInSeason(season, day) : isCurrentlyBanned || day !== told
    return {
      ...zone,
      properties: { ...zone.properties, isCurrentlyBanned: isClosed },
    }
  })

export const readBanZoneCollection = map(
  record({ type: oneOf('FeatureCollection'), features: listOf(readFeature, wholeMap) }),
  ({ features }) => features,
)

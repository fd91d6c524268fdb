import { convertCoordinates, type Position, type Wgs84, wgs84 } from '../../../src/common/coordinates'
import { type District, nearest, nearestDistrict } from '../geography/districts'
import { landmarks, roads } from '../geography/landmarks'
import { grounds, levelStations, markets, type PlaceRow, qualityStations, shops, spots } from './placeRows'

/** The numbers that the app gives the kinds of places on its map. */
export const PLACE_KINDS = {
  spot: 8,
  ground: 9,
  bridge: 10,
  qualityStation: 13,
  levelStation: 14,
  tideStation: 15,
  shop: 17,
  market: 18,
} as const
export type PlaceKind = (typeof PLACE_KINDS)[keyof typeof PLACE_KINDS]

export interface WorldPlace {
  /** Unique over all kinds. */
  id: number
  kind: PlaceKind
  name: string
  position: Wgs84
  address: string
}

const bridges: PlaceRow[] = roads
  .filter(road => road.kind === 'bridge')
  .map(road => {
    const [lng, lat] = road.line[Math.floor(road.line.length / 2)]!
    return [road.name, lng, lat]
  })

/** Without the tide stations, which belong to the tides. */
export const places: WorldPlace[] = [
  ...placesOf(PLACE_KINDS.spot, spots),
  ...placesOf(PLACE_KINDS.ground, grounds),
  ...placesOf(PLACE_KINDS.bridge, bridges),
  ...placesOf(PLACE_KINDS.qualityStation, qualityStations),
  ...placesOf(PLACE_KINDS.levelStation, levelStations),
  ...placesOf(PLACE_KINDS.shop, shops),
  ...placesOf(PLACE_KINDS.market, markets),
]

export const placesOfKind = (kind: PlaceKind) => places.filter(place => place.kind === kind)
export const placeOfId = (id: number) => places.find(place => place.id === id)

/** The rows' order makes the ids: add new ones at the end of their list. */
function placesOf(kind: PlaceKind, rows: PlaceRow[]): WorldPlace[] {
  return rows.map(([name, lng, lat, street], i) => {
    const position = wgs84(lat, lng)
    return { id: kind * 1000 + i + 1, kind, name, position, address: street ?? addressOf(position) }
  })
}

export interface NearestPlace {
  /** Of the nearest landmark, fishing place or, far from all of them, district seat. */
  name: string
  position: Wgs84
  metres: number
  district: District
}

/** How people there would name the place of a position. */
export function nearestPlace(position: Position): NearestPlace {
  const at = convertCoordinates(position, 'wgs84')
  const district = nearestDistrict(at)
  const { item, metres } = nearest([...landmarks, ...places, district], at)!
  return { name: item.name, position: item.position, metres, district }
}

/** "厦门市思明区白城沙滩附近" */
export function addressOf(position: Wgs84): string {
  const { city, name } = nearestDistrict(position)
  const landmark = nearest(landmarks, position)!.item
  return `${city}${name}${landmark.name}附近`
}

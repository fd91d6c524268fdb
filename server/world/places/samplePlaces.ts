import { wgs84 } from '../../../src/base/coordinates'
import { type PlaceKind, placeKind } from '../../../src/common/placeKind'
import type { Place } from '../../places/places'
import { addressOf } from '../geography/addresses'
import { roads } from '../geography/landmarks'
import { aboutPlace } from './placeDetails'
import {
  fishingGrounds,
  levelStations,
  markets,
  type PlaceRow,
  qualityStations,
  shops,
  spots,
} from './placeRows'

const bridges: PlaceRow[] = roads
  .filter(road => road.kind === 'bridge')
  .map(road => {
    const [lng, lat] = road.line[Math.floor(road.line.length / 2)]!
    return [road.name, lng, lat]
  })

export const samplePlaces: Place[] = [
  ...placesOf(placeKind.spot, spots),
  ...placesOf(placeKind.fishingGround, fishingGrounds),
  ...placesOf(placeKind.bridge, bridges),
  ...placesOf(placeKind.qualityStation, qualityStations),
  ...placesOf(placeKind.levelStation, levelStations),
  ...placesOf(placeKind.shop, shops),
  ...placesOf(placeKind.market, markets),
]

/** The rows' order makes the ids: add new ones at the end of their list. */
function placesOf(kind: PlaceKind, rows: PlaceRow[]): Place[] {
  return rows.map(([name, lng, lat, street], i) => {
    const id = kind * 1000 + i + 1
    const position = wgs84(lat, lng)
    return {
      id,
      kind,
      name,
      position,
      address: street ?? addressOf({ name, position }),
      about: aboutPlace(id, kind),
    }
  })
}

/*
 * Turns the rows of each kind into places once, on loading, with their made-up facts.
 */
import { wgs84 } from '../../../src/base/coordinates'
import type { PlaceKind } from '../../../src/shared/placeKind'
import type { Place } from '../../places/places'
import { addressOf } from '../geography/addresses'
import { placeRows } from './placeRows'
import { aboutPlace } from './sampleFacts'

export const samplePlaces: Place[] = Object.entries(placeRows).flatMap(([number, rows]) => {
  const kind = Number(number) as PlaceKind
  return rows.map(([name, lng, lat, street], i) => {
    // The third row of kind 17 becomes 17003; a row put before it would shift that id and the
    // facts drawn from it.
    const id = kind * 1000 + i + 1
    const position = wgs84(lat, lng)
    const address = street ?? addressOf({ name, position })
    const place = { id, kind, name, position, address }
    return { ...place, about: aboutPlace(place) }
  })
})

/*
 * Finds places by a keyword for two callers: the map, which gets distance, icon and box, and the
 * place picker, which gets title, address and city. Both go through the same search, which
 * receives a function to work out the point of an item nearest to a position. For lakes and rivers
 * that point lies on the water itself, as a middle may be far from where anyone stands.
 */
import { type Box, convertBox, type Position, type Wgs84 } from '../../src/base/coordinates'
import { placeKind } from '../../src/shared/placeKind'
import { latLon } from '../answers'
import type { ServerParts } from '../api'
import type { Params } from '../params'
import { kilometresBetween } from '../places/placeAnswers'
import { findWater, placeOn } from '../waters/waterBody'
import { addressOf } from '../world/geography/addresses'
import type { Findable } from '../world/places/findables'
import { search } from '../world/places/search'

/** The map's search, for all kinds of places, and the place picker's, for positions. */
export function searchRoutes({ api, places }: ServerParts) {
  function found(params: Params, most: number) {
    const visitor = params.position()
    // Anything that isn't a known water counts by its own position.
    const nearestOf = (item: Findable, to?: Wgs84) => {
      const water = waterOf(item)
      return water ? placeOn(water, to) : item.position
    }
    return search(params.text('keyword') ?? '', places, visitor, nearestOf).slice(0, most)
  }

  api.post('/v1/water/searchKeyword', ({ params }) =>
    found(params, 50).map(item => {
      const visitor = params.position()
      const { id, name, type, typeName, icon, box } = item
      const { position, address, nearest } = whereToFind(item, visitor)
      // Kilometres with three decimals as text, so 1.5 is sent as "1.500"; an empty text stands
      // for an unknown distance.
      const distance = kilometresBetween(nearest, visitor)?.toFixed(3) ?? ''
      const bbox = box && sidesOf(convertBox(box, 'gcj02'))
      return { id, name, type, typeName, ...latLon(position), distance, address, icon, bbox }
    }),
  )

  // The city is what follows the province up to the first 市: 福建省厦门市思明区 gives 厦门市. An address
  // without 市 gives an empty text.
  api.post('/v1/searchKeyword', ({ params }) =>
    found(params, 20).map(({ name, position, address }) => ({
      title: name,
      address,
      ...latLon(position),
      city: address.match(/^(?:.+省)?(.+?市)/)?.[1] ?? '',
    })),
  )
}

/**
 * The type is checked first, because an id means a water only together with that type.
 */
const waterOf = ({ id, type }: Findable) => (type === placeKind.water ? findWater(Number(id)) : undefined)

/** Distance and address of a lake or river are those of its nearest shore, however far its middle is. */
function whereToFind(item: Findable, visitor?: Position) {
  const { name, position, address, near } = item
  const water = waterOf(item)
  if (!water) return { position, address, nearest: position }
  // A place that the item itself names as near goes before the visitor's position.
  const nearest = placeOn(water, near ?? visitor)
  // Rivers are shown at the nearest point, and so is a lake with a near place. Any other lake
  // keeps its own position on the map, while its address and distance still come from the shore.
  const there = near || 'line' in water ? nearest : position
  return { position: there, address: addressOf({ name, position: nearest }), nearest }
}

/** In the order of GeoJSON. */
const sidesOf = ({ west, south, east, north }: Box) => [west, south, east, north]

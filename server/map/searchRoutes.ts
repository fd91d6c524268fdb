import { type Box, convertBox, convertCoordinates, type Position } from '../../src/base/coordinates'
import { clamp } from '../../src/base/numbers'
import { placeKind } from '../../src/common/placeKind'
import { latLon, refuse } from '../answers'
import type { ServerParts } from '../api'
import type { Params } from '../params'
import { kilometresBetween } from '../places/placeAnswers'
import { nameAt } from '../tiles/names/nameAt'
import { zooms } from '../tiles/tileRoutes'
import { findWater, placeOn } from '../waters/waterBody'
import { addressOf } from '../world/geography/addresses'
import type { Findable } from '../world/places/findables'
import { search } from '../world/places/search'

/** The map's search, for all kinds of places, and the place picker's, for positions. */
export function searchRoutes({ api, places }: ServerParts) {
  const found = (params: Params, most: number) =>
    search(params.text('keyword') ?? '', places, params.position()).slice(0, most)

  api.post('/v1/water/searchKeyword', ({ params }) =>
    found(params, 50).map(item => asFound(item, params.position())),
  )

  /** What the search would find under the name that our own map shows at a place. */
  api.get('/v1/map/nameAt', ({ params, user }) => {
    const place = params.position() ?? refuse('缺少位置')
    const zoom = clamp(params.whole('zoom') ?? zooms.max, zooms.min, zooms.max)
    const name = nameAt(convertCoordinates(place, 'wgs84'), zoom, user !== undefined)
    const [item] = name ? search(name, places, place) : []
    return item ? [asFound(item, place)] : []
  })

  api.post('/v1/searchKeyword', ({ params }) =>
    found(params, 20).map(({ name, position, address }) => ({
      title: name,
      address,
      ...latLon(position),
      city: address.match(/^(?:.+省)?(.+?市)/)?.[1] ?? '',
    })),
  )
}

function asFound(item: Findable, visitor?: Position) {
  const { id, name, type, typeName, icon, box } = item
  const { position, address, nearest } = whereToFind(item, visitor)
  const distance = kilometresBetween(nearest, visitor)?.toFixed(3) ?? ''
  const bbox = box && sidesOf(convertBox(box, 'gcj02'))
  return { id, name, type, typeName, ...latLon(position), distance, address, icon, bbox }
}

/** Distance and address of a lake or river are those of its nearest shore, however far its middle is. */
function whereToFind({ id, name, type, position, address }: Findable, visitor?: Position) {
  const water = type === placeKind.water ? findWater(Number(id)) : undefined
  if (!water) return { position, address, nearest: position }
  const nearest = placeOn(water, visitor)
  const there = 'line' in water ? nearest : position
  return { position: there, address: addressOf({ name, position: nearest }), nearest }
}

/** In the order of GeoJSON. */
const sidesOf = ({ west, south, east, north }: Box) => [west, south, east, north]

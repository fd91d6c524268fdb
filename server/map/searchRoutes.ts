import { type Box, convertBox } from '../../src/base/coordinates'
import { latLon } from '../answers'
import type { ServerParts } from '../api'
import type { Params } from '../params'
import { kilometresBetween } from '../places/placeAnswers'
import { search } from '../world/places/search'

/** By the map for all kinds of places, by the place picker for positions. */
export function searchRoutes({ api, places }: ServerParts) {
  const found = (params: Params, most: number) =>
    search(params.text('keyword') ?? '', places, params.position()).slice(0, most)

  api.post('/v1/water/searchKeyword', ({ params }) =>
    found(params, 50).map(({ id, name, type, typeName, position, address, icon, box }) => {
      const distance = kilometresBetween(position, params.position())?.toFixed(1) ?? ''
      const bbox = box && sidesOf(convertBox(box, 'gcj02'))
      return { id, name, type, typeName, ...latLon(position), distance, address, icon, bbox }
    }),
  )

  api.post('/v1/searchKeyword', ({ params }) =>
    found(params, 20).map(({ name, position, address }) => ({
      title: name,
      address,
      ...latLon(position),
      city: address.match(/^(?:.+省)?(.+?市)/)?.[1] ?? '',
    })),
  )
}

/** In the order of GeoJSON. */
const sidesOf = ({ west, south, east, north }: Box) => [west, south, east, north]

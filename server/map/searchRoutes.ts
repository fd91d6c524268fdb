import { convertCoordinates } from '../../src/common/coordinates'
import type { ServerParts } from '../api'
import type { Params } from '../params'
import { districtsAsFound, find, findablesWith } from '../world/places/findables'

/** By the map for all kinds of places, by the place picker for positions. */
export function searchRoutes({ api, places }: ServerParts) {
  const search = (params: Params) =>
    find(params.text('keyword') ?? '', [...findablesWith(places), ...districtsAsFound], params.position())

  api.post('/v1/water/searchKeyword', ({ params }) =>
    search(params)
      .slice(0, 50)
      .map(({ id, name, type, typeName, position, address, icon, metres }) => {
        const { lat, lng } = convertCoordinates(position, 'gcj02')
        const distance = metres === undefined ? '' : (metres / 1000).toFixed(1)
        return { id, name, type, typeName, lat, lon: lng, distance, address, icon }
      }),
  )

  api.post('/v1/searchKeyword', ({ params }) =>
    search(params)
      .slice(0, 20)
      .map(({ name, position, address }) => {
        const { lat, lng } = convertCoordinates(position, 'gcj02')
        return { title: name, address, city: address.match(/^(?:.+省)?(.+?市)/)?.[1] ?? '', lat, lon: lng }
      }),
  )
}

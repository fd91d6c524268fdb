import { type Box, gcj02 } from '../base/coordinates'
import { currentLocation } from '../location/currentLocation'
import type { MapRenderer } from '../map/MapRenderer'
import { requireSignIn } from '../navigation/requireSignIn'
import { push } from '../navigation/stack'
import { reportRetentionEvent } from '../net/usageLog'
import { mapObjects } from '../objects/mapObjectStore'
import { showObjectOnMap } from '../objects/showOnMap'
import { placeKind } from '../shared/placeKind'
import { openPlacePage } from '../waters/openPlace'
import { favouritesPage } from '../waters/pages'
import { isPlaceKind } from '../waters/place'
import type { LongPress } from './LongPress'
import { mapSearchPage } from './pages'
import { type MapSearchResult, zoomFor } from './search/searchResult'

export async function openMapSearch(map: MapRenderer, press: LongPress) {
  reportRetentionEvent('map_search_open', '打开地图搜索')
  const result = await push(mapSearchPage)
  if (result) await showSearchResult(map, press, result)
}

/** Shows the result on the map and opens its page, or the sheet of a pressed point where it has no page. */
async function showSearchResult(map: MapRenderer, press: LongPress, result: MapSearchResult) {
  const { id, placeType, typeName, name, address, position, box } = result
  reportRetentionEvent('map_search_select', `选择搜索结果:${typeName || placeType}`)
  if (placeType === placeKind.marker && mapObjects.findLive(id)) return showObjectOnMap(id)
  if (!position) return
  const zoom = zoomFor(result) ?? Math.max(map.camera.zoom, 15)
  if (!id || !isPlaceKind(placeType)) {
    map.flyTo(position, { zoom })
    return press.press(position, { name, kind: typeName })
  }
  // Its page lies over the map at once, so nobody would see a flight.
  if (box) map.fit(cornersOf(box), { inset: 40, duration: 0 })
  else map.flyTo(position, { zoom, duration: 0 })
  await openPlacePage({
    id,
    placeType,
    name: name || '未命名点位',
    position,
    userPosition: currentLocation.exactPosition,
    address: address || undefined,
    source: 'search',
  })
}

const cornersOf = ({ west, south, east, north }: Box<'gcj02'>) => [gcj02(south, west), gcj02(north, east)]

/** Opens the page of the followed place that the user chooses; the map stands there afterwards. */
export async function openFavouritesFromMap(map: MapRenderer) {
  if (!(await requireSignIn({ quiet: true }))) return
  const place = await push(favouritesPage, { picking: true })
  if (!place) return
  map.flyTo(place.position, { zoom: 15, duration: 0 })
  await openPlacePage(place)
}

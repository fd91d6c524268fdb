import { push } from '../navigation/stack'
import { placeDetailPage } from './pages'
import type { MapPlace } from './place'

/** Opens the page that suits the kind of place; resolves when it has closed. */
export async function openPlacePage(place: MapPlace): Promise<void> {
  await push(placeDetailPage, { place })
}

import { gcj02 } from '../../base/coordinates'
import { anyRecord, type LooseRecord, listOf, number, text } from '../../base/values'
import { absoluteImageUrl, pictureUrls } from '../../common/imageUrl'
import { placeKind } from '../../common/placeKind'
import type { MapPlace } from '../place'

/** The picture by which a place is known in a list; empty when it has none. */
export const coverOf = ({ pic, picList }: LooseRecord) =>
  absoluteImageUrl(pic) || (pictureUrls(picList)[0] ?? '')

/** What lies around a place, ready to be opened from its page; entries without an id are left out. */
export function neighboursOf(place: MapPlace, list: unknown, unnamed: string): MapPlace[] {
  return (listOf(anyRecord)(list) ?? []).flatMap(item => {
    const id = text(item.id)
    const position = gcj02(number(item.lat) ?? place.position.lat, number(item.lon) ?? place.position.lng)
    const neighbour = {
      placeType: place.placeType,
      name: text(item.name) ?? unnamed,
      position,
      userPosition: place.userPosition,
      address: text(item.address),
      source: place.placeType === placeKind.market ? 'wet-market-nearby' : 'shop-nearby',
      properties: item,
    }
    return id === undefined || id === place.id ? [] : [{ id, ...neighbour }]
  })
}

import { convertCoordinates, type Position } from '../../src/base/coordinates'
import { ellipsoidDistanceMeters } from '../../src/shared/distance'
import type { PlaceKind } from '../../src/shared/placeKind'
import { serverCode } from '../../src/shared/serverCode'
import type { User } from '../account/users'
import { type Call, latLon, refuse } from '../answers'
import type { ServerParts } from '../api'
import type { Place } from './places'

/** Measured as the app does it, so that a place is equally far on every page. */
export const kilometresBetween = (position: Position, from?: Position) =>
  from ? ellipsoidDistanceMeters(position, from) / 1000 : null

export const closedForGood = '已永久关闭'

/** What a page is about; one that was open, too, then says that there is no such place any more. */
export function placeIn({ places }: Pick<ServerParts, 'places'>, id?: number, kind?: PlaceKind): Place {
  const isClosed = () => places.closed().some(place => place.id === id)
  return places.find(id, kind) ?? refuse(isClosed() ? closedForGood : '地点不存在', serverCode.gone)
}

/** The photo of a user goes with his account. */
export const picturesOf = ({ pictures }: Pick<ServerParts, 'pictures'>, { about }: Place) =>
  (about.picList ?? []).filter(pictures.has)

/** What all pages and lists show of a place; its kilometres count from `from`, which is mostly where the caller is. */
export function summaryOf(parts: Pick<ServerParts, 'reviews' | 'pictures'>, place: Place, from?: Position) {
  return {
    id: String(place.id),
    name: place.name,
    address: place.address,
    ...latLon(place.position),
    distance: kilometresBetween(place.position, from),
    rating: parts.reviews.ratingOf(place.id).average ?? null,
    pic: picturesOf(parts, place)[0] ?? '',
  }
}

/** What the pages of all places tell, and the facts that only this one has. */
export const detailOf = (
  parts: Pick<ServerParts, 'reviews' | 'follows' | 'pictures'>,
  place: Place,
  { params, user }: Call<User | undefined>,
) => ({
  ...place.about,
  picList: picturesOf(parts, place),
  ...summaryOf(parts, place, params.position()),
  layerDictType: place.kind,
  followed: parts.follows.has(user, place.id),
  reviewNum: parts.reviews.ratingOf(place.id).total,
})

export function nearestFirst(places: Place[], from?: Position): Place[] {
  return from
    ? places.toSorted(
        (a, b) => ellipsoidDistanceMeters(a.position, from) - ellipsoidDistanceMeters(b.position, from),
      )
    : places
}

/** Metres that people drive to another place of the same kind. */
const nearby = 50_000

/** Nearest first, and none of the next province where nobody has named any yet. */
export const placesNear = ({ places }: Pick<ServerParts, 'places'>, kind: PlaceKind, from: Position) =>
  nearestFirst(
    places.around(convertCoordinates(from, 'wgs84'), nearby).filter(place => place.kind === kind),
    from,
  )

/** Up to five others around a place. */
export const neighboursOf = (parts: Pick<ServerParts, 'places'>, kind: PlaceKind, { id, position }: Place) =>
  placesNear(parts, kind, position)
    .filter(other => other.id !== id)
    .slice(0, 5)

import { type Gcj02, latLon } from '../base/coordinates'
import { text, wholeNumber } from '../base/readers'
import { ellipsoidDistanceMeters } from '../shared/distance'
import { kindsOfPlaces, placeKind } from '../shared/placeKind'

/** A point of the map as its page gets it, whether tapped, searched or followed. */
export interface MapPlace {
  /** The id of the spot, the station, the shop …, not of its point on the map. */
  id: string
  /** One of `placeKind`, or a number that only the server knows. */
  placeType: number
  name: string
  position: Gcj02
  /** Where distances are measured from; missing unless it is known exactly. */
  userPosition?: Gcj02
  address?: string
  /** Where it was opened: "map:" and the layer, "search", "favorite:page" … */
  source: string
  /** Of a marker: which of its pictures. */
  icon?: string
  /** Of a spot: from whom the server has it. */
  sourceType?: number
  /** Of a tide station, where that is not its id. */
  stationNo?: string
}

/** Places of different kinds may have the same id. */
export type PlaceIdentity = Pick<MapPlace, 'placeType' | 'id'>
export const placeKey = ({ placeType, id }: PlaceIdentity) => `${placeType}.${id}`

/** The kinds that a search result or a followed place opens a page for. */
export const isPlaceKind = (placeType: number) => kindsOfPlaces[placeType] !== undefined

export const pointTypeLabel = (placeType: number, otherwise = '地图点位') =>
  kindsOfPlaces[placeType]?.label ?? otherwise

/** Title of a place's page. That of waters is made elsewhere, so here their number means a point of unknown kind. */
export const placePageTitle = (placeType: number) =>
  `${placeType === placeKind.water ? '地图点位' : pointTypeLabel(placeType)}详情`

/** Names of `placePictures`. */
export function pointListIcon(placeType: number, markerIcon?: unknown): string {
  if (placeType === placeKind.marker) return `tag${text(markerIcon) ?? '1'}`
  return kindsOfPlaces[placeType]?.icon ?? 'diaodian'
}

export function pointMapIcon(placeType: number, markerIcon?: unknown): string {
  if (placeType === placeKind.marker) return `tag${pointTagIndex(markerIcon)}`
  const { icon = 'diaodian', mapIcon = icon } = kindsOfPlaces[placeType] ?? {}
  return mapIcon
}

/** What stands for it when the map is too far away for pictures. */
export function pointDot(placeType: number, markerIcon?: unknown): string {
  if (placeType === placeKind.marker) return pointMapIcon(placeType, markerIcon)
  const kind = kindsOfPlaces[placeType]
  return kind ? (kind.dot ?? ownDot(kind.icon)) : 'ddXiao'
}

export const ownDot = (icon: string) => `${icon}Xiao`

function pointTagIndex(markerIcon: unknown): number {
  const index = wholeNumber(markerIcon) ?? 0
  return index >= 1 && index <= 5 ? index : 5
}

interface ListedPlace {
  id?: string
  name?: string
  address?: string
  position?: Gcj02
}

/** A place that another one's page lists as near, in the form that its own page needs. */
export function neighbourOf(
  near: MapPlace,
  { id, name, address, position = near.position }: ListedPlace & { id: string },
  { unnamed, source }: { unnamed: string; source: string },
): MapPlace {
  const { placeType, userPosition } = near
  return { id, placeType, name: name ?? unnamed, position, userPosition, address, source }
}

/**
 * Metres from the user to a neighbour, as its own page tells them. Servers count from one place or the other, so
 * theirs are for where this is missing.
 */
export const distanceFromUser = (
  { userPosition }: Pick<MapPlace, 'userPosition'>,
  position?: Gcj02,
): number | undefined => userPosition && position && ellipsoidDistanceMeters(position, userPosition)

/**
 * The places that another one's page lists as near, each with the metres from the user, and the nearest to him first.
 * While nobody knows where he is, they keep the server's order, which counts from the other place.
 */
export const nearestToUser = <T extends ListedPlace>(
  near: Pick<MapPlace, 'userPosition'>,
  listed: readonly T[],
): (T & { fromUser?: number })[] =>
  listed
    .map(place => ({ ...place, fromUser: distanceFromUser(near, place.position) }))
    .sort((a, b) => (a.fromUser ?? Number.MAX_VALUE) - (b.fromUser ?? Number.MAX_VALUE))

/** What the server measures distances from: the user, else the place itself. */
export const askFrom = ({ userPosition, position }: MapPlace) => latLon(userPosition ?? position)

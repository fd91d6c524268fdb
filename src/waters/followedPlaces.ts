import { Marks } from '../common/loading/Marks'
import { fetchFollowedPlaces } from './api'
import type { FollowedPlace } from './favourites/followedPlace'
import type { MapPlace } from './place'

/** Whether the user follows a place, for all pages that show it. */
export const follows = new Marks()

/** Kinds have ids of their own. */
export const followId = (placeType: number, id: string) => `${placeType}.${id}`
export const followIdOf = ({ placeType, id }: Pick<MapPlace, 'placeType' | 'id'>) => followId(placeType, id)

/** The list tells it of every place, also of kinds without details. */
export async function loadFollowedPlaces(signal?: AbortSignal): Promise<FollowedPlace[]> {
  const asked = follows.asking()
  const places = await fetchFollowedPlaces(signal)
  follows.learnAll(
    asked,
    places.map(({ type, id }) => followId(type, id)),
  )
  return places
}

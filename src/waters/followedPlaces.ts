import type { Known } from '../common/loading/LoadState'
import { UserFlags } from '../common/loading/UserFlags'
import { placeKind } from '../shared/placeKind'
import { fetchFollowedPlaces, findLastFollowedPlaces } from './api'
import type { FollowedPlace } from './favourites/followedPlace'
import { type PlaceIdentity, placeKey } from './place'

/** Whether the user follows a place, for all pages that show it. */
export const follows = new UserFlags()

/** Asks for a place's details, and notes whether they say that the user follows it. */
export async function learnFollowed<T extends { id?: string; followed?: boolean }>(
  place: PlaceIdentity,
  ask: () => Promise<T>,
): Promise<T> {
  const asked = follows.asking()
  const answer = await ask()
  const { id = place.id, followed } = answer
  if (followed !== undefined) follows.learn(asked, placeKey({ ...place, id }), followed)
  return answer
}

/** Followed places that the list may name under another kind than their own pages do. */
const followedAsOtherKind = ({ id }: PlaceIdentity) =>
  Object.values(placeKind)
    .map(placeType => placeKey({ placeType, id }))
    .filter(key => follows.has(key))

/** Asks for the list of followed places, and notes that all others are not followed. */
export async function loadFollowedPlaces(signal?: AbortSignal): Promise<FollowedPlace[]> {
  const asked = follows.asking()
  const places = await fetchFollowedPlaces(signal)
  follows.learnAll(asked, [...places.map(placeKey), ...places.flatMap(followedAsOtherKind)])
  return places
}

/** The list as the phone has kept it, for when there is no network. What has been learned since then holds. */
export async function recallFollowedPlaces(): Promise<Known<FollowedPlace[]> | undefined> {
  const asked = follows.asking()
  const last = await findLastFollowedPlaces()
  for (const key of (last?.value ?? []).map(placeKey)) {
    if (follows.has(key) === undefined) follows.learn(asked, key, true)
  }
  return last
}

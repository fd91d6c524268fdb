import type { Known } from '../common/loading/LoadState'
import { UserFlags } from '../common/loading/UserFlags'
import { placeKind } from '../common/placeKind'
import { fetchFollowedPlaces, findLastFollowedPlaces } from './api'
import type { FollowedPlace } from './favourites/followedPlace'
import { type PlaceIdentity, placeKey } from './place'

/** Whether the user follows a place, for all pages that show it. */
export const follows = new UserFlags()

/** What a place's own page asks tells, too, whether the user follows it. */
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

/** The list may have another number for a kind; then it stays as the place's own page told. */
const followedAsOtherKind = ({ id }: PlaceIdentity) =>
  Object.values(placeKind)
    .map(placeType => placeKey({ placeType, id }))
    .filter(key => follows.has(key))

/** The list tells it of every place, also of kinds without details. */
export async function loadFollowedPlaces(signal?: AbortSignal): Promise<FollowedPlace[]> {
  const asked = follows.asking()
  const places = await fetchFollowedPlaces(signal)
  follows.learnAll(asked, [...places.map(placeKey), ...places.flatMap(followedAsOtherKind)])
  return places
}

/** Without a network they are those that the phone heard of last; what is known since then holds. */
export async function recallFollowedPlaces(): Promise<Known<FollowedPlace[]> | undefined> {
  const asked = follows.asking()
  const last = await findLastFollowedPlaces()
  for (const key of (last?.value ?? []).map(placeKey)) {
    if (follows.has(key) === undefined) follows.learn(asked, key, true)
  }
  return last
}

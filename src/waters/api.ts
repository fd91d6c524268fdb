import { latLon } from '../base/coordinates'
import { listOf, orElse } from '../base/readers'
import { PlainQuestion } from '../common/loading/PlainQuestion'
import { currentLocation } from '../location/currentLocation'
import { fetchDone } from '../net/answer'
import { apiGet } from '../net/api'
import { forOwnServer } from '../platform/deployment'
import { type FollowedPlace, readFollowedPlace } from './favourites/followedPlace'

/** The maker's server only switches between the two; ours does what is wanted, whatever another phone has done. */
export const setWaterFollowed = ({ id, type }: { id: string; type: number }, wanted: boolean) => {
  const asked = { type, ids: id, ...forOwnServer({ wanted: Number(wanted) }) }
  return fetchDone(apiGet('/v1/water/setWaterFollowed', asked), '操作失败，请重试')
}

const followedPlaces = new PlainQuestion('followedPlaces', orElse(listOf(readFollowedPlace, 5000), []))

/** The server has this address with two slashes. Told where the user is, it names the nearest shore of each water. */
export function fetchFollowedPlaces(signal?: AbortSignal): Promise<FollowedPlace[]> {
  const asked = forOwnServer(latLon(currentLocation.exactPosition))
  const list = apiGet('/v1/water//waterFollowedList', asked, { signal })
  return followedPlaces.ask(list, '加载收藏列表失败')
}

/** The last answer, which the phone has kept. */
export const findLastFollowedPlaces = followedPlaces.known

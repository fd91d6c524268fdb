import { listOf, orElse, text } from '../../base/readers'
import { KeptQuestion } from '../../common/loading/KeptQuestion'
import type { Known } from '../../common/loading/LoadState'
import { currentLocation } from '../../location/currentLocation'
import type { LocationFix } from '../../location/locationFix'
import { apiRequest } from '../../net/api'
import { loadFailedText } from '../../net/userTexts'
import { distanceFromUser } from '../../waters/place'
import { type MapSearchResult, readSearchResult } from './searchResult'

const lastSearches = new KeptQuestion('search', text, orElse(listOf(readSearchResult), []), 20, {
  forEverybody: true,
})

/** What the same words found last. The user may have been elsewhere then. */
export async function findLastResults(keyword: string): Promise<Known<MapSearchResult[]> | undefined> {
  const last = await lastSearches.known(keyword)
  return last && { ...last, value: last.value.map(measuredAnew) }
}

/** Which shore of a lake or a river is the nearest only the server knows. */
function measuredAnew(result: MapSearchResult): MapSearchResult {
  const { position, box } = result
  const user = { userPosition: currentLocation.exactPosition }
  return { ...result, distance: position && !box ? distanceFromUser(user, position) : undefined }
}

/** All kinds of places whose name fits, nearest first when the user's position is known. */
export function searchKeyword(
  keyword: string,
  from?: LocationFix,
  signal?: AbortSignal,
): Promise<MapSearchResult[]> {
  const { lat = '', lng: lon = '' } = from?.gcj02 ?? {}
  const question = { cityCode: from?.cityCode ?? '', lat, lon, keyword }
  const answer = apiRequest('/v1/water/searchKeyword', question, { signal })
  return lastSearches.ask(keyword, answer, loadFailedText)
}

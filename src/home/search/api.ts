import { listOf, orElse, text } from '../../base/readers'
import { KeptQuestion } from '../../common/loading/KeptQuestion'
import { loadFailedText } from '../../common/loading/LoadState'
import type { LocationFix } from '../../location/locationFix'
import { apiRequest } from '../../net/api'
import { type MapSearchResult, readSearchResult } from './searchResult'

const lastSearches = new KeptQuestion('search', text, orElse(listOf(readSearchResult), []), 20, {
  forEverybody: true,
})

/** What the same words found last. */
export const findLastResults = lastSearches.known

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

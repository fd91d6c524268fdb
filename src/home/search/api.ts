import { listOf, orElse } from '../../base/values'
import { loadFailedText } from '../../common/loading/LoadState'
import type { LocationFix } from '../../location/locationFix'
import { fetchData } from '../../net/answer'
import { apiRequest } from '../../net/api'
import { type MapSearchResult, readSearchResult } from './searchResult'

/** All kinds of places whose name fits, nearest first when the user's position is known. */
export function searchKeyword(
  keyword: string,
  from?: LocationFix,
  signal?: AbortSignal,
): Promise<MapSearchResult[]> {
  const { lat = '', lng: lon = '' } = from?.gcj02 ?? {}
  const question = { cityCode: from?.cityCode ?? '', lat, lon, keyword }
  return fetchData(
    apiRequest('/v1/water/searchKeyword', question, { signal }),
    orElse(listOf(readSearchResult), []),
    loadFailedText,
  )
}

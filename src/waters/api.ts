import { anyRecord, type LooseRecord, orElse } from '../common/values'
import { fetchData } from '../net/answer'
import { apiGet } from '../net/api'
import type { Fields } from '../net/signature'
import { askFrom, type MapPlace } from './place'

/** The kinds that the general page asks details for. */
const detailCalls: Record<number, (id: string) => { path: string; fields: Fields }> = {
  10: id => ({ path: '/v1/water/spotDetail', fields: { waterSpotId: id, sourceType: 0 } }),
  17: id => ({ path: '/v1/shop/getShopAddressInfo', fields: { id } }),
  18: id => ({ path: '/v1/water/detailWetMarket', fields: { wetMarketId: id } }),
}

export const hasPlaceDetail = ({ placeType }: MapPlace) => placeType in detailCalls

/** Nothing for a kind without details. */
export async function fetchPlaceDetail(place: MapPlace, signal?: AbortSignal): Promise<LooseRecord> {
  const call = detailCalls[place.placeType]?.(place.id)
  if (!call) return {}
  const answer = apiGet(call.path, { ...call.fields, ...askFrom(place) }, { signal })
  return fetchData(answer, orElse(anyRecord, {}), '详情加载失败')
}

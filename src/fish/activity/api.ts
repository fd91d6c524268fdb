import type { Gcj02 } from '../../common/coordinates'
import { formatDay } from '../../common/days'
import { fetchData } from '../../net/answer'
import { apiGet, apiRequest } from '../../net/api'
import { type FishingMethod, readFishIndexData, readIndexFishList } from './fishIndexData'

/** The species that are fished this way. */
export const fetchIndexFishData = (fishingType: FishingMethod, signal?: AbortSignal) =>
  fetchData(
    apiGet('/v1/weather/indexFishData', { fishingType }, { signal }),
    readIndexFishList,
    '获取鱼情数据失败',
  )

export interface IndexSubject {
  day: Date
  position: Gcj02
  fishId: string
  fishingType: FishingMethod
}

export function fetchMapIndexData({ day, position, ...chosen }: IndexSubject, signal: AbortSignal) {
  const form = { date: formatDay(day, 'yyyyMMdd'), lat: position.lat, lon: position.lng, ...chosen }
  return fetchData(apiRequest('/v1/map/indexData', form, { signal }), readFishIndexData, '获取钓鱼指数失败')
}

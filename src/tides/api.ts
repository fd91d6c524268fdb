import { anyRecord, type LooseRecord } from '../base/readers'
import { fetchData } from '../net/answer'
import { apiRequest } from '../net/api'

/** A station's tides on a day ("yyyy-MM-dd"), as the server sends them: that is also how they are kept. */
export function fetchTideDay(stationNo: string, day: string, signal: AbortSignal): Promise<LooseRecord> {
  const call = apiRequest('/v1/tides/getTidesDetail', { stationNo, day }, { signal })
  return fetchData(call, anyRecord, '获取潮汐详情失败')
}

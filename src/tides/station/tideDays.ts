import { errorText } from '../../common/loading/LoadState'
import { ApiAbortedException } from '../../net/errors'
import { logError, logWarning } from '../../platform/log'
import { fetchTideDay } from '../api'
import { readTideDetail, type TideDetail } from './tideDetail'
import type { TideStore } from './tideStore'

export interface TideDay {
  detail: TideDetail
  /** From an earlier visit, since the server could not be reached. */
  stored: boolean
}

/** A station's tides on a day ("yyyy-MM-dd"). */
export type TideDays = (stationNo: string, day: string, signal: AbortSignal) => Promise<TideDay>

/** From the server, else as they were when last seen. */
export function tideDays(
  store: Pick<TideStore, 'keep' | 'find'>,
  fetchDay: typeof fetchTideDay = fetchTideDay,
): TideDays {
  return async (stationNo, day, signal) => {
    try {
      const answer = await fetchDay(stationNo, day, signal)
      store.keep(stationNo, day, answer).catch(error => logError('保存潮汐数据失败', error))
      return { detail: read(answer), stored: false }
    } catch (error) {
      if (error instanceof ApiAbortedException) throw error
      logWarning(`潮汐详情在线请求失败，尝试离线回退 station=${stationNo} day=${day} err=${errorText(error)}`)
      const kept = await store.find(stationNo, day).catch(reason => logError('读取离线数据失败', reason))
      if (!kept) throw new Error('请求失败，且未命中离线潮汐包')
      return { detail: read(kept), stored: true }
    }
  }
}

function read(answer: unknown): TideDetail {
  const detail = readTideDetail(answer)
  if (!detail) throw new Error('潮汐详情数据为空')
  return detail
}

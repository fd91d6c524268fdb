import { dayMs, dayOf } from '../../base/chinaTime'
import { errorText, type Known } from '../../common/loading/LoadState'
import { latestDangers } from '../../location/latestDangers'
import { ApiAbortedException } from '../../net/errors'
import { trueNow } from '../../net/serverClock'
import { logError, logWarning } from '../../platform/log'
import { fetchTideDay } from '../api'
import type { TideStore } from './TideStore'
import { readTideDetail, type TideDetail } from './tideDetail'

/** A station's tides by day ("yyyy-MM-dd"). */
export interface TideDays {
  load(signal: AbortSignal, day: string): Promise<TideDetail>
  /** The last answer for this day that the phone has kept. */
  known(day: string): Promise<Known<TideDetail> | undefined>
}

export function tideDays(
  stationNo: string,
  store: Pick<TideStore, 'keep' | 'find'>,
  fetchDay: typeof fetchTideDay = fetchTideDay,
): TideDays {
  return {
    async load(signal, day) {
      try {
        const answer = await fetchDay(stationNo, day, signal)
        store.keep(stationNo, day, answer).catch(error => logError('保存潮汐数据失败', error))
        const detail = read(answer)
        if (day === dayOf(trueNow())) latestDangers.learn(detail.position, detail)
        return detail
      } catch (error) {
        if (!(error instanceof ApiAbortedException)) {
          logWarning(`潮汐详情在线请求失败 station=${stationNo} day=${day} err=${errorText(error)}`)
        }
        throw error
      }
    },
    async known(day) {
      const kept = await store.find(stationNo, day)
      if (!kept) return undefined
      const value = read(kept.value)
      const isForecastNew = dayOf(kept.time.getTime() + dayMs) >= day
      return { value: isForecastNew ? value : withoutForecast(value), time: kept.time }
    },
  }
}

/** The sea comes as it was foretold a week ago, the weather doesn't. What it warned of may still be near. */
const withoutForecast = (detail: TideDetail): TideDetail => ({
  ...detail,
  hours: detail.hours.map(hour => ({ ...hour, weather: undefined })),
  fishingWindows: [],
  foragingWindows: [],
  noForaging: undefined,
  dayWeather: { ...detail.dayWeather, skycon: [] },
})

function read(answer: unknown): TideDetail {
  const detail = readTideDetail(answer)
  if (!detail) throw new Error('潮汐详情数据为空')
  return detail
}

import { dayMs, dayOf } from '../../base/chinaTime'
import { text } from '../../base/readers'
import { KeptQuestion } from '../../common/loading/KeptQuestion'
import type { Known } from '../../common/loading/LoadState'
import { latestDangers } from '../../location/latestDangers'
import { apiRequest } from '../../net/api'
import { trueNow } from '../../net/serverClock'
import { readTideDetail, type TideDetail } from './tideDetail'

/** A station's tides by day ("yyyy-MM-dd"). */
export interface TideDays {
  load(signal: AbortSignal, day: string): Promise<TideDetail>
  /** The last answer for this day that the phone has kept. */
  known(day: string): Promise<Known<TideDetail> | undefined>
}

/** So many days of each station are kept: the coming week, and those that the user has looked at since. */
const mostDays = 20

const stations = new Map<string, TideDays>()

/** The same for all pages, so that none writes over another's days. */
export function tideDays(stationNo: string): TideDays {
  const days = stations.get(stationNo) ?? daysOf(stationNo)
  stations.set(stationNo, days)
  return days
}

function daysOf(stationNo: string): TideDays {
  const days = new KeptQuestion(`tides ${stationNo}`, text, readTideDetail, mostDays, { forEverybody: true })
  return {
    async load(signal, day) {
      const call = apiRequest('/v1/tides/getTidesDetail', { stationNo, day }, { signal })
      const detail = await days.ask(day, call, '获取潮汐详情失败')
      if (day === dayOf(trueNow())) latestDangers.learn(detail.position, detail)
      return detail
    },
    async known(day) {
      const kept = await days.known(day)
      const isForecastNew = kept && dayOf(kept.time.getTime() + dayMs) >= day
      return kept && !isForecastNew ? { ...kept, value: withoutForecast(kept.value) } : kept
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

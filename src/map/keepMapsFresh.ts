import { reaction } from 'mobx'
import { dayMs, minuteMs } from '../base/chinaTime'
import type { PageLife } from '../common/PageLife'
import { whenNetworkReturns } from '../net/networkReturn'
import { trueNow } from '../net/serverClock'
import { onAppState } from '../platform/appState'
import { logInfo } from '../platform/log'
import type { MapSource } from '../shared/mapSource'
import { callerNow } from '../store/session'
import type { BaseMaps } from './BaseMaps'
import { tileUrlsOf } from './tileUrls'

const retryDelay = 30_000
const beforeExpiry = minuteMs
/** Timers that reach much further than a month overflow. */
const longestDelay = dayMs

/**
 * Asks for the list of maps at once, again before the shown tiles expire, and every half minute while the
 * server stays away. Users have other maps than guests.
 */
export function keepMapsFresh(baseMaps: BaseMaps, life: PageLife) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let failed = false
  let refreshedAt = 0
  let askedAs: string | undefined

  const schedule = () => {
    clearTimeout(timer)
    const delay = failed ? retryDelay : expiryDelay(baseMaps.base)
    if (!life.open || delay === undefined) return
    // A server that goes on offering expired tiles is not asked without a pause.
    const earliest = refreshedAt + retryDelay - Date.now()
    timer = setTimeout(refresh, Math.min(Math.max(delay, earliest, 0), longestDelay))
  }
  const refresh = async () => {
    const caller = callerNow()
    const due = caller !== askedAs || failed || refreshedAt === 0 || (expiryDelay(baseMaps.base) ?? 1) <= 0
    if (due) {
      askedAs = caller
      failed = !(await baseMaps.refresh())
      refreshedAt = Date.now()
      logInfo(`[Tarnwick][Refresh] 结束刷新 | 成功=${!failed}`)
    }
    schedule()
  }

  void refresh()
  life.onEnd(reaction(() => baseMaps.base, schedule))
  life.onEnd(reaction(callerNow, () => void refresh()))
  life.onEnd(onAppState(inFront => inFront && void refresh()))
  life.onEnd(whenNetworkReturns(refresh))
  life.onEnd(() => clearTimeout(timer))
}

/** Milliseconds until the tiles need new addresses; missing when theirs last. */
function expiryDelay(source: MapSource | undefined): number | undefined {
  const expiry = source && tileUrlsOf(source)[0]?.match(/expireTime=(\d{1,15})(?!\d)/)?.[1]
  return expiry ? Number(expiry) - trueNow() - beforeExpiry : undefined
}

import { reaction } from 'mobx'
import { dayMs, minuteMs } from '../base/chinaTime'
import type { PageLife } from '../common/PageLife'
import { GrowingPause } from '../net/GrowingPause'
import { whenNetworkReturns } from '../net/networkReturn'
import { trueNow } from '../net/serverClock'
import { isHidden, onAppState } from '../platform/appState'
import { logInfo } from '../platform/log'
import type { MapSource } from '../shared/mapSource'
import { callerNow } from '../store/session'
import type { BaseMaps } from './BaseMaps'
import { tileUrlsOf } from './tileUrls'

/** Between two questions at least. */
const leastPause = 30_000
/** Of a server that stays away; the longest between two tries. */
const longestPause = 10 * minuteMs
const beforeExpiry = minuteMs
/** Timers that reach much further than a month overflow. */
const longestDelay = dayMs

/**
 * Asks for the list of maps at once, again before the shown tiles expire, and ever less often while the server stays
 * away. Users have other maps than guests.
 */
export function keepMapsFresh(baseMaps: BaseMaps, life: PageLife) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let failed = false
  const pause = new GrowingPause(leastPause, longestPause)
  let refreshedAt = 0
  let askedAs: string | undefined

  const schedule = () => {
    clearTimeout(timer)
    const delay = failed ? pause.next() : expiryDelay(baseMaps.base)
    if (!life.open || delay === undefined || isHidden()) return
    // A server that goes on offering expired tiles is not asked without a pause.
    const earliest = refreshedAt + leastPause - Date.now()
    timer = setTimeout(refresh, Math.min(Math.max(delay, earliest, 0), longestDelay))
  }
  const refresh = async () => {
    const caller = callerNow()
    const due = caller !== askedAs || failed || refreshedAt === 0 || (expiryDelay(baseMaps.base) ?? 1) <= 0
    if (due) {
      askedAs = caller
      failed = !(await baseMaps.refresh())
      refreshedAt = Date.now()
      if (!failed) pause.beginAnew()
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

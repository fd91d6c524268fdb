import { runInAction } from 'mobx'
import { halfHourOf, minuteMs } from '../../base/chinaTime'
import { trueNow } from '../../net/serverClock'
import { isSameDay } from '../days'
import type { PageLife } from '../PageLife'
import type { Known, LoadState } from './LoadState'

/** What still holds of an answer when its day is over. */
export type WithoutToday<T> = (answer: T) => T

/** An answer that the phone has kept, as it can be shown today. */
export async function asOfToday<T>(
  asked: Promise<Known<T> | undefined> | undefined,
  withoutToday: WithoutToday<T>,
): Promise<Known<T> | undefined> {
  const last = await asked
  if (!last || isSameDay(last.time, trueNow())) return last
  return { value: withoutToday(last.value), time: last.time }
}

/**
 * Takes out at midnight what was said of the day, while the page stays open. It asks anew each half hour, as advice
 * and warnings speak of what is still to come.
 */
export function endWithDay<T, S>(life: PageLife, state: LoadState<T, S>, withoutToday: WithoutToday<T>) {
  let last = new Date(trueNow())
  const lookAtClock = () => {
    const before = last
    last = new Date(trueNow())
    if (halfHourOf(last) === halfHourOf(before) && isSameDay(last, before)) return
    runInAction(() => {
      if (state.value !== undefined && !isSameDay(last, before)) state.value = withoutToday(state.value)
    })
    void state.renew()
  }
  life.every(minuteMs, lookAtClock)
  life.onShownAgain(lookAtClock)
}

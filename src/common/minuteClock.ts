import { createAtom } from 'mobx'
import { minuteMs } from '../base/chinaTime'
import { trueNow } from '../net/serverClock'
import { onAppState } from '../platform/appState'

let stop = () => {}
const minutes = createAtom('minutes', start, () => stop())

function start() {
  const timer = setInterval(() => minutes.reportChanged(), minuteMs)
  // Timers stand still while the phone sleeps.
  const unfollow = onAppState(() => minutes.reportChanged())
  stop = () => {
    clearInterval(timer)
    unfollow()
  }
}

/** Now, in milliseconds. Observers that read it are drawn anew each minute. */
export function runningTime(): number {
  minutes.reportObserved()
  return trueNow()
}

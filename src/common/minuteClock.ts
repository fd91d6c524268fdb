import { createAtom } from 'mobx'
import { minuteMs } from '../base/chinaTime'
import { serverNow } from '../net/serverClock'
import { onAppState } from '../platform/appState'

let stop = () => {}
const minutes = createAtom('minutes', start, () => stop())

function start() {
  const timer = setInterval(() => minutes.reportChanged(), minuteMs)
  // Timers rest while the phone does.
  const unfollow = onAppState(() => minutes.reportChanged())
  stop = () => {
    clearInterval(timer)
    unfollow()
  }
}

/** Now, in milliseconds. What an observer draws or reckons from it goes on with the minutes. */
export function runningTime(): number {
  minutes.reportObserved()
  return serverNow()
}

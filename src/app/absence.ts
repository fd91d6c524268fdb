import { minuteMs } from '../base/chinaTime'
import { pageStack } from '../navigation/stack'
import { onAppState } from '../platform/appState'

/** A call, a photo or a look at a message is no absence. */
const longAway = 10 * minuteMs

/** Whoever comes back after a while, such as the next morning, finds the shown page up to date. */
export function refreshAfterAbsence() {
  let leftAt = Number.POSITIVE_INFINITY
  onAppState(inFront => {
    if (!inFront) leftAt = Date.now()
    else if (Date.now() - leftAt >= longAway) pageStack.top?.life.showAgain()
  })
}

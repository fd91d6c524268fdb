import { minuteMs } from '../base/chinaTime'
import { pageStack } from '../navigation/stack'
import { onAppState } from '../platform/appState'

/** Shorter absences, such as for a call or a photo, refresh nothing. */
const longAway = 10 * minuteMs

/** Refreshes the shown page when the user comes back after a while, such as the next morning. */
export function refreshAfterAbsence() {
  let leftAt = Number.POSITIVE_INFINITY
  onAppState(inFront => {
    if (!inFront) leftAt = Date.now()
    else if (Date.now() - leftAt >= longAway) pageStack.top?.life.showAgain()
  })
}

import { showToast } from '../common/popups/toast'
import { leaveApp } from '../platform/backKey'

/** One gesture may report the back key twice. */
const bounceTime = 260
const secondPressTime = 2000

let firstAt = Number.NEGATIVE_INFINITY
let lastAt = Number.NEGATIVE_INFINITY

/** Where there is no way back, a second press soon after the first leaves the app. */
export function pressToLeave(now = Date.now()) {
  if (Math.abs(now - lastAt) <= bounceTime) return
  lastAt = now
  if (Math.abs(now - firstAt) <= secondPressTime) {
    firstAt = Number.NEGATIVE_INFINITY
    leaveApp()
  } else {
    firstAt = now
    showToast('再次右滑退出 App')
  }
}

import { overlays, type TopNotification } from '../common/controls/toast'

const shownFor = 12_000

/** What the simulated phone's other apps tell the user; a real phone does so by itself. */
export function showPhoneNotice(notice: TopNotification) {
  overlays.notify(notice)
  setTimeout(() => {
    if (overlays.notification === notice) overlays.notify()
  }, shownFor)
}

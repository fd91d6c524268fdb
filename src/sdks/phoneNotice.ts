import { popups, type TopNotification } from '../common/popups/toast'

const shownFor = 12_000

/**
 * What the simulated phone's other apps tell the user; a real phone does so by itself.
 * @param needed while this holds, the notice stays; otherwise for a while
 */
export function showPhoneNotice(notice: TopNotification, needed?: AbortSignal) {
  const hide = () => {
    if (popups.notification === notice) popups.notify()
  }
  if (needed?.aborted) return
  popups.notify(notice)
  if (needed) needed.addEventListener('abort', hide, { once: true })
  else setTimeout(hide, shownFor)
}

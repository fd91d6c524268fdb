import { onceInFront } from './appState'

/** The window with the highest number has the app. */
const numberKey = 'ostrelle-window'
/** Kept by a window that stands in sight beside the one that has the app: else the two would take turns by themselves. */
const besideKey = 'ostrelle-beside'

/** Missing until this window has taken the app. */
let own: number | undefined

const latest = () => Number(localStorage.getItem(numberKey))

/** Only the window that was opened or looked at last has the app, so that nothing else needs to know of windows. */
export const hasApp = () => own === undefined || own >= latest()

/** For work of a window that no longer has the app: until the browser ends it, it waits. */
export async function whileItHasApp() {
  if (!hasApp()) await new Promise(() => {})
}

/**
 * Begins here once the user looks at this window. It ends as soon as he opens another, or comes back to one: then `leave`
 * has to load this one anew, which then waits here.
 */
export async function takeApp(leave: () => void) {
  // A page of the app that leads to it shows it in a frame, which belongs to the same window.
  if (window !== top) {
    own = latest()
    return
  }
  await new Promise<void>(onceInFront)
  own = Math.max(Date.now(), latest() + 1)
  localStorage.setItem(numberKey, String(own))
  const look = ({ type }: Event) => {
    if (hasApp()) return
    if (type === 'storage' && !document.hidden) sessionStorage.setItem(besideKey, 'yes')
    leave()
  }
  addEventListener('storage', look)
  document.addEventListener('visibilitychange', look)
}

export const isBesideApp = () => sessionStorage.getItem(besideKey) !== null

/** The user wants the app here. */
export function comeBack() {
  sessionStorage.removeItem(besideKey)
  location.reload()
}

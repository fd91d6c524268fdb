import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'

const holders: (() => void)[] = []

/** Gives the back key to this handler until it is released; the last holder gets the press. */
export function holdBackKey(handler: () => void): () => void {
  holders.push(handler)
  return () => {
    const index = holders.lastIndexOf(handler)
    if (index >= 0) holders.splice(index, 1)
  }
}

const pressed = () => holders.at(-1)?.()

let shownPath = ''

/** Puts the open page's path into the browser's address line. */
export function showPath(path: string) {
  shownPath = path
  history.replaceState(history.state, '', path)
}

/**
 * So many entries of its own has a browser's tab to go back from, with their numbers as states. Each press uses one, and a
 * tap brings them back: Safari goes past those that were made long after the last tap.
 */
const most = 8

/** The app's first entry has none. */
const numberHere = (): number => history.state ?? 0

/** From there the browser would go back to another site, or only within a frame. */
let lowest = 0

/** To tell the way back from the way forward. */
let lastNumber = 0

function hold(entries: number) {
  lowest = Math.min(lowest, numberHere())
  for (let number = numberHere() + 1; number <= lowest + entries; number++)
    history.pushState(number, '', shownPath)
  lastNumber = numberHere()
}

/** A link in a frame has put an entry on top, from which the browser would only go back within the frame. */
export function holdBackKeyAnew() {
  if (Capacitor.isNativePlatform()) return
  lowest = numberHere()
  hold(1)
}

/** The phone's own key, or the browser's back button, which never leaves the page while the app runs. */
export function listenToBackKey() {
  if (Capacitor.isNativePlatform()) {
    void App.addListener('backButton', pressed)
    return
  }
  hold(1)
  addEventListener('popstate', () => {
    const isBack = numberHere() < lastNumber
    lastNumber = numberHere()
    if (isLeaving || !isBack) return
    if (numberHere() <= lowest) hold(1)
    pressed()
  })
  addEventListener(
    'pointerup',
    () => {
      // He goes on after all, perhaps after a look at another site.
      isLeaving = false
      hold(most)
    },
    { capture: true },
  )
}

export function leaveApp() {
  // To end it would end the recording of a track, too.
  if (Capacitor.isNativePlatform()) void App.minimizeApp()
  else leaveTab()
}

let isLeaving = false

/** Before a tab that a link has opened lies nothing: there the next press is the browser's own, and closes it. */
function leaveTab() {
  isLeaving = true
  history.go(-1 - numberHere())
  const stillHere = setTimeout(() => {
    if (isLeaving && numberHere() > 0) history.go(-numberHere())
  }, 500)
  addEventListener('pagehide', () => clearTimeout(stillHere), { once: true })
}

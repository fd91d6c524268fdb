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

/** A browser's tab has an entry to go back from while this holds. */
let held = false

/** How many entries lie before the app's own. */
let entriesBefore = 0

function hold() {
  if (held) return
  held = true
  history.pushState('held', '', shownPath)
}

/** A link in a frame has put an entry on top, from which the browser would only go back within the frame. */
export function holdBackKeyAnew() {
  if (Capacitor.isNativePlatform()) return
  held = false
  hold()
}

/** The phone's own key, or the browser's back button, which never leaves the page while the app runs. */
export function listenToBackKey() {
  if (Capacitor.isNativePlatform()) {
    void App.addListener('backButton', pressed)
    return
  }
  hold()
  entriesBefore = history.length - 2
  addEventListener('popstate', () => {
    if (steppingAside) {
      steppingAside = false
      return
    }
    held = false
    hold()
    pressed()
  })
  // The user was about to leave, and goes on after all, perhaps after a look at another site.
  addEventListener('pointerup', hold, { capture: true })
}

export function leaveApp() {
  // To end it would end the recording of a track, too.
  if (Capacitor.isNativePlatform()) void App.minimizeApp()
  else leaveTab()
}

/** The step back from the held entry is the app's own, not a press. */
let steppingAside = false

/** Before a tab that a link has opened lies nothing: there the next press is the browser's own, and closes it. */
function leaveTab() {
  held = false
  history.go(entriesBefore - history.length)
  const stillHere = setTimeout(() => {
    if (held) return
    steppingAside = true
    history.back()
  }, 500)
  addEventListener('pagehide', () => clearTimeout(stillHere), { once: true })
}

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

/** The phone's own key, or the browser's back button, which never leaves the page while the app runs. */
export function listenToBackKey() {
  if (Capacitor.isNativePlatform()) {
    void App.addListener('backButton', pressed)
    return
  }
  const hold = () => history.pushState('held', '', shownPath)
  hold()
  window.addEventListener('popstate', () => {
    hold()
    pressed()
  })
}

export function leaveApp() {
  if (Capacitor.isNativePlatform()) void App.exitApp()
  else history.go(-2)
}

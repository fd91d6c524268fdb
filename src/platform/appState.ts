/** Whether nobody sees the app. */
export const isHidden = () => document.hidden

/** Runs at each change between the foreground and the background; gives the way to stop it. */
export function onAppState(changed: (inFront: boolean) => void): () => void {
  const listener = () => changed(!document.hidden)
  document.addEventListener('visibilitychange', listener)
  return () => document.removeEventListener('visibilitychange', listener)
}

/** Now, or as soon as the user is back. */
export function onceInFront(run: () => void) {
  if (!document.hidden) return run()
  const stopWaiting = onAppState(inFront => {
    if (!inFront) return
    stopWaiting()
    run()
  })
}

/** Milliseconds in which the phone's settings open. */
const opening = 3000

/** Once the user is back from where the app has sent him, such as the phone's settings. */
export const whenBack = () =>
  new Promise<void>(resolve => {
    const nowhere = setTimeout(() => document.hidden || back(), opening)
    const stopWaiting = onAppState(inFront => inFront && back())
    function back() {
      clearTimeout(nowhere)
      stopWaiting()
      resolve()
    }
  })

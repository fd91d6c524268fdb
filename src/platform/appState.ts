/** Whether nobody sees this window. */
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

const frontLock = 'ostrelle in front'

/** Lets other windows know while this one is in front: it holds a share of a lock, which also ends with a crash. */
export function shareWhetherInFront() {
  let leave = () => {}
  const share = (inFront: boolean) => {
    leave()
    if (!inFront) return
    const left = new Promise<void>(resolve => {
      leave = resolve
    })
    navigator.locks?.request(frontLock, { mode: 'shared' }, () => left).catch(() => undefined)
  }
  share(!document.hidden)
  onAppState(share)
}

/** Whether the user sees the app, in whichever window. */
export async function isAppInFront(): Promise<boolean> {
  if (!document.hidden) return true
  const { held = [] } = (await navigator.locks?.query()) ?? {}
  return held.some(({ name }) => name === frontLock)
}

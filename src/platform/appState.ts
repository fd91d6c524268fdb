/** Runs at each change between the foreground and the background; gives the way to stop it. */
export function onAppState(changed: (inFront: boolean) => void): () => void {
  const listener = () => changed(!document.hidden)
  document.addEventListener('visibilitychange', listener)
  return () => document.removeEventListener('visibilitychange', listener)
}

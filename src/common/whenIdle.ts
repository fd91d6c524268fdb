/** For what somebody will look at: runs once the page has nothing else to do, or after a moment. */
export function whenIdle(run: () => void, { timeout }: IdleRequestOptions = { timeout: 300 }) {
  // Safari doesn't tell of such moments.
  if ('requestIdleCallback' in globalThis) requestIdleCallback(run, { timeout })
  else setTimeout(run, 100)
}

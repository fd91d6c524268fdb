/** For work whose result the user will see: runs once the page has nothing else to do, at the latest after 300 ms. */
export function whenIdle(run: () => void, { timeout }: IdleRequestOptions = { timeout: 300 }) {
  // Safari doesn't tell of such moments.
  if ('requestIdleCallback' in globalThis) requestIdleCallback(run, { timeout })
  else setTimeout(run, 100)
}

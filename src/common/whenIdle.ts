/** Runs once the page has nothing else to do, or after a moment. */
export function whenIdle(run: () => void) {
  // Safari doesn't tell of such moments.
  if ('requestIdleCallback' in window) requestIdleCallback(run, { timeout: 300 })
  else setTimeout(run, 100)
}

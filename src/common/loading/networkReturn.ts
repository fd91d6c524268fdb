/** The first requests on a network that has just come back often fail. */
const settling = 500

/** Runs each time that the phone finds a network again. Gives the way to end that. */
export function whenNetworkReturns(run: () => unknown): () => void {
  let timer: ReturnType<typeof setTimeout>
  const online = () => {
    timer = setTimeout(run, settling)
  }
  globalThis.addEventListener?.('online', online)
  return () => {
    globalThis.removeEventListener?.('online', online)
    clearTimeout(timer)
  }
}

import { minuteMs } from '../base/chinaTime'
import { onAppState } from '../platform/appState'
import { onNetworkReturn } from './networkReturn'

const shortestPause = 3000
const longestPause = 5 * minuteMs

/**
 * Does the work until it succeeds or fails for good. The pauses grow, but a network that returns and a user
 * who comes back end them at once.
 */
export async function keepTrying<T>(
  work: () => Promise<T>,
  mayPass: (error: unknown) => boolean,
  signal: AbortSignal,
): Promise<T> {
  for (let pause = shortestPause; ; pause = Math.min(pause * 2, longestPause)) {
    try {
      return await work()
    } catch (error) {
      if (signal.aborted || !mayPass(error)) throw error
    }
    await nextChance(pause, signal)
    signal.throwIfAborted()
  }
}

function nextChance(pause: number, signal: AbortSignal): Promise<void> {
  return new Promise(resolve => {
    const come = () => {
      clearTimeout(timer)
      stopListening()
      signal.removeEventListener('abort', come)
      stopWatching()
      resolve()
    }
    const stopWatching = onAppState(inFront => inFront && come())
    const stopListening = onNetworkReturn(come)
    const timer = setTimeout(come, pause)
    signal.addEventListener('abort', come)
  })
}

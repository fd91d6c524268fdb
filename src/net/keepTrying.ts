import { minuteMs } from '../base/chinaTime'
import { onAppState } from '../platform/appState'
import { GrowingPause } from './GrowingPause'
import { onNetworkReturn } from './networkReturn'

/**
 * Does the work until it succeeds or fails for good. The pauses grow, but a network that returns and a user
 * who comes back end them at once.
 */
export async function keepTrying<T>(
  work: () => Promise<T>,
  mayPass: (error: unknown) => boolean,
  signal: AbortSignal,
): Promise<T> {
  const pause = new GrowingPause(3000, 5 * minuteMs)
  while (true) {
    try {
      return await work()
    } catch (error) {
      if (signal.aborted || !mayPass(error)) throw error
    }
    await nextChance(pause.next(), signal)
    signal.throwIfAborted()
  }
}

/** After the pause, or as soon as a network returns or the user is back. */
export function nextChance(pause: number, signal: AbortSignal): Promise<void> {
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

import { when } from 'mobx'

/** For a service: sends what waits, one after the other, and rests while there is nothing. */
export async function sendInTurn<T>(
  next: () => T | undefined,
  send: (waiting: T) => Promise<unknown>,
  signal: AbortSignal,
) {
  while (!signal.aborted) {
    await when(() => next() !== undefined, { signal })
    const waiting = next()
    if (waiting !== undefined) await send(waiting)
  }
}

/** Does the work with a signal that is also aborted once `isWanted` says no. */
export async function whileWanted<T>(
  isWanted: () => boolean,
  signal: AbortSignal,
  work: (life: AbortSignal) => Promise<T>,
): Promise<T> {
  const unwanted = new AbortController()
  const stopWatching = when(
    () => !isWanted(),
    () => unwanted.abort(),
  )
  try {
    return await work(AbortSignal.any([signal, unwanted.signal]))
  } finally {
    stopWatching()
  }
}

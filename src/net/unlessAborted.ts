/** Ends at once when the signal is aborted; what the answer comes from may go on then. */
export function unlessAborted<T>(signal: AbortSignal, answer: Promise<T>): Promise<T> {
  let leave = () => {}
  const aborted = new Promise<never>((_, fail) => {
    leave = () => fail(signal.reason)
    signal.addEventListener('abort', leave)
  })
  return Promise.race([answer, aborted]).finally(() => signal.removeEventListener('abort', leave))
}

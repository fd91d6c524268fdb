/**
 * Does the work once no other window does work of this name. Browsers have locks only for https; elsewhere each
 * window works for itself.
 */
export async function inOneWindow<T>(name: string, signal: AbortSignal, work: () => Promise<T>): Promise<T> {
  const locks = globalThis.navigator?.locks
  return locks ? await locks.request(name, { signal }, work) : work()
}

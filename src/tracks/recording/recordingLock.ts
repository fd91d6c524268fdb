/**
 * Only one window of the app records at a time. Gives the way to let others, or nothing when another does and
 * waiting was not asked for.
 */
export function claimRecording(options: LockOptions): Promise<(() => void) | undefined> {
  // Only a safe address has locks, and positions, too.
  if (!navigator.locks) return Promise.resolve(() => {})
  return new Promise((resolve, reject) => {
    const hold = (lock: Lock | null) =>
      lock ? new Promise<void>(letGo => resolve(() => letGo())) : resolve(undefined)
    navigator.locks.request('ostrelle recording', options, hold).catch(reject)
  })
}

/**
 * Only one window of the app records at a time. Gives the function that lets another one record; nothing when another
 * one records and `options` say not to wait.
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

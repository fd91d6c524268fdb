import { otherWindows } from '../../store/otherWindows'

/**
 * Only one window of the app records at a time. A browser measures for none but the one in front, and no script can bring
 * another forward: so the one in front asks for the recording, and the other lets go once all is stored.
 */
export class RecordingLock {
  private letGo?: () => void
  private claimed?: Promise<void>
  private readonly tellOthers: () => void

  /** `wanted` runs when another window asks. */
  constructor(wanted: () => void) {
    this.tellOthers = otherWindows<void>('recording', () => this.letGo && wanted())
  }

  /** Asks for it, as the user sees this window. */
  ask() {
    if (!this.letGo) this.tellOthers()
  }

  /** Whether this window may record now, or before the signal ends the wait. */
  async claim(signal: AbortSignal): Promise<boolean> {
    this.claimed ??= lock().then(letGo => {
      this.letGo = letGo
    })
    await Promise.race([this.claimed, aborted(signal)])
    return this.letGo !== undefined
  }

  release() {
    if (!this.letGo) return
    this.letGo()
    this.letGo = undefined
    this.claimed = undefined
  }
}

/** Gives the function that lets another window record. */
function lock(): Promise<() => void> {
  // Only a safe address has locks, and positions, too.
  if (!navigator.locks) return Promise.resolve(() => {})
  return new Promise((resolve, reject) => {
    const hold = () => new Promise<void>(letGo => resolve(() => letGo()))
    navigator.locks.request('ostrelle recording', hold).catch(reject)
  })
}

const aborted = (signal: AbortSignal) =>
  new Promise<void>(resolve => signal.addEventListener('abort', () => resolve(), { once: true }))

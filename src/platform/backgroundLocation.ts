import { Capacitor } from '@capacitor/core'
import { type PhonePosition, phoneLocator, positionsTo } from './geolocation'

/** A phone goes on measuring behind a locked screen; a browser does so only while the app is in front. */
export const measuresInBackground = Capacitor.isNativePlatform()

interface Following {
  /** Milliseconds between two positions; a browser gives them at its own pace. */
  interval: number
  /** What the phone's notification says as long as it measures. */
  title: string
  message: string
}

const load = () => import('@capgo/background-geolocation')

/** Measures until the given function is called. Android begins this only while the app is in front. */
export function followInBackground(
  { interval, title, message }: Following,
  measured: (position: PhonePosition) => void,
  failed: (error: unknown) => void,
): () => Promise<void> {
  if (!measuresInBackground) {
    const stop = phoneLocator.watch(interval, measured, () => {})
    return async () => stop()
  }
  let stopped = false
  const take = positionsTo(measured)
  const begin = async () => {
    const { BackgroundGeolocation } = await load()
    // A page that was loaded anew finds the phone still measuring for the one before it.
    await BackgroundGeolocation.stop()
    await BackgroundGeolocation.start(
      {
        backgroundTitle: title,
        backgroundMessage: message,
        minIntervalMs: interval,
        requestPermissions: false,
        distanceFilter: 0,
      },
      (location, error) => {
        if (stopped) return
        if (location) take(location, location.time ?? Date.now(), location.bearing)
        else failed(error)
      },
    )
  }
  const started = begin()
  started.catch(error => stopped || failed(error))
  return async () => {
    stopped = true
    await started.catch(() => undefined)
    const { BackgroundGeolocation } = await load()
    await BackgroundGeolocation.stop()
  }
}

/** Keeps the screen from going dark until the given function is called. */
export function keepScreenOn(): () => void {
  const lock = new AbortController()
  const ask = async () => {
    if (document.hidden) return
    const held = await navigator.wakeLock?.request('screen').catch(() => undefined)
    if (lock.signal.aborted) void held?.release()
    else lock.signal.addEventListener('abort', () => void held?.release())
  }
  void ask()
  // The system takes it back whenever the app is left.
  document.addEventListener('visibilitychange', ask, lock)
  return () => lock.abort()
}

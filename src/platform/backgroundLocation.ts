import { Capacitor } from '@capacitor/core'
import type { Location } from '@capgo/background-geolocation'
import { wgs84 } from '../base/coordinates'
import { byPhoneClock, type PhonePosition } from './geolocation'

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
  let stopped = false
  const options = { backgroundTitle: title, backgroundMessage: message, minIntervalMs: interval }
  const started = load().then(({ BackgroundGeolocation }) =>
    BackgroundGeolocation.start(
      { ...options, requestPermissions: false, distanceFilter: 0 },
      (location, error) => {
        if (stopped) return
        if (location) measured(fromPlugin(location))
        else failed(error)
      },
    ),
  )
  started.catch(error => stopped || failed(error))
  return async () => {
    stopped = true
    await started.catch(() => undefined)
    const { BackgroundGeolocation } = await load()
    await BackgroundGeolocation.stop()
  }
}

const fromPlugin = (location: Location): PhonePosition => ({
  position: wgs84(location.latitude, location.longitude),
  time: byPhoneClock(location.time ?? Date.now()),
  accuracy: location.accuracy,
  altitude: location.altitude ?? undefined,
  speed: location.speed ?? undefined,
  heading: location.bearing ?? undefined,
})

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

import { Capacitor } from '@capacitor/core'
import { Geolocation, type Position as Measured } from '@capacitor/geolocation'
import { type Wgs84, wgs84 } from '../base/coordinates'
import { permissionStatus } from './permissions'

/** What the phone measures: metres, metres a second, degrees from north. Missing is what it cannot tell. */
export interface PhonePosition {
  position: Wgs84
  /** Milliseconds since 1970. */
  time: number
  accuracy?: number
  altitude?: number
  speed?: number
  /** Where the phone moves to, not where it points. */
  heading?: number
}

/** The phone's positions; a test brings its own. */
export interface PhoneLocator {
  /** Fails when nothing was measured within so many milliseconds. */
  measure(timeLimit: number): Promise<PhonePosition>
  /** Measures about every so many milliseconds until the given function is called. */
  watch(interval: number, measured: (position: PhonePosition) => void, failed: () => void): () => void
}

/** The shortest time so far, in milliseconds, between a position's measurement and its arrival, by two clocks. */
let delay = Number.POSITIVE_INFINITY

/**
 * Satellites have a clock of their own, and the phone's may be hours off. What belongs to a position is reckoned
 * by the phone's, such as how long a track has been recorded.
 */
export function byPhoneClock(measuredAt: number, now = Date.now()): number {
  delay = Math.min(delay, now - measuredAt)
  return measuredAt + delay
}

/** Each wish for more than the user has allowed would have Android ask him again. */
const bestAllowed = async () => ({
  enableHighAccuracy:
    !Capacitor.isNativePlatform() || (await permissionStatus('exactLocation')) === 'granted',
})

export const phoneLocator: PhoneLocator = {
  async measure(timeLimit) {
    const options = { ...(await bestAllowed()), timeout: timeLimit, maximumAge: 0 }
    return fromPlugin(await Geolocation.getCurrentPosition(options))
  },
  watch(interval, measured, failed) {
    const pace = { timeout: 30_000, interval, minimumUpdateInterval: interval }
    let stopped = false
    const watching = bestAllowed().then(allowed =>
      Geolocation.watchPosition({ ...allowed, ...pace }, position => {
        if (stopped) return
        if (position) measured(fromPlugin(position))
        else failed()
      }),
    )
    watching.catch(() => stopped || failed())
    return () => {
      stopped = true
      watching.then(id => Geolocation.clearWatch({ id })).catch(() => undefined)
    }
  },
}

function fromPlugin({ coords, timestamp }: Measured): PhonePosition {
  return {
    position: wgs84(coords.latitude, coords.longitude),
    time: byPhoneClock(timestamp),
    accuracy: coords.accuracy,
    altitude: coords.altitude ?? undefined,
    speed: coords.speed ?? undefined,
    heading: coords.course ?? coords.heading ?? undefined,
  }
}

import { Geolocation, type Position as Measured } from '@capacitor/geolocation'
import { type Wgs84, wgs84 } from '../base/coordinates'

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

export const phoneLocator: PhoneLocator = {
  async measure(timeLimit) {
    return fromPlugin(
      await Geolocation.getCurrentPosition({ enableHighAccuracy: true, timeout: timeLimit, maximumAge: 0 }),
    )
  },
  watch(interval, measured, failed) {
    const options = { enableHighAccuracy: true, timeout: 30_000, interval, minimumUpdateInterval: interval }
    let stopped = false
    const watching = Geolocation.watchPosition(options, position => {
      if (stopped) return
      if (position) measured(fromPlugin(position))
      else failed()
    })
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

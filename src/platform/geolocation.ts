import { Capacitor } from '@capacitor/core'
import { Geolocation, type Position as Measured } from '@capacitor/geolocation'
import { type Wgs84, wgs84 } from '../base/coordinates'
import { permissionStatus } from './permissions'
import { phoneClock } from './phoneClock'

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

const fromPlugin = ({ coords, timestamp }: Measured) =>
  phonePosition(coords, timestamp, coords.course ?? coords.heading)

type Amount = number | null | undefined
interface Reading {
  latitude: number
  longitude: number
  accuracy: number
  altitude: Amount
  speed: Amount
}

/** Satellites have a clock of their own: a position bears the moment at which it was measured by the phone's. */
export const phonePosition = (reading: Reading, time: number, heading: Amount): PhonePosition => ({
  position: wgs84(reading.latitude, reading.longitude),
  time: Date.now() - phoneClock.hear('satellites', time),
  accuracy: reading.accuracy,
  altitude: reading.altitude ?? undefined,
  speed: amount(reading.speed),
  heading: amount(heading),
})

/** A phone at rest goes nowhere; some then tell a number that is none, and others one below 0. */
const amount = (value: Amount) => (value !== null && value !== undefined && value >= 0 ? value : undefined)

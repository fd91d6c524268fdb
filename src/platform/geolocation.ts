import { Capacitor } from '@capacitor/core'
import { Geolocation, type Position as Measured } from '@capacitor/geolocation'
import { dayMs } from '../base/chinaTime'
import { type Wgs84, wgs84 } from '../base/coordinates'
import { noteLocationFault, permissionStatus } from './permissions'
import { datePositions, hearSatellites } from './positionTimes'

/** What the phone measures: metres, metres a second, degrees from north. Missing is what it cannot tell. */
export interface PhonePosition {
  position: Wgs84
  /** When it was measured, by the phone's clock, in milliseconds. */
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

interface Follower {
  interval: number
  measured(position: PhonePosition): void
  failed(): void
}

/**
 * All who follow the phone share one watch, which begins anew for each who joins: at rest a browser says nothing, unless it
 * is asked anew while no other watch runs.
 */
const followers = new Set<Follower>()
let endWatch = async () => {}

/** With this Android's plugin ends for good, once it has found no position in time. */
const timedOut = 'OS-PLUG-GLOC-0010'

function beginWatch() {
  const lastEnded = endWatch()
  let ended = false
  const fail = () => {
    for (const { failed } of [...followers]) failed()
  }
  const take = positionsTo(position => {
    for (const { measured } of [...followers]) measured(position)
  })
  const watch = async () => {
    await lastEnded
    const interval = Math.min(...[...followers].map(each => each.interval))
    const options = { ...(await bestAllowed()), timeout: dayMs, interval, minimumUpdateInterval: interval }
    if (ended) return undefined
    return Geolocation.watchPosition(options, (position, error) => {
      if (ended) return
      if (position) return take(...fromPlugin(position))
      if (error) noteLocationFault(error)
      fail()
      // Where the position is refused or switched off, a new watch would ask the user again.
      if (error?.code === timedOut) beginWatch()
    })
  }
  const watching = watch()
  watching.catch(() => ended || fail())
  endWatch = async () => {
    ended = true
    const id = await watching.catch(() => undefined)
    if (id) await Geolocation.clearWatch({ id }).catch(() => undefined)
  }
}

export const phoneLocator: PhoneLocator = {
  async measure(timeLimit) {
    if (!Capacitor.isNativePlatform()) return nextPosition(timeLimit)
    const options = { ...(await bestAllowed()), timeout: timeLimit, maximumAge: 0 }
    const [reading, told, heading] = fromPlugin(await Geolocation.getCurrentPosition(options))
    hearSatellites(told)
    return { ...placeFrom(reading, heading), time: Date.now() }
  },
  watch(interval, measured, failed) {
    const follower = { interval, measured, failed }
    followers.add(follower)
    beginWatch()
    return () => {
      if (followers.delete(follower) && followers.size === 0) void endWatch()
    }
  },
}

const nextPosition = (timeLimit: number) =>
  new Promise<PhonePosition>((resolve, reject) => {
    const end = (settle: () => void) => {
      clearTimeout(timer)
      stop()
      settle()
    }
    const fail = () => end(() => reject(new Error('定位失败')))
    const timer = setTimeout(fail, timeLimit)
    const stop = phoneLocator.watch(timeLimit, position => end(() => resolve(position)), fail)
  })

const fromPlugin = ({ coords, timestamp }: Measured) =>
  [coords, timestamp, coords.course ?? coords.heading] as const

type Amount = number | null | undefined
interface Reading {
  latitude: number
  longitude: number
  accuracy: number
  altitude: Amount
  speed: Amount
}

/** Takes what a plugin has read, with the time that it tells. */
export function positionsTo(measured: (position: PhonePosition) => void) {
  const take = datePositions<Place>((place, time) => measured({ ...place, time }))
  return (reading: Reading, told: number, heading: Amount) => take(placeFrom(reading, heading), told)
}

type Place = Omit<PhonePosition, 'time'>

const placeFrom = (reading: Reading, heading: Amount): Place => ({
  position: wgs84(reading.latitude, reading.longitude),
  accuracy: reading.accuracy,
  altitude: reading.altitude ?? undefined,
  speed: amount(reading.speed),
  heading: amount(heading),
})

/** A phone at rest goes nowhere; some then tell a number that is none, and others one below 0. */
const amount = (value: Amount) => (value !== null && value !== undefined && value >= 0 ? value : undefined)

import { dayMs } from '../base/chinaTime'

/** Milliseconds. What comes so soon after another position was kept back, as while the phone was locked. */
const atOnce = 100

/** The last position that was told to be from a day or more ahead of the phone's clock, and how far ahead. */
let fromAhead = { time: 0, by: 0 }

/** Takes the time that a position tells. */
export function hearSatellites(time: number) {
  const by = time - Date.now()
  fromAhead = by >= dayMs ? { time, by } : { time: 0, by: 0 }
}

/**
 * By how many milliseconds the phone's clock is behind the satellites, if by a day or more: its battery was empty. A
 * position may be old, but none is from the future.
 */
export const behindSatellites = () => (fromAhead.time > Date.now() ? fromAhead.by : 0)

interface Arrival<T> {
  position: T
  /** By the clock of the satellites or that of the phone, either of which may be wrong. */
  told: number
  cameAt: number
}

/**
 * Hands positions on with the time at which they were measured, by the phone's clock: that of their arrival. Of several that
 * come at once only the last is new, and the others are so much older than that as they say.
 */
export function datePositions<T>(measured: (position: T, time: number) => void) {
  let arrivals: Arrival<T>[] = []
  let timer: ReturnType<typeof setTimeout>
  const handOver = () => {
    const come = arrivals
    arrivals = []
    const newest = come.at(-1)!
    for (const { position, told } of come) measured(position, newest.cameAt - Math.max(0, newest.told - told))
  }
  return (position: T, told: number) => {
    hearSatellites(told)
    arrivals.push({ position, told, cameAt: Date.now() })
    clearTimeout(timer)
    timer = setTimeout(handOver, atOnce)
  }
}

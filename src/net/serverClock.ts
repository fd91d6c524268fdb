import { dayMs } from '../base/chinaTime'
import { optional, record, wholeNumber } from '../base/readers'
import { behindSatellites } from '../platform/positionTimes'
import { editClock } from '../store/editClock'
import { preference } from '../store/preferences'

/** Phones within so many milliseconds of the server are as right as it is. */
const tolerance = 5000

/** How far the phone's clock is behind; missing until an answer has told. */
let behind: number | undefined

/** The same, as long as no answer has told: taken from the last run. */
let assumed = 0

/** Only phones that were wrong have this. Milliseconds. */
const lastTold = preference('server_time', optional(record({ time: wholeNumber, behind: wholeNumber })))

let keep = (_time: number, _behind: number) => {}

/**
 * Without a network, a phone's clock is as wrong as it was when the server last told, unless somebody has set it
 * right since: whichever puts that moment into the nearer past is true.
 */
export function rememberServerTime() {
  editClock.now = serverNow
  const last = lastTold.get()
  if (last) {
    const asItIs = Date.now() - last.time
    const asItWas = asItIs + last.behind
    assumed = asItWas >= 0 && (asItIs < 0 || asItWas < asItIs) ? last.behind : 0
  }
  keep = (time, by) => {
    if (by !== 0) void lastTold.set({ time, behind: Math.round(by) })
    else if (lastTold.get()) void lastTold.remove()
  }
}

/** Takes the time from an answer's "Date", which came so many milliseconds after the question. */
export function learnServerTime(date: string | null, roundTrip: number) {
  const told = Date.parse(date ?? '')
  if (Number.isNaN(told)) return
  const ahead = Date.now() - told
  const right = ahead > -tolerance && ahead < roundTrip + tolerance
  const before = behind
  behind = right ? 0 : roundTrip / 2 - ahead
  if (before === undefined || Math.abs(before - behind) > tolerance) keep(told, behind)
}

export const knowsServerTime = () => behind !== undefined

/** The present moment by the server's clock, as far as it is known: for what the server judges by its time. */
export const serverNow = () => Date.now() + (behind ?? assumed)

/**
 * The present moment, for all that people see, keep and go out by. A network sets the phone's clock, so it counts unless it
 * is a day or more from the server's. A phone without one may be years behind, where only the satellites know.
 */
export function trueNow(): number {
  const phone = Date.now()
  const behind = behindSatellites()
  if (behind > 0) return phone + behind
  const server = serverNow()
  return Math.abs(server - phone) < dayMs ? phone : server
}

/** By how many milliseconds phone and server differ, while nothing tells which of them is wrong. */
export const disputedTime = () => (behindSatellites() > 0 ? 0 : Math.abs(behind ?? 0))

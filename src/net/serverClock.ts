import { observable, runInAction } from 'mobx'
import { dayMs } from '../base/chinaTime'
import { optional, record, wholeNumber } from '../base/readers'
import { behindSatellites } from '../platform/positionTimes'
import { editClock } from '../store/editClock'
import { preference } from '../store/preferences'

/** Phones within so many milliseconds of the server are as right as it is. */
const tolerance = 5000

/** How far the phone's clock is behind; missing until an answer has told. */
const behind = observable.box<number | undefined>()

/** The same, as long as no answer has told: taken from the last run. */
let assumed = 0

/** Only phones that were wrong have this. Milliseconds. */
const lastTold = preference('server_time', optional(record({ time: wholeNumber, behind: wholeNumber })))

/** When phone and server were last about the same day, noted once a day. */
const lastAgreed = preference('agreed_time', optional(wholeNumber))
let agreed: number | undefined
let keepAgreed = (_time: number) => {}

/** Of two clocks that are far apart, that one is right which puts a known moment into the nearer past. */
const isNearer = (since: number, otherwise: number) => since >= 0 && (otherwise < 0 || since < otherwise)

let keep = (_time: number, _behind: number) => {}

/**
 * Without a network, a phone's clock is as wrong as it was when the server last told, unless somebody has set it
 * right since: whichever puts that moment into the nearer past is true.
 */
export function rememberServerTime() {
  agreed = lastAgreed.get()
  keepAgreed = time => void lastAgreed.set(time)
  editClock.now = serverNow
  const last = lastTold.get()
  if (last) {
    const asItIs = Date.now() - last.time
    const asItWas = asItIs + last.behind
    assumed = isNearer(asItWas, asItIs) ? last.behind : 0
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
  const before = behind.get()
  const by = right ? 0 : roundTrip / 2 - ahead
  if (before === undefined || Math.abs(before - by) > tolerance) keep(told, by)
  runInAction(() => behind.set(by))
  if (Math.abs(by) >= dayMs || Math.abs(told - (agreed ?? 0)) < dayMs) return
  agreed = told
  keepAgreed(told)
}

export const knowsServerTime = () => behind.get() !== undefined

/** The present moment by the server's clock, as far as it is known: for what the server judges by its time. */
export const serverNow = () => Date.now() + (behind.get() ?? assumed)

/**
 * The present moment, for all that people see, keep and go out by. A network sets the phone's clock, and nobody may have
 * set the server's; but a phone without one may be years behind, where only the satellites know.
 */
export function trueNow(): number {
  const phone = Date.now()
  const behind = behindSatellites()
  if (behind > 0) return phone + behind
  const server = serverNow()
  if (Math.abs(server - phone) < dayMs) return phone
  return agreed !== undefined && isNearer(phone - agreed, server - agreed) ? phone : server
}

/** By how many milliseconds phone and server differ, while nothing tells which of them is wrong. */
export const disputedTime = () => (behindSatellites() > 0 ? 0 : Math.abs(behind.get() ?? 0))

/** So many days the server is away from what the app shows as today, while nothing tells which of them is wrong. */
export const disputedDays = () =>
  disputedTime() > 0 ? Math.floor(Math.abs(serverNow() - trueNow()) / dayMs) : 0

import { minuteMs } from '../base/chinaTime'
import { whenNetworkReturns } from '../net/networkReturn'
import { haversineMeters } from '../shared/distance'
import { currentLocation } from './currentLocation'
import { type LocationFix, placeNameFields } from './locationFix'
import { placeNamesAt } from './placeNames'
import { saveLocationFix } from './storedLocation'

/** Metres. A smaller move may only be an error of the measurement. */
const step = 5
/**
 * Metres within which the names of a place are right, and within which they may stay until newer ones come. Without a
 * network none come, and the other bank of a river may lie in another province.
 */
const sameDistrict = 500
const sameTown = 5000
/** Milliseconds between two questions for names, as somebody who drives reaches new places all the time. */
const pause = 20_000
/** The same after one without an answer, as at sea: a network that returns ends the pause. */
const pauseAfterFailure = 10 * minuteMs

let askedAt = Number.NEGATIVE_INFINITY
let isAnswered = true

export function share(fix: LocationFix) {
  currentLocation.publish(fix)
  saveLocationFix(fix)
}

/** Shares a position at once; the names of the place follow, if the user is still near it by then. */
export async function shareWithNames(fix: LocationFix) {
  share(withLastNames(fix).fix)
  await findNames(fix)
}

/** Shares where the user has moved to, and finds out what that place is called once it is another one. */
export function shareMove(fix: LocationFix) {
  const last = lastMeasured()
  if (last && isSame(last, fix)) return currentLocation.confirm(fix)
  const { away, fix: named } = withLastNames(fix)
  currentLocation.publish(named)
  if (away > sameDistrict && Date.now() - askedAt > (isAnswered ? pause : pauseAfterFailure))
    void findNames(fix)
}

/** The same place, and known about as well. */
function isSame(last: LocationFix, fix: LocationFix): boolean {
  const [least = 1, most = 1] = [last.accuracy, fix.accuracy].sort((a = 1, b = 1) => a - b)
  return haversineMeters(last.gcj02, fix.gcj02) < step && most < 2 * least
}

const lastMeasured = () => (currentLocation.fix?.isIpLocation ? undefined : currentLocation.fix)

/** Adds the names of the last position while they may be right. `away` is in metres from where they were found. */
function withLastNames(fix: LocationFix): { away: number; fix: LocationFix } {
  const last = lastMeasured()
  const namedAt = last?.namedAt ?? (last?.city ? last.gcj02 : undefined)
  const away = namedAt ? haversineMeters(namedAt, fix.gcj02) : Number.POSITIVE_INFINITY
  if (away >= (isAnswered ? sameTown : sameDistrict)) return { away, fix: { ...fix, ...noNames } }
  // The street is left out sooner: it may be written on a photo.
  const street = away > sameDistrict && { township: undefined, address: undefined }
  return { away, fix: { ...last, ...street, ...fix, namedAt } }
}

const noNames = Object.fromEntries(
  [...Object.keys(placeNameFields), 'namedAt'].map(name => [name, undefined]),
)

let stopWaiting = () => {}

/** Without a network it asks again as soon as there is one. */
async function findNames({ gcj02 }: LocationFix) {
  askedAt = Date.now()
  const names = await placeNamesAt(gcj02).catch(() => undefined)
  stopWaiting()
  isAnswered = names !== undefined
  if (!names) stopWaiting = whenNetworkReturns(() => currentLocation.fix && findNames(currentLocation.fix))
  if (!currentLocation.fix) return
  const fix = { ...currentLocation.fix, timestamp: currentLocation.measuredAt }
  if (names) {
    if (haversineMeters(fix.gcj02, gcj02) <= sameTown) share({ ...fix, ...names, namedAt: gcj02 })
  } else if (!fix.isIpLocation) {
    const { away, fix: nameless } = withLastNames(fix)
    if (away >= sameDistrict) currentLocation.publish(nameless)
  }
}

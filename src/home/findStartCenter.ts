import { when } from 'mobx'
import type { Gcj02 } from '../base/coordinates'
import type { PageLife } from '../common/PageLife'
import { currentLocation } from '../location/currentLocation'
import type { LocationFix } from '../location/locationFix'
import { isLocationPermissionGranted, locationPermission } from '../location/locationPermission'
import { findStartPosition } from '../location/startPosition'
import { loadCachedIpLocation } from '../location/storedLocation'
import { whenNetworkReturns } from '../net/networkReturn'

/** Milliseconds that the map waits for a position before it opens without one. */
const patience = 2500

/**
 * Finds where the home map opens. What the phone remembers is used at once, so that the map does not wait for
 * a measurement; `corrected` gets the fresh position when it comes, also when the user allows it only later.
 */
export async function findStartCenter(
  life: PageLife,
  corrected: (position: Gcj02) => void,
): Promise<Gcj02 | undefined> {
  const known = await knownPosition()
  const correct = (fix?: LocationFix) => {
    if (fix && life.open) corrected(fix.gcj02)
  }
  const fresh = findStartPosition(correct)
  void isLocationPermissionGranted().then(granted => {
    const isAllowed = () => locationPermission.precision !== undefined
    if (!granted) life.onEnd(when(isAllowed, () => void findStartPosition(correct).then(correct)))
  })
  const givenUp = new Promise<undefined>(resolve => life.after(patience, () => resolve(undefined)))
  const center = known ?? (await Promise.race([fresh, givenUp]))?.gcj02
  if (known || !center) void fresh.then(fix => (fix ? correct(fix) : lookAgain(life, correct)))
  return center
}

/**
 * Asks again when the network returns: without one there was not even the rough position of its address. It may have
 * returned while the first question still waited, so the next one comes at once.
 */
function lookAgain(life: PageLife, found: (fix: LocationFix) => void) {
  const look = async () => {
    const fix = await findStartPosition()
    if (!fix) return
    stop()
    found(fix)
  }
  const stop = whenNetworkReturns(look)
  life.onEnd(stop)
  void look()
}

/** Without the permission no measured position is used, however it was kept. */
async function knownPosition(): Promise<Gcj02 | undefined> {
  const shared = currentLocation.fix
  if (shared?.isIpLocation || (shared && (await isLocationPermissionGranted()))) return shared.gcj02
  return loadCachedIpLocation()?.gcj02
}

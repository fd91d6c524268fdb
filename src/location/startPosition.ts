import { showToast } from '../common/popups/toast'
import { currentLocation } from './currentLocation'
import { isRough, type LocationFix } from './locationFix'
import { isLocationPermissionGranted, mayLocateNow } from './locationPermission'
import { getCurrentLocation, ipLocationFix } from './locationService'
import { share, shareWithNames } from './shareLocation'
import { loadCachedIpLocation, loadCachedLocation } from './storedLocation'

/**
 * Where the home map opens: the phone's position when it may tell, else the last one known, else a rough one.
 * Without the permission no measured position is used, however it was kept. A phone that has travelled may need
 * longer than a start can wait: `late` gets what it measures then.
 */
export async function findStartPosition(
  late?: (fix: LocationFix | undefined) => void,
): Promise<LocationFix | undefined> {
  const granted = await isLocationPermissionGranted()
  const fresh = granted ? await locateWithPlaceNames() : undefined
  if (fresh) return fresh
  const start = await lastKnownPosition(granted)
  if (granted) void locateWithPlaceNames({ patient: true }).then(late)
  return start
}

async function lastKnownPosition(granted: boolean): Promise<LocationFix | undefined> {
  const shared = currentLocation.fix
  if (shared && (granted || shared.isIpLocation)) return shared
  const kept = granted ? loadCachedLocation() : loadCachedIpLocation()
  if (kept) currentLocation.publish(kept)
  return kept ?? locateByIp()
}

/** Measures anew and shares the result at once; its place names follow. */
export async function locateWithPlaceNames(
  options: { showToast?: boolean; shortTimeout?: boolean; patient?: boolean } = {},
): Promise<LocationFix | undefined> {
  const fix = await getCurrentLocation({ ...options, allowIpFallback: false })
  if (!fix) return undefined
  void shareWithNames(fix)
  return fix
}

/** For pages that speak of the user's own place: asks for the permission once in a run of the app. */
export async function locateOnceAsked() {
  if (!currentLocation.isMeasured) await locateWithPlaceNames({ shortTimeout: false })
}

/**
 * For the locate buttons: asks for the permission if need be, and tells the user what is in the way.
 * @param ifRough what he reads when the phone knows no better than roughly where he is
 */
export async function locateOnWish(ifRough = '请在地图上选择位置'): Promise<LocationFix | undefined> {
  if (!(await mayLocateNow())) return undefined
  const fix = await locateWithPlaceNames({ showToast: true, shortTimeout: false })
  if (fix && isRough(fix)) showToast(`定位不够准确，${ifRough}`)
  return fix
}

async function locateByIp(): Promise<LocationFix | undefined> {
  const fix = await ipLocationFix()
  if (fix) share(fix)
  return fix
}

import { minuteMs } from '../base/chinaTime'
import { convertCoordinates } from '../base/coordinates'
import { showToast } from '../common/popups/toast'
import { phoneLocator } from '../platform/geolocation'
import { logWarning } from '../platform/log'
import { fetchIpCoordinate } from './api'
import { DeviceLocation } from './DeviceLocation'
import type { LocationFix } from './locationFix'
import { isLocationPermissionGranted, requestLocationPermissionFlow } from './locationPermission'

const deviceLocation = new DeviceLocation(phoneLocator)

interface LocationOptions {
  /** Tells the user why there is no position. */
  showToast?: boolean
  /** Waits 2 seconds for the phone, otherwise 10. */
  shortTimeout?: boolean
  /** Waits for minutes, which the phone may need to find its satellites after a journey. */
  patient?: boolean
  /** Is content with the rough position of the network connection. */
  allowIpFallback?: boolean
}

/** Where the user is; never throws. */
export async function getCurrentLocation(options: LocationOptions = {}): Promise<LocationFix | undefined> {
  const { shortTimeout = true, allowIpFallback = true } = options
  const timeLimit = options.patient ? 5 * minuteMs : shortTimeout ? 2000 : 10_000
  try {
    if (!(await mayLocate())) throw new Error('定位失败: 没有位置权限')
    return await deviceLocation.request(timeLimit)
  } catch (error) {
    const rough = allowIpFallback ? await ipLocationFix() : undefined
    if (!rough && options.showToast) showToast(error instanceof Error ? error.message : '定位失败')
    return rough
  }
}

/** Roughly, by the address of the network connection. */
export async function ipLocationFix(): Promise<LocationFix | undefined> {
  try {
    const { position, ...names } = await fetchIpCoordinate()
    return {
      ...names,
      gcj02: position,
      wgs84: convertCoordinates(position, 'wgs84'),
      isIpLocation: true,
      accuracy: 5000,
      timestamp: Date.now(),
    }
  } catch (error) {
    logWarning('IP定位失败', error)
    return undefined
  }
}

/** Measures about every so many milliseconds until the given function is called. */
export const locationUpdates = (
  interval: number,
  located: (fix: LocationFix) => void,
  failed: () => void = () => {},
) => deviceLocation.updates(interval, located, failed)

let asked: Promise<unknown> | undefined

/** The question comes once in a run of the app; afterwards only what the user does asks again. */
async function mayLocate(): Promise<boolean> {
  if (await isLocationPermissionGranted()) return true
  asked ??= requestLocationPermissionFlow()
  await asked
  return isLocationPermissionGranted()
}

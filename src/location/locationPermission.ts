import { makeModel } from '../base/model'
import { requestPermissionWithNotice } from '../common/popups/permissionNotice'
import { showToast } from '../common/popups/toast'
import { logError } from '../platform/log'
import { isUsable, type PermissionStatus, permissionStatus } from '../platform/permissions'

type Precision = 'exactLocation' | 'location'

export interface LocationPermissionResult {
  granted: boolean
  /** What was in the way before the user was asked. */
  error: 'none' | 'exception' | Exclude<PermissionStatus, 'granted' | 'limited'>
}

/** What the last look has shown, for whatever goes on by itself once the user allows it. */
class LocationPermission {
  /** How exactly the app may know where the user is; missing while it may not. */
  precision?: Precision = undefined

  constructor() {
    makeModel(this)
  }

  async look() {
    this.note(await findPrecision())
  }

  private note(precision?: Precision) {
    this.precision = precision
  }
}

export const locationPermission = new LocationPermission()

async function findPrecision(): Promise<Precision | undefined> {
  for (const precision of ['exactLocation', 'location'] as const)
    if (isUsable(await permissionStatus(precision))) return precision
  return undefined
}

/** Asks with the reason in view. What the user has refused for good is not asked again. */
export async function requestLocationPermissionFlow(
  precision: Precision = 'location',
): Promise<LocationPermissionResult> {
  try {
    const before = await permissionStatus(precision)
    const now = before === 'denied' ? await requestPermissionWithNotice(precision) : before
    await locationPermission.look()
    return isUsable(before) || isUsable(now)
      ? { granted: true, error: 'none' }
      : { granted: false, error: before }
  } catch (error) {
    logError('位置权限请求异常', error)
    return { granted: false, error: 'exception' }
  }
}

/** For a button that locates: the user is told what is in the way, and led to where he can change it. */
export async function mayLocateNow(): Promise<boolean> {
  const { granted, error } = await requestLocationPermissionFlow()
  if (granted) return true
  const obstacles = await import('./locationObstacles').catch(() => undefined)
  if (!obstacles) showToast('网络异常，请稍后重试')
  return obstacles?.clearWay(error) ?? false
}

export async function isLocationPermissionGranted(): Promise<boolean> {
  try {
    await locationPermission.look()
  } catch (error) {
    logError('位置权限检查异常', error)
    return false
  }
  return locationPermission.precision !== undefined
}

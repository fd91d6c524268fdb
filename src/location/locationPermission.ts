import { requestPermissionWithNotice } from '../common/popups/permissionNotice'
import { logError } from '../platform/log'
import { isUsable, permissionStatus } from '../platform/permissions'

interface LocationPermissionResult {
  granted: boolean
  error: 'none' | 'denied' | 'permanentlyDenied' | 'exception'
}

/** Asks with the reason in view. What the user has refused for good is not asked again. */
export async function requestLocationPermissionFlow(): Promise<LocationPermissionResult> {
  try {
    let status = await permissionStatus('location')
    if (status === 'denied') status = await requestPermissionWithNotice('location')
    if (isUsable(status)) return { granted: true, error: 'none' }
    return { granted: false, error: status === 'denied' ? 'denied' : 'permanentlyDenied' }
  } catch (error) {
    logError('位置权限请求异常', error)
    return { granted: false, error: 'exception' }
  }
}

export async function isLocationPermissionGranted(): Promise<boolean> {
  try {
    return isUsable(await permissionStatus('location'))
  } catch (error) {
    logError('位置权限检查异常', error)
    return false
  }
}

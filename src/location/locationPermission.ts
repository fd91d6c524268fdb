import { requestPermissionWithNotice } from '../common/popups/permissionNotice'
import { showToast } from '../common/popups/toast'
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

/** For a button that locates: the user is told what is in the way. */
export async function mayLocateNow(): Promise<boolean> {
  const { granted, error } = await requestLocationPermissionFlow()
  if (error === 'permanentlyDenied') {
    showToast('定位权限被永久拒绝，请前往系统设置开启')
    await (await import('../platform/outsideApps')).openAppPermissionSettings()
  }
  return granted
}

export async function isLocationPermissionGranted(): Promise<boolean> {
  try {
    return isUsable(await permissionStatus('location'))
  } catch (error) {
    logError('位置权限检查异常', error)
    return false
  }
}

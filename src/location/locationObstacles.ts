import { Capacitor } from '@capacitor/core'
import { askQuestion } from '../common/popups/dialogs'
import { openPermissionSettings } from '../common/popups/permissionSettings'
import { showToast } from '../common/popups/toast'
import { openLocationSettings } from '../platform/outsideApps'
import {
  isLocationPermissionGranted,
  type LocationPermissionResult,
  requestLocationPermissionFlow,
} from './locationPermission'

/** Tells the user why there is no position, and leads him to where he can change it. Gives whether he has. */
export async function clearWay(obstacle: LocationPermissionResult['error']): Promise<boolean> {
  if (obstacle === 'restricted')
    return (await switchLocationOn()) && (await requestLocationPermissionFlow()).granted
  if (obstacle === 'permanentlyDenied' && window.isSecureContext) {
    if (await wantsSettings()) await openPermissionSettings('位置')
    return isLocationPermissionGranted()
  }
  showToast(window.isSecureContext ? '未允许定位' : '浏览器只在安全网址（https）下提供定位')
  return false
}

/** The phone's location, which serves all apps. */
export const switchLocationOn = async () =>
  (await askQuestion({
    title: '手机定位已关闭',
    content: '开启手机的定位服务后，才能知道所在的位置。',
    confirm: '去开启',
  })) && openLocationSettings()

/** Those of a browser are only described to him. */
const wantsSettings = async () =>
  !Capacitor.isNativePlatform() ||
  askQuestion({
    title: '允许使用位置',
    content: '定位权限已被拒绝，可在系统设置中重新允许。',
    confirm: '去设置',
  })

import { askQuestion } from '../../common/popups/dialogs'
import { showToast } from '../../common/popups/toast'
import { switchLocationOn } from '../../location/locationObstacles'
import { mayLocateNow, requestLocationPermissionFlow } from '../../location/locationPermission'
import { push } from '../../navigation/stack'
import { measuresInBackground } from '../../platform/backgroundLocation'
import { isBatteryUnrestricted, openBatterySettings } from '../../platform/batteryPolicy'
import {
  isUsable,
  type PermissionKind,
  permissionStatus,
  requestPermission,
} from '../../platform/permissions'
import { recordingPermissionGuidePage } from '../pages'

/** What a recording needs to go on behind a locked screen. */
export interface RecordingRights {
  /** The exact one: the phone's service doesn't start with the approximate position. */
  location: boolean
  /** The phone's location is switched off for all apps. */
  locationOff: boolean
  background: boolean
  notifications: boolean
  battery: boolean
}

const has = async (kind: PermissionKind) => isUsable(await permissionStatus(kind))

export async function recordingRights(): Promise<RecordingRights> {
  const [location, background, notifications, battery] = await Promise.all([
    permissionStatus('exactLocation'),
    has('backgroundLocation'),
    has('notifications'),
    isBatteryUnrestricted(),
  ])
  const locationOff = location === 'restricted'
  return { location: isUsable(location), locationOff, background, notifications, battery }
}

/**
 * Whether the user has taken the permission away. A browser that was allowed to only once asks again by itself, and a
 * phone whose location is switched on again goes on.
 */
export async function hasLostLocation(): Promise<boolean> {
  const status = await permissionStatus('exactLocation').catch(() => 'granted' as const)
  return status === 'permanentlyDenied' || (measuresInBackground && status === 'denied')
}

/** What to tell during a recording; nothing when all is there. */
export async function stabilityHint(): Promise<string | undefined> {
  if (!measuresInBackground) return undefined
  const rights = await recordingRights()
  if (rights.locationOff) return '手机定位已关闭，暂时无法记录，点击去开启'
  const missing = [
    !rights.location && '前台定位',
    !rights.background && '后台定位',
    !rights.notifications && '通知权限',
    !rights.battery && '省电策略无限制',
  ].filter(Boolean)
  return missing.length > 0 ? `录制稳定性受限：缺少${missing.join('、')}，点击去设置` : undefined
}

/** What a browser can't do at all is said as long as it records. */
export const onlyInFront = '后台定位未完全开启，已进入前台记录模式（锁屏可能中断）'

/**
 * Asks for all that is missing, as long as the recording is wanted. Gives what the user should know at the start; nothing
 * when it can't begin.
 */
export async function prepareRecording(isWanted = () => true): Promise<string[] | undefined> {
  if (!measuresInBackground) return (await mayLocateNow()) ? [] : undefined
  await askForNotifications()
  const notes = isWanted() ? await askForLocation() : undefined
  if (notes && isWanted()) await askForBattery()
  return notes
}

async function askForNotifications() {
  if (await has('notifications')) return
  const status = await requestPermission('notifications')
  if (isUsable(status)) return
  showToast(
    status === 'permanentlyDenied'
      ? '通知权限被永久拒绝，建议在系统设置中开启以保证后台记录稳定'
      : '未开启通知权限，后台记录稳定性可能下降',
  )
}

async function askForLocation(): Promise<string[] | undefined> {
  const { granted, error } = await requestLocationPermissionFlow('exactLocation')
  if (granted) return (await has('backgroundLocation')) ? [] : [onlyInFront]
  if (error === 'restricted') return (await switchLocationOn()) ? askForLocation() : undefined
  if (error === 'permanentlyDenied') showToast('定位权限被永久拒绝，请在系统设置中手动开启')
  if (!(await push(recordingPermissionGuidePage))) return undefined
  if (!(await has('exactLocation'))) {
    showToast('定位权限不足，无法开始轨迹记录')
    return undefined
  }
  return (await has('backgroundLocation')) ? [] : ['后台定位未完全开启，锁屏后轨迹可能中断']
}

async function askForBattery() {
  if (await isBatteryUnrestricted()) return
  const willSet = await askQuestion({
    title: '优化后台稳定性',
    content: '当前电池策略可能导致锁屏后轨迹断流。是否现在去设置为“无限制”？',
    cancel: '继续录制',
    confirm: '去设置',
  })
  if (!willSet) showToast('已进入渐进模式继续录制，后续会再次提醒优化电池策略')
  else if (!(await openBatterySettings())) showToast('当前机型无法直接打开电池策略页，建议手动设置为无限制')
  else if (!(await isBatteryUnrestricted())) showToast('电池策略仍非无限制，已进入渐进式模式继续记录')
}

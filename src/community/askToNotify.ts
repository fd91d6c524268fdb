import { Bell } from 'lucide-react'
import { createElement } from 'react'
import { dismissTopNotification, showTopNotification } from '../common/popups/toast'
import { notificationPermission, requestNotifications } from '../platform/localNotifications'
import { logWarning } from '../platform/log'
import { preferences } from '../store/preferences'

/** Asks for the right to notify. Call it when the user has an answer to wait for: he reads that this is the reason. */
export async function askToNotify() {
  try {
    const permission = await notificationPermission()
    const granted = permission === 'granted' || (permission === 'prompt' && (await ask()))
    await preferences.hasPushPermission.set(granted)
  } catch (error) {
    logWarning('无法申请通知权限', error)
  }
}

function ask() {
  showTopNotification(createElement(Bell), '允许通知后，客服回复时会提醒您', { title: '通知权限申请' })
  return requestNotifications().finally(dismissTopNotification)
}

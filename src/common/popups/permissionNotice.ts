/*
 * Asks the system for a permission and keeps a notice with the reason at the top of the screen
 * while that question is open. A permission that is already usable returns at once, with neither
 * notice nor question. Whatever fails on the way is logged and comes back as a refusal, so callers
 * get a status to go by.
 */
import { Camera, Images, type LucideIcon, MapPin } from 'lucide-react'
import { createElement } from 'react'
import { logError } from '../../platform/log'
import {
  isUsable,
  type PermissionKind,
  type PermissionStatus,
  permissionStatus,
  requestPermission,
} from '../../platform/permissions'
import { dismissTopNotification, showTopNotification } from './toast'

interface Notice {
  icon: LucideIcon
  title: string
  message: string
  colour: string
}

/** Why the app asks; the other kinds explain themselves. */
const notices: Partial<Record<PermissionKind, Notice>> = {
  camera: {
    icon: Camera,
    title: '相机权限申请',
    message: '需要使用相机权限，请在弹窗中选择允许',
    colour: '#4caf50',
  },
  photos: {
    icon: Images,
    title: '相册权限申请',
    message: '需要访问相册权限，请在弹窗中选择允许',
    colour: '#ff9800',
  },
  location: {
    icon: MapPin,
    title: '位置权限申请',
    message: 'Ostrelle需要获取您的位置信息，请在弹窗中选择允许',
    colour: '#2196f3',
  },
  exactLocation: {
    icon: MapPin,
    title: '位置权限申请',
    message: '记录轨迹需要精确位置，请在弹窗中选择允许',
    colour: '#2196f3',
  },
  backgroundLocation: {
    icon: MapPin,
    title: '后台定位权限申请',
    message: '轨迹锁屏记录需要后台定位权限，请在弹窗中选择“始终允许”',
    colour: '#2196f3',
  },
}

/** Asks for a permission that is not yet there, with the reason in view while the system's question is up. */
export async function requestPermissionWithNotice(kind: PermissionKind): Promise<PermissionStatus> {
  try {
    const status = await permissionStatus(kind)
    if (isUsable(status)) return status
    const notice = notices[kind]
    // A kind without an entry in the table is asked for without a notice.
    if (!notice) return await requestPermission(kind)
    const { icon, message, title, colour } = notice
    showTopNotification(createElement(icon), message, { title, colour })
    // Clears the notice on a rejected request too; awaiting here, not just returning the promise,
    // lets the catch below see that rejection.
    return await requestPermission(kind).finally(dismissTopNotification)
  } catch (error) {
    logError(`权限请求异常: ${kind}`, error)
    return 'denied'
  }
}

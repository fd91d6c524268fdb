import { logError } from '../../platform/log'
import type { PermissionStatus } from '../../platform/permissions'

/** The text that stands in place of the picture, and what the user can do. */
export interface CameraProblem {
  text: string
  remedy: 'retry' | 'settings' | 'systemCamera'
}

type Cause = Exclude<PermissionStatus, 'granted' | 'limited'> | 'missing' | 'noLivePicture'

interface ProblemTexts extends Record<Cause, string> {
  /** Names the button that tries again. */
  retry: string
  /** Shown when the camera doesn't start, whatever the reason. */
  notStarted?: string
}

const problems: ProblemTexts = {
  permanentlyDenied: '相机权限被永久拒绝\n请在设置中手动开启',
  denied: '相机权限被拒绝\n无法使用拍照功能',
  restricted: '相机权限受到系统限制',
  missing: '未找到可用的相机',
  noLivePicture: '当前连接不支持实时预览\n请使用系统相机',
  retry: '重试',
}

/** What each camera says when it may not show anything. */
export const problemTexts = {
  photo: problems,
  watermark: { ...problems, restricted: '需要相机权限才能拍照' },
  scan: {
    ...problems,
    denied: '相机权限被拒绝\n您仍可从相册识别',
    missing: '未找到可用的相机\n您仍可从相册识别',
  },
  fish: {
    ...problems,
    permanentlyDenied: '相机权限被永久拒绝\n你仍可使用相册识鱼',
    denied: '相机权限被拒绝\n你仍可使用相册识鱼',
    restricted: '需要相机权限才能拍照识鱼',
    missing: '未找到可用相机\n你仍可使用相册识鱼',
    notStarted: '相机初始化失败\n你仍可使用相册识鱼',
    retry: '重新尝试',
  },
}

/** A failure whose text is made for the user. */
export class CameraFault extends Error {
  readonly problem: CameraProblem

  constructor(text: string, remedy: CameraProblem['remedy'] = 'retry') {
    super(text)
    this.problem = { text, remedy }
  }
}

const reasons: Record<string, string> = {
  NotReadableError: '相机正被其他应用使用',
  NotFoundError: '未找到相机',
  OverconstrainedError: '未找到相机',
  NotAllowedError: '没有相机权限',
}

/** For an error without a text for the user: `instead`, or else `failure` with the reason. */
export function problemOf(error: unknown, failure: string, instead?: string): CameraProblem {
  if (error instanceof CameraFault) return error.problem
  logError(failure, error)
  if (instead) return { text: instead, remedy: 'retry' }
  const reason = error instanceof Error ? (reasons[error.name] ?? error.message) : String(error)
  return { text: `${failure}: ${reason}`, remedy: 'retry' }
}

import { logWarning } from '../platform/log'
import { startupDone } from '../platform/startupDone'
import { serverCode } from '../shared/serverCode'
import { isPrivacyAgreed } from '../store/agreement'
import { answer } from './answer'
import { apiRequest } from './api'

/** Counts what users do. Returns at once; an event that fails, or comes before the agreement, is lost. */
export function reportRetentionEvent(action: string, title: string) {
  if (action && title && isPrivacyAgreed()) void sendRetentionLog(action, title)
}

async function sendRetentionLog(action: string, title: string) {
  await startupDone
  const { code, msg } = await answer(apiRequest('/v1/users/appLog', { action, title }))
  if (code === serverCode.success) return
  logWarning(`[RetentionLog] 上报失败 action=${action} title=${title} code=${code} msg=${msg}`)
}

import { logWarning } from '../platform/log'
import { startupDone } from '../platform/startupDone'
import { serverCode } from '../shared/serverCode'
import { isPrivacyAgreed } from '../store/agreement'
import { answer } from './answer'
import { apiRequest } from './api'

/** One at a time: on a slow line they would else take all connections of the browser from what the user waits for. */
let last: Promise<unknown> = startupDone

/** Counts what users do. Returns at once; an event that fails, or comes before the agreement, is lost. */
export function reportRetentionEvent(action: string, title: string) {
  if (action && title && isPrivacyAgreed()) last = last.then(() => sendRetentionLog(action, title))
}

async function sendRetentionLog(action: string, title: string) {
  const event = `action=${action} title=${title}`
  try {
    if (!isPrivacyAgreed()) return
    const { code, msg } = await answer(apiRequest('/v1/users/appLog', { action, title }))
    if (code !== serverCode.success) logWarning(`[RetentionLog] 上报失败 ${event} code=${code} msg=${msg}`)
  } catch (error) {
    logWarning(`[RetentionLog] 上报异常 ${event}`, error)
  }
}

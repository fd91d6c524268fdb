import { logError, logInfo } from '../platform/log'
import { carrierLogin } from '../sdks/carrierLogin'
import { pushService } from '../sdks/push'
import { learnIfPhoneIsPlayed } from '../sdks/standIn'
import { wechat } from '../sdks/wechat'
import { preferences } from '../store/preferences'

let started: Promise<void> | undefined

/** Starts the services of other makers, once a run and never before the agreement. The app goes on when they fail. */
export function initOutsideSdks(): Promise<void> {
  started ??= startAll().catch(error => logError('外部服务初始化失败', error))
  return started
}

async function startAll() {
  const learning = learnIfPhoneIsPlayed()
  const registered = await wechat.register().catch(() => false)
  logInfo(`微信SDK初始化结果: ${registered ? '成功' : '失败'}`)
  await registerForPush().catch(error => logError('推送服务初始化失败', error))
  await carrierLogin.init()
  await learning
}

async function registerForPush() {
  const id = await pushService.register()
  if (id) await preferences.pushClientId.set(id)
}

import { when } from 'mobx'
import { minuteMs } from '../base/chinaTime'
import { jsonText, type LooseRecord, orElse, record, text } from '../base/readers'
import { ApiException, mayPass, networkFailure } from '../net/errors'
import { keepTrying } from '../net/keepTrying'
import { whileWanted } from '../net/sendInTurn'
import { isHidden } from '../platform/appState'
import { showNotification } from '../platform/localNotifications'
import { logError, logInfo, logWarning } from '../platform/log'
import { pushService } from '../sdks/push'
import { session } from '../store/session'
import { unreadMessages } from './messages/unreadMessages'

/** Takes messages from outside as long as somebody is signed in. */
export async function receivePushMessages(signal: AbortSignal) {
  while (!signal.aborted) {
    await when(() => session.signedIn, { signal })
    const { token } = session
    const isSame = () => session.signedIn && session.token === token
    await whileWanted(isSame, signal, async life => {
      try {
        await keepTrying(() => holdLine(token, life), mayOpenAgain, life)
      } catch {
        if (!life.aborted) logWarning('推送服务不可用')
        // What is refused now is refused until the next login.
        await when(() => !isSame(), { signal })
      }
    })
  }
}

const mayOpenAgain = (error: unknown) =>
  mayPass(error) || (error instanceof ApiException && error.code >= 500)

/** A connection that has held so long works: when it ends, another one opens at once. */
const soundTime = minuteMs

async function holdLine(token: string, life: AbortSignal) {
  const opened = Date.now()
  const isSound = () => Date.now() - opened >= soundTime
  try {
    await pushService.receive(token, message => void handleMessage(message), life)
  } catch (error) {
    if (!isSound()) throw error
  }
  if (!isSound()) throw networkFailure()
}

const readWords = record({ title: orElse(text, '系统消息'), content: orElse(text, '您有新消息') })

/** In the foreground the pages themselves show what is new. */
export async function handleMessage(message: LooseRecord) {
  unreadMessages.tellOfNew()
  try {
    if (!isHidden()) return logInfo('前台收到消息，跳过通知')
    const words = message.payload == null ? readWords(message) : jsonText(readWords)(message.payload)
    if (!words) return logWarning('收到的消息无法识别')
    await showNotification({ title: words.title, body: words.content })
    logInfo('后台收到消息，已创建通知')
  } catch (error) {
    logError('通知未能显示', error)
  }
}

import { MessageSquareText } from 'lucide-react'
import { listOf, text } from '../base/readers'
import { mayPass } from '../net/errors'
import { keepTrying } from '../net/keepTrying'
import { logWarning } from '../platform/log'
import { showPhoneNotice } from './phoneNotice'
import { askStandIn } from './standIn'

/**
 * Messages that our own server only plays reach no phone by themselves, so the app fetches and shows them.
 * @param needed as long as the page waits for what the message says
 */
export async function awaitSms(phone: string, needed: AbortSignal) {
  try {
    const ask = () => askStandIn('sms', { phone })
    const { messages } = await keepTrying(ask, mayPass, needed)
    const latest = listOf(text)(messages)?.at(-1)
    if (!latest) return
    const icon = <MessageSquareText />
    showPhoneNotice({ title: '短信', body: latest, icon, colour: '#134857' }, needed)
  } catch (error) {
    logWarning('收取短信失败', error)
  }
}

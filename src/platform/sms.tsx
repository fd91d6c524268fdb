import { Capacitor } from '@capacitor/core'
import { MessageSquareText } from 'lucide-react'
import { overlays } from '../common/controls/toast'
import { listOf, text } from '../common/values'
import { logWarning } from './log'
import { askStandIn } from './standIn'

const shownFor = 12_000

/** A real phone shows its text messages by itself; the simulated one fetches them and does the same. */
export async function awaitSms(phone: string) {
  if (Capacitor.isNativePlatform()) return
  try {
    const { messages } = await askStandIn('sms', { phone })
    const latest = listOf(text)(messages)?.at(-1)
    if (latest) showNotice(latest)
  } catch (error) {
    logWarning('收取短信失败', error)
  }
}

function showNotice(body: string) {
  const notice = { title: '短信', body, icon: <MessageSquareText />, colour: '#134857' }
  overlays.notify(notice)
  setTimeout(() => {
    if (overlays.notification === notice) overlays.notify()
  }, shownFor)
}

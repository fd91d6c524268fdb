import { optional, record, text } from '../base/readers'
import { askQuestion } from '../common/popups/dialogs'
import { logWarning } from '../platform/log'
import { launchExternalUrl } from '../platform/outsideApps'
import { isOwnAddress, isWebAddress, leavesApp } from './addresses'
import { serveMessage } from './bridge'
import { foreignPagesOpenOutside } from './foreignPages'
import { pageKnowledge } from './pageKnowledge'
import { openWebView } from './pages'

/** What the script "/bridge.js" of a shown page sends: its address, its own message, or a link that was tapped. */
const readSent = record({
  velmarPage: optional(text),
  velmarBridge: optional(text),
  velmarLink: optional(text),
})

interface Listener {
  close(): void
  /** A page has begun to load, perhaps after a link in the one before. */
  opened(address: string): void
}

/** Lets the page in the frame talk with the app until the given function is called. */
export function listenToFrame(
  frame: () => Window | null | undefined,
  { close, opened }: Listener,
): () => void {
  const followLink = linkFollower()
  const received = ({ source, origin, data }: MessageEvent<unknown>) => {
    const page = frame()
    if (!page || source !== page || !isWebAddress(origin)) return
    const sent = readSent(data)
    if (sent?.velmarPage?.startsWith(`${origin}/`)) opened(sent.velmarPage)
    if (sent?.velmarLink) void followLink(sent.velmarLink)
    if (!sent?.velmarBridge) return
    const own = isOwnAddress(origin)
    // The browser delivers an answer only while the frame still shows a page of the origin that asked.
    const call = (name: string, argument: string) =>
      page.postMessage({ velmarAnswer: { name, argument } }, origin)
    void serveMessage(sent.velmarBridge, { own, call, close }, pageKnowledge)
  }
  window.addEventListener('message', received)
  return () => window.removeEventListener('message', received)
}

/**
 * Follows links that lead to other apps, and ignores others. A page can send them without a tap, so the user is asked
 * each time, with one question at a time.
 */
function linkFollower() {
  let asking = false
  return async (link: string) => {
    if (foreignPagesOpenOutside && isWebAddress(link)) return openWebView('', link)
    const scheme = link.split(':')[0]
    if (!leavesApp(link)) return logWarning(`不支持的链接: ${scheme}`)
    if (asking) return
    asking = true
    try {
      if (!(await askQuestion(questionFor(link)))) return
      if (!(await launchExternalUrl(link))) logWarning(`无法启动外部应用: ${scheme}`)
    } finally {
      asking = false
    }
  }
}

function questionFor(link: string) {
  const { protocol, pathname } = new URL(link)
  const receiver = readable(pathname)
  if (protocol === 'tel:') return { title: '拨打电话', content: receiver, confirm: '拨打' }
  if (protocol === 'sms:') return { title: '发送短信', content: `收信人：${receiver}`, confirm: '去发送' }
  if (protocol === 'mailto:') return { title: '写邮件', content: `收件人：${receiver}`, confirm: '去写信' }
  return { title: '打开其他应用', content: '网页想打开手机上的另一个应用', confirm: '打开' }
}

function readable(encoded: string): string {
  try {
    return decodeURIComponent(encoded)
  } catch {
    return encoded
  }
}

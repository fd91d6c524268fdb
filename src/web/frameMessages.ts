import { optional, record, text } from '../common/values'
import { logWarning } from '../platform/log'
import { launchExternalUrl } from '../platform/outsideApps'
import { isOwnAddress, isWebAddress, leavesApp } from './addresses'
import { serveMessage } from './bridge'
import { pageKnowledge } from './pageKnowledge'

/** What the script "/bridge.js" of a shown page sends: the page's own message, or a link that was tapped. */
const readSent = record({ velmarBridge: optional(text), velmarLink: optional(text) })

/** Lets the page in the frame talk with the app until the given function is called. */
export function listenToFrame(frame: () => Window | null | undefined, close: () => void): () => void {
  const received = ({ source, origin, data }: MessageEvent<unknown>) => {
    const page = frame()
    if (!page || source !== page || !isWebAddress(origin)) return
    const sent = readSent(data)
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

/** A link that no web page stands behind: some lead to other apps, the rest nowhere. */
async function followLink(link: string) {
  const scheme = link.split(':')[0]
  if (!leavesApp(link)) logWarning(`不支持的链接: ${scheme}`)
  else if (!(await launchExternalUrl(link))) logWarning(`无法启动外部应用: ${scheme}`)
}

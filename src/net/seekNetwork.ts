import { deployment } from '../platform/deployment'
import { isPrivacyAgreed } from '../store/agreement'
import { fetchReply } from './fetchReply'
import { keepTrying } from './keepTrying'
import { learnReach } from './networkReturn'

let seeking = false

/** Asks the server until it answers, so that a page that stands there with its fault tries again. */
export async function seekNetwork() {
  if (seeking || !isPrivacyAgreed()) return
  seeking = true
  await keepTrying(askServer, () => true, new AbortController().signal)
  seeking = false
}

async function askServer() {
  if (!navigator.onLine) throw new Error('The phone has no network')
  const { status } = await fetchReply(deployment.apiBaseUrl, { method: 'HEAD', mode: 'no-cors' })
  if (status >= 500 || !learnReach(true)) throw new Error('The server stays away')
}

import { deployment } from '../platform/deployment'
import { isPrivacyAgreed } from '../store/agreement'
import { fetchReply } from './fetchReply'
import { keepTrying } from './keepTrying'
import { learnReach, network } from './networkReturn'

let seeking = false

/** Asks the server until it answers, so that a page that stands there with its fault tries again. */
export async function seekNetwork() {
  if (seeking || !isPrivacyAgreed()) return
  seeking = true
  await keepTrying(findServer, () => true, new AbortController().signal)
  seeking = false
}

async function findServer() {
  if ((await askServer()) >= 500 || !learnReach(true)) throw new Error('The server stays away')
}

/** Milliseconds that somebody waits to be told whether he has a network. */
const patience = 5000

/** For those who hear nothing from another server: `network` says then whether ours answers. */
export async function askNetwork() {
  if (network.isThere) network.learn()
  try {
    const status = await askServer(AbortSignal.timeout(patience))
    learnReach(status < 500, true)
  } catch {
    learnReach(false)
  }
}

async function askServer(signal?: AbortSignal): Promise<number> {
  if (!navigator.onLine) throw new Error('The phone has no network')
  const { status } = await fetchReply(deployment.apiBaseUrl, { method: 'HEAD', mode: 'no-cors', signal })
  return status
}

import type { AddressInfo } from 'node:net'
import { deployment } from '../src/platform/deployment'
import { openPreferences } from '../src/store/preferences'
import { keepSecretsIn, memorySecrets } from '../src/store/secrets'
import { session } from '../src/store/session'
import { memoryStorage } from '../src/store/storage'
import { startTestServer } from './server.testing'

/** For tests that run the app's own models against a real server: a fresh phone for each call of `newPhone`. */
export async function startAppOnServer(options?: Parameters<typeof startTestServer>[0]) {
  const server = await startTestServer(options)
  await server.app.listen({ port: 0, host: '127.0.0.1' })
  const address = `http://127.0.0.1:${(server.app.server.address() as AddressInfo).port}`
  Object.assign(deployment, { apiBaseUrl: `${address}/api`, webHost: address, imageHost: address })
  keepSecretsIn(memorySecrets())

  async function newPhone(stored: Record<string, string> = {}) {
    await openPreferences(memoryStorage({ privacy_agreed: 'true', ...stored }))
    await session.logout()
  }
  /** Signs one of the sample world's people in on this phone. */
  const signIn = (id: number) => session.saveLoginResult({ token: server.users.startSession(id), id })
  return { ...server, newPhone, signIn }
}

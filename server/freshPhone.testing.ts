import 'fake-indexeddb/auto'
import { IDBFactory } from 'fake-indexeddb'
import { vi } from 'vitest'
import type { ServerParts } from './api'

/** For tests with several phones: the app's modules that are loaded next belong to a phone of their own. */
export async function startFreshPhone() {
  vi.resetModules()
  const { openPreferences } = await import('../src/store/preferences')
  const { memoryStorage } = await import('../src/store/storage')
  const { keepSecretsIn, memorySecrets } = await import('../src/store/secrets')
  const { database } = await import('../src/store/database')
  await openPreferences(memoryStorage({ privacy_agreed: 'true' }))
  keepSecretsIn(memorySecrets())
  globalThis.indexedDB = new IDBFactory()
  await database()
}

/** What such a phone asks by `fetch`, without a wire to the server. Nothing is sent before the result is called. */
export async function requestTo(
  { app }: Pick<ServerParts, 'app'>,
  address: string,
  { method = 'GET', headers, body }: RequestInit,
) {
  const { pathname, search } = new URL(address)
  // A form gets its text and type as a browser sends them.
  const sent = new Response(body)
  const form = body instanceof FormData && { 'content-type': sent.headers.get('content-type')! }
  const payload = body ? Buffer.from(await sent.arrayBuffer()) : undefined
  const request = {
    method: method as 'GET',
    url: pathname + search,
    headers: { ...(headers as Record<string, string>), ...form },
    payload,
  }
  return () => app.inject(request)
}

import 'fake-indexeddb/auto'
import { IDBFactory } from 'fake-indexeddb'
import { vi } from 'vitest'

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

/*
 * Checks, with an IndexedDB in memory, that entries stay readable and writable after the database
 * was raised to a higher version.
 */
import 'fake-indexeddb/auto'
import { openDB } from 'idb'
import { expect, test } from 'vitest'
import { LargeStore } from './database'
import { openPreferences } from './preferences'
import { memoryStorage } from './storage'

test('a build goes on with a database that a newer one has changed, in a window that was open, too', async () => {
  await openPreferences(memoryStorage())
  const days = new LargeStore<string>('days')
  await days.set('today', 'high water at noon')
  // The store's open connection has to give way to this. The next `get` then asks for version 1 in
  // vain and opens the database without naming one.
  const newer = await openDB('ostrelle', 3, { upgrade: fresh => void fresh.createObjectStore('later') })
  newer.close()
  expect(await days.get('today')).toBe('high water at noon')
  await days.set('today', 'high water at one')
  expect(await days.get('today')).toBe('high water at one')
})

/*
 * Plays several starts of the app on one phone, each with newly loaded modules over the same
 * secrets.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { memoryStorage } from './storage'

vi.mock('../platform/log', () => ({ logError() {} }))
beforeEach(() => void vi.resetModules())

test('a phone that once can’t open its secure storage keeps its id, and knows it again as soon as it can', async () => {
  const secrets = (await import('./secrets')).memorySecrets()
  const start = async () => {
    vi.resetModules()
    // The preferences are empty at each start, so an id can come back only from the secrets.
    await (await import('./preferences')).openPreferences(memoryStorage())
    const { keepSecretsIn } = await import('./secrets')
    keepSecretsIn(secrets)
    return import('./deviceId')
  }
  const first = await start()
  await first.readDeviceId()
  const id = first.deviceId()

  const later = await start()
  // Fails once: the first read leaves a passing id in use, and the second finds the kept one.
  vi.spyOn(secrets, 'getItem').mockRejectedValueOnce(new Error('locked'))
  await later.readDeviceId()
  expect(later.deviceId()).not.toBe(id)
  await later.readDeviceId()
  expect(later.deviceId()).toBe(id)
  const last = await start()
  await last.readDeviceId()
  expect(last.deviceId()).toBe(id)
})

/*
 * Checks what the settings make of a stored record that is missing, partly unreadable or wider
 * than they know. `startWith` opens the preferences over memory before the defaults are stored,
 * and returns that storage so that a test can look at the JSON.
 */
import { expect, test, vi } from 'vitest'
import { openPreferences } from './preferences'
import { memoryStorage } from './storage'
import { readUserSettings, userSettings } from './userSettings'

const startWith = async (stored?: string) => {
  const storage = memoryStorage(stored === undefined ? {} : { app_config: stored })
  await openPreferences(storage)
  userSettings.storeDefaults()
  return storage
}

test('a new installation stores its defaults', async () => {
  const storage = await startWith()
  // `storeDefaults` does not wait for its write; until that arrives, parsing the empty text throws
  // and this tries again.
  await vi.waitFor(() =>
    expect(JSON.parse(storage.texts.get('app_config') ?? '')).toMatchObject({
      fontSizeScale: 1,
      locationServiceType: 'amap',
      windSpeedUnit: 'kmh',
    }),
  )
})

test('one odd value costs only itself', () => {
  // The absent wind unit becomes `ms`, not the `kmh` of a new installation.
  const read = readUserSettings({ fontSizeScale: 'x', language: 5, pressureUnit: 'psi', coordUnit: 'dms' })
  expect(read).toMatchObject({ fontSizeScale: 1, pressureUnit: 'hpa', coordUnit: 'dms', windSpeedUnit: 'ms' })
})

test('a change keeps what a newer version has stored beside it', async () => {
  const storage = await startWith('{"fontSizeScale":1.2,"nightMode":true}')
  expect(userSettings.current.fontSizeScale).toBe(1.2)
  // The stored record is spread first, so `nightMode` survives although no choice has that name.
  userSettings.change({ temperatureUnit: 'fahrenheit' })
  await vi.waitFor(() =>
    expect(JSON.parse(storage.texts.get('app_config') ?? '')).toMatchObject({
      fontSizeScale: 1.2,
      temperatureUnit: 'fahrenheit',
      nightMode: true,
    }),
  )
})

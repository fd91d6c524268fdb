/*
 * Checks how stored choices are read, defaulted and changed, with the preferences held in memory.
 * `startWith` opens the preferences before it loads the shared `appConfig`, since loading reads
 * from them.
 */
import { expect, test } from 'vitest'
import { appConfig, readAppConfig } from './appConfig'
import { openPreferences } from './preferences'
import { memoryStorage } from './storage'

const startWith = async (stored?: string) => {
  const storage = memoryStorage(stored === undefined ? {} : { app_config: stored })
  await openPreferences(storage)
  appConfig.load()
  return storage
}

test('a new installation stores its defaults', async () => {
  const storage = await startWith()
  expect(JSON.parse(storage.texts.get('app_config') ?? '')).toMatchObject({
    fontSizeScale: 1,
    locationServiceType: 'amap',
    windSpeedUnit: 'kmh',
  })
})

test('one odd value costs only itself', () => {
  // `psi` is none of the pressure units, so `hpa` steps in, while `dms` stays. The absent wind
  // unit becomes `ms`, not the `kmh` of a new installation.
  const read = readAppConfig({ fontSizeScale: 'x', language: 5, pressureUnit: 'psi', coordUnit: 'dms' })
  expect(read).toMatchObject({ fontSizeScale: 1, pressureUnit: 'hpa', coordUnit: 'dms', windSpeedUnit: 'ms' })
})

test('a change keeps what a newer version has stored beside it', async () => {
  const storage = await startWith('{"fontSizeScale":1.2,"nightMode":true}')
  expect(appConfig.current.fontSizeScale).toBe(1.2)
  appConfig.change({ temperatureUnit: 'fahrenheit' })
  // `change` doesn't wait for its write, so a microtask passes before the stored text is read.
  await Promise.resolve()
  expect(JSON.parse(storage.texts.get('app_config') ?? '')).toMatchObject({
    fontSizeScale: 1.2,
    temperatureUnit: 'fahrenheit',
    nightMode: true,
  })
})

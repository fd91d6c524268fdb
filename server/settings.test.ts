import { expect, test } from 'vitest'
import { SetupError } from './SetupError'
import { readSettings } from './settings'

test('a setting that is misspelt stops the start, and never leaves the logins open', () => {
  expect(readSettings({})).toMatchObject({ standIns: true, sampleWorld: true })
  expect(readSettings({ STAND_INS: 'off', SAMPLE_WORLD: 'on' })).toMatchObject({ standIns: false })
  readSettings({ HOME_POSITION: '30.25,120.16' })
  for (const wrong of [
    { STAND_INS: 'false' },
    { STAND_INS: 'OFF' },
    { SAMPLE_WORLD: '0' },
    { PORT: '80a' },
    { WEATHER: 'open-meteo.com' },
    { HOME_POSITION: '杭州' },
    { HOME_POSITION: '120.16,30.25' },
  ])
    expect(() => readSettings(wrong)).toThrow(SetupError)
  expect(() => readSettings({ STAND_INS: 'no' })).toThrow('STAND_INS is "no", but has to be "on" or "off".')
})

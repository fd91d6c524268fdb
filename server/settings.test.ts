import { expect, test } from 'vitest'
import { SetupError } from './SetupError'
import { parseSettings, readSettings, unknownAmong } from './settings'

test('a setting that is misspelt stops the start, and never leaves the logins open', () => {
  expect(readSettings({})).toMatchObject({ standIns: true, sampleWorld: true })
  expect(readSettings({ STAND_INS: 'off', SAMPLE_WORLD: 'on' })).toMatchObject({ standIns: false })
  readSettings({ HOME_POSITION: '30.25,120.16' })
  for (const wrong of [
    { STAND_INS: 'false' },
    { STAND_INS: 'OFF' },
    { STAND_INS: '' },
    { LOGINS: '/srv/ostrelle/logins.mjs' },
    { SAMPLE_WORLD: '0' },
    { PORT: '80a' },
    { WEATHER: 'open-meteo.com' },
    { HOME_POSITION: '杭州' },
    { HOME_POSITION: '120.16,30.25' },
  ])
    expect(() => readSettings(wrong)).toThrow(SetupError)
  expect(() => readSettings({ STAND_INS: 'no' })).toThrow('STAND_INS is "no", but has to be "on" or "off".')
})

test('a slip in the settings file never leaves the logins open in silence', () => {
  // HOST= after "?" belongs to the address, and DATA= after " #" to a comment, so neither counts
  // as a second setting.
  const settings = parseSettings(
    '\uFEFFSTAND_INS=off\r\n\n# DATA=/old\nWEATHER=https://a.cn/?HOST=b # or DATA=/c\nSTANDINS=off',
  )
  expect(settings).toMatchObject({ STAND_INS: 'off', WEATHER: 'https://a.cn/?HOST=b' })
  expect(unknownAmong(settings)).toEqual(['STANDINS'])
  for (const slip of [
    'STAND_INS: off',
    'STAND_INS off',
    'DATA=/srv/dataSTAND_INS=off',
    'DATA=/srv/data STAND_INS=off',
  ])
    expect(() => parseSettings(`PORT=80\n${slip}\nHOST=localhost`)).toThrow(/^Line 2 /)
})

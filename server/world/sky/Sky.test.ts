/*
 * Feeds Sky with hand-made rain over otherwise quiet sample hours and checks which dangers, day
 * sky and warning text come out.
 */
import { expect, test } from 'vitest'
import { hourMs, hourOf, midnightOf } from '../../../src/base/chinaTime'
import { wgs84 } from '../../../src/base/coordinates'
import { restOf, warningsOf } from '../../../src/shared/sky/warnings'
import { type Setting, Sky } from './Sky'
import { skyAt } from './sampleSky'

const day = '2027-07-20'
const midnight = midnightOf(day)
const at = wgs84(24.6404, 117.6549)
/**
 * Laid over the sample hours, so that their own rain, gusts or fog can't add dangers to those
 * under test.
 */
const calm = {
  skycon: 'CLOUDY',
  precipitation: 0,
  visibility: 20_000,
  gust: 3,
  apparentTemperature: 25,
} as const

/** When a river is closed after 2.5 mm an hour from the evening before on, for a whole day. */
function floodHours(setting: Setting) {
  // 24 hours from 18:00 to 17:00, 60 mm in all; the twentieth, at 13:00, reaches 50.
  const isWet = (time: Date) =>
    time.getTime() >= midnight - 6 * hourMs && time.getTime() < midnight + 18 * hourMs
  const hourAt = (time: Date) => ({ ...skyAt(at, time), ...calm, precipitation: isWet(time) ? 2.5 : 0 })
  // The end is counted from midnight, not read off a clock: 70 is 22:00 two days later.
  return new Sky(at, { hourAt }, setting)
    .dangersOn(day)
    .map(({ from, until }) => [hourOf(from), until && (until.getTime() - midnight) / hourMs])
}

test('a river is closed once much rain is on its way, of which its gauge has not told', () => {
  // 20 hours bring 50 mm, and three days later they are gone.
  expect(floodHours({ river: {} })).toEqual([[13, 70]])
  // Read at 08:00, the gauge leaves nine wet hours to count, 22.5 mm, too little to close the
  // river.
  expect(floodHours({ river: { readAt: midnight + 8 * hourMs } })).toEqual([])
  expect(floodHours({})).toEqual([])
})

test('a cloudburst at night marks its day, and tells how much falls', () => {
  const hourAt = (time: Date) => {
    const isWet = time.getTime() >= midnight && time.getTime() < midnight + 5 * hourMs
    const rain = isWet ? ({ precipitation: 20, skycon: 'STORM_RAIN' } as const) : {}
    return { ...skyAt(at, time), ...calm, ...rain }
  }
  const sky = new Sky(at, { hourAt })
  expect(sky.day(day)!.skycon).toBe('STORM_RAIN')
  expect(warningsOf(sky.dangersOn(day), restOf(day))).toEqual([
    '凌晨0点前后有暴雨，每小时20毫米，小心涨水和路滑，预计持续到凌晨5点前后',
  ])
})

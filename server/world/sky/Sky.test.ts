import { expect, test } from 'vitest'
import { hourMs, hourOf, midnightOf } from '../../../src/base/chinaTime'
import { wgs84 } from '../../../src/base/coordinates'
import { type Setting, Sky } from './Sky'
import { skyAt } from './sampleSky'

const day = '2027-07-20'
const midnight = midnightOf(day)
const at = wgs84(24.6404, 117.6549)
const calm = {
  skycon: 'CLOUDY',
  precipitation: 0,
  visibility: 20_000,
  gust: 3,
  apparentTemperature: 25,
} as const

/** When a river is closed after 2.5 mm an hour from the evening before on, for a whole day. */
function floodHours(setting: Setting) {
  const isWet = (time: Date) =>
    time.getTime() >= midnight - 6 * hourMs && time.getTime() < midnight + 18 * hourMs
  const hourAt = (time: Date) => ({ ...skyAt(at, time), ...calm, precipitation: isWet(time) ? 2.5 : 0 })
  return new Sky(at, { hourAt }, setting)
    .dangersOn(day)
    .map(({ from, until }) => [hourOf(from), until && (until.getTime() - midnight) / hourMs])
}

test('a river is closed once much rain is on its way, of which its gauge has not told', () => {
  // 20 hours bring 50 mm, and three days later they are gone.
  expect(floodHours({ river: {} })).toEqual([[13, 70]])
  expect(floodHours({ river: { readAt: midnight + 8 * hourMs } })).toEqual([])
  expect(floodHours({})).toEqual([])
})

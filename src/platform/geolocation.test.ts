import { expect, test } from 'vitest'
import { hourMs } from '../base/chinaTime'
import { byPhoneClock } from './geolocation'

test('positions bear the time of a phone that is hours ahead of the satellites', () => {
  const satellites = Date.parse('2026-12-31T15:50:00Z')
  const phone = satellites + 8 * hourMs
  // The first has waited for a while, and the last two come together.
  const times = [
    [0, 3000],
    [4000, 4200],
    [6000, 9000],
    [8000, 9000],
  ].map(([measured = 0, told = 0]) => byPhoneClock(satellites + measured, phone + told) - phone)
  expect(times).toEqual([3000, 4200, 6200, 8200])
})

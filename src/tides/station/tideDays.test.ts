/*
 * Checks tideDays with its real storage code on an IndexedDB in memory, which the first import
 * installs. Only the server's answer and the clock are made up.
 */
import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import { tideDays } from './tideDays'

// Vitest lifts this above the imports. Each day gets the same answer, so differences below come
// from the storage alone.
vi.mock('../../net/api', () => ({
  apiRequest: async () => ({
    code: 100,
    data: {
      chartTides: [{ dateTime: 1, height: 300, weathers: { skyCon: 'CLEAR_DAY' } }],
      dangers: [{ from: 1, dangers: [{ danger: 'storm', from: 1, until: 2 }] }],
      fishingTimeList: [{ start: 5, end: 7 }],
    },
  }),
}))

test('of a day that was loaded long before, the phone knows the tides and dangers, but not its weather', async () => {
  vi.spyOn(Date, 'now').mockReturnValue(Date.parse('2026-06-10T12:00:00+08:00'))
  await openPreferences(memoryStorage())
  const days = tideDays('15010')
  for (const day of ['2026-06-11', '2026-06-12']) await days.load(new AbortController().signal, day)
  const known = async (day: string) => {
    const { hours, fishingWindows, dangers } = (await days.known(day))!.value
    return [hours[0]!.height, hours[0]!.weather?.skycon, fishingWindows.length, dangers?.length]
  }
  // Both were loaded on June 10, and a forecast holds through the day after: June 11 keeps its
  // weather, June 12 loses weather and fishing windows. The height of 300 is read as 3 metres.
  expect(await known('2026-06-11')).toEqual([3, 'CLEAR_DAY', 1, 1])
  expect(await known('2026-06-12')).toEqual([3, undefined, 0, 1])
  expect(await days.known('2026-06-13')).toBeUndefined()
})

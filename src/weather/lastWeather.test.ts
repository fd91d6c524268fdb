/*
 * Stores one answer for a place, reopens the preferences with fresh storage that holds a user, and
 * looks the weather up again from near, from far, without a position and a month later.
 * fake-indexeddb/auto puts an IndexedDB in place for the test run.
 */
import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { dayMs } from '../base/chinaTime'
import { gcj02 } from '../base/coordinates'
import { openPreferences } from '../store/preferences'
import { memoryStorage } from '../store/storage'
import { fetchWeather, findLastWeather } from './api'

// The reply is the same whatever is asked.
vi.mock('../net/api', () => ({
  apiRequest: async () => ({ code: 100, data: { realtime: { temperature: 18 } } }),
}))

test('the weather that was seen last is there again, though the phone knows its place otherwise', async () => {
  await openPreferences(memoryStorage())
  const byNetwork = gcj02(24.48, 118.09)
  await fetchWeather({ position: byNetwork }, new AbortController().signal)
  await openPreferences(memoryStorage({ user_info: '{"id":"li"}' }))
  const seen = async (position = byNetwork, ofUser = true) =>
    (await findLastWeather({ position }, { ofUser }))?.value.data.realtime

  // About 7 km from the first position.
  const measured = gcj02(24.45, 118.03)
  expect(await seen()).toEqual({ temperature: 18 })
  expect(await seen(measured)).toEqual({ temperature: 18 })
  expect((await findLastWeather({}, { ofUser: true }))?.value.data.realtime).toEqual({ temperature: 18 })
  // Of a place that the user chose, nothing else is told.
  expect(await seen(measured, false)).toBeUndefined()
  expect(await seen(gcj02(39.9, 116.4))).toBeUndefined()
  // Nor does last month's weather say anything of today's.
  vi.setSystemTime(Date.now() + 30 * dayMs)
  expect(await seen()).toBeUndefined()
  // Without fake timers, setSystemTime moves just the date, so the awaited lookup still finishes.
  vi.useRealTimers()
})

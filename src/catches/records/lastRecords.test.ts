/*
 * Checks that kept answers to the question for this month's catches are not given out in the next
 * month. The network is replaced by one fixed answer, and the clock is moved from August to
 * September between asking and looking up.
 */
import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import { fetchCatchRecords, findLastRecords } from './api'

vi.mock('../../net/api', () => ({
  apiRequest: async () => ({ code: 100, data: { records: [{ id: 7 }], pages: 1 } }),
}))

test('without a network, last month’s catches are not this month’s', async () => {
  await openPreferences(memoryStorage())
  const now = vi.spyOn(Date, 'now').mockReturnValue(Date.parse('2026-08-31T20:00:00+08:00'))
  const found = async (monthOnly: boolean) =>
    (await findLastRecords({ monthOnly }, 'time', 1))?.value.items.map(({ id }) => id)
  for (const monthOnly of [true, false]) {
    await fetchCatchRecords({ monthOnly }, 'time', 1, new AbortController().signal)
    expect(await found(monthOnly)).toEqual(['7'])
  }
  // Ten past midnight in China is still 31 August in UTC, so this also shows that the month
  // follows China's calendar.
  now.mockReturnValue(Date.parse('2026-09-01T00:10:00+08:00'))
  expect([await found(true), await found(false)]).toEqual([undefined, ['7']])
})

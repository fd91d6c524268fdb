import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { gcj02 } from '../../base/coordinates'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import { fetchMapIndexData, findLastIndex, type IndexSubject } from './api'

vi.mock('../../net/api', () => ({
  apiRequest: async () => ({ code: 100, data: { hourly: [{ hours: '06', score: 73 }] } }),
}))

test('an index is found again on its own day only, also a few kilometres on', async () => {
  await openPreferences(memoryStorage())
  const asked: IndexSubject = {
    day: '2026-08-10',
    position: gcj02(24.48, 118.09),
    fishId: '101',
    fishingType: 't',
  }
  await fetchMapIndexData(new AbortController().signal, asked)
  const found = async (other: Partial<IndexSubject>) =>
    (await findLastIndex({ ...asked, ...other }, { ofUser: true }))?.value.hourly[0]?.score
  expect(await found({ position: gcj02(24.45, 118.03) })).toBe(73)
  expect(await found({ day: '2026-08-11' })).toBeUndefined()
  expect(await found({ fishId: '102' })).toBeUndefined()
})

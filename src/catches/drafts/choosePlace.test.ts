import 'fake-indexeddb/auto'
import { beforeEach, expect, test, vi } from 'vitest'
import { gcj02 } from '../../base/coordinates'
import { push } from '../../navigation/stack'
import { openPreferences } from '../../store/preferences'
import { handRecordsTo } from '../../store/recordOwner'
import { memoryStorage } from '../../store/storage'
import { fetchCatchRecords } from '../records/api'
import { newDraft } from './catchDraft'
import { choosePlace } from './choosePlace'

vi.mock('../records/api', () => ({ fetchCatchRecords: vi.fn() }))
vi.mock('../../location/pages', () => ({ locationPrivacyPage: {} }))
vi.mock('../../navigation/stack', () => ({ push: vi.fn() }))

beforeEach(() => openPreferences(memoryStorage()))

test('who hides his places finds them hidden on a new phone, too, and what he chooses there stays', async () => {
  handRecordsTo('li')
  const records = vi.mocked(fetchCatchRecords)
  const opened = vi.mocked(push)
  const choose = async (showLocation: boolean) => {
    opened.mockResolvedValueOnce({ position: gcj02(24.43, 118.1), showLocation } as never)
    await choosePlace(newDraft(), { source: 'camera' })
    return opened.mock.lastCall![1]
  }
  records.mockResolvedValueOnce({ items: [{ id: '7', isPlaceShown: false }], pages: 1 })
  expect([await choose(false), await choose(true), await choose(true)]).toMatchObject([
    { showLocation: false },
    { showLocation: false },
    { showLocation: true },
  ])
  expect(records).toHaveBeenCalledTimes(1)
})

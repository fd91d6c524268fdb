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

test('for earlier photos of one day the place is looked for once', async () => {
  handRecordsTo('li')
  const market = { position: gcj02(21.19, 110.41), address: '水产市场' }
  const opened = vi.mocked(push)
  opened.mockResolvedValue({ ...market, showLocation: true } as never)
  /** Where the page begins that asks for the place of a photo from then. */
  const startFor = async (time: number) => {
    await choosePlace(newDraft({ fishTime: time }), { source: 'album', showLocation: true })
    return opened.mock.lastCall![1]
  }
  const morning = Date.parse('2026-05-01T06:00+08:00')
  expect(await startFor(morning)).not.toHaveProperty('position')
  expect(await startFor(morning + 3_600_000)).toMatchObject(market)
  expect(await startFor(morning - 86_400_000)).not.toHaveProperty('position')
  // Who has just taken it is still there.
  expect(await startFor(Date.now())).not.toHaveProperty('position')
  await startFor(morning)
  handRecordsTo('wang')
  expect(await startFor(morning)).not.toHaveProperty('position')
})

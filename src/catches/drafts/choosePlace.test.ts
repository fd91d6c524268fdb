/*
 * Checks how choosePlace opens its page: with which choice of showing, and with which place
 * already filled in. Both tests replace push, read the props it was last given, and let its answer
 * stand for the user's. choosePlace notes that answer and it shapes the next opening, so the order
 * of calls matters. Preferences start empty before each test, but what learnChoice has learned
 * stays in its module.
 */
import 'fake-indexeddb/auto'
import { beforeEach, expect, test, vi } from 'vitest'
import { gcj02 } from '../../base/coordinates'
import type { CatchSummary } from '../../caught/catchSummary'
import { push } from '../../navigation/stack'
import { openPreferences } from '../../store/preferences'
import { handRecordsTo } from '../../store/recordOwner'
import { memoryStorage } from '../../store/storage'
import { fetchCatchRecords } from '../records/api'
import { newDraft } from './catchDraft'
import { choosePlace, learnChoice } from './choosePlace'

vi.mock('../records/api', () => ({ fetchCatchRecords: vi.fn() }))
vi.mock('../../location/pages', () => ({ locationPrivacyPage: {} }))
vi.mock('../../navigation/stack', () => ({ push: vi.fn() }))

beforeEach(() => openPreferences(memoryStorage()))

test('who hides his places finds them hidden on a new phone, too, and nothing counts that he has not confirmed', async () => {
  const records = vi.mocked(fetchCatchRecords)
  const opened = vi.mocked(push)
  /** How the page begins, where he then chooses or turns back. */
  const beginning = async (chosen?: boolean) => {
    const place = { position: gcj02(24.43, 118.1), showLocation: chosen }
    // Undefined stands for turning back: choosePlace then returns before it notes or changes
    // anything.
    opened.mockResolvedValueOnce((chosen === undefined ? undefined : place) as never)
    await choosePlace(newDraft(), { source: 'camera' })
    return (opened.mock.lastCall![1] as { showLocation: boolean }).showLocation
  }
  const learn = async (owner: string, items: CatchSummary[]) => {
    handRecordsTo(owner)
    records.mockResolvedValueOnce({ items, pages: 1 })
    learnChoice()
    // learnChoice doesn't hand out its promise, so this gives the answer a turn to arrive before
    // the page opens.
    await Promise.resolve()
    return beginning()
  }
  handRecordsTo('li')
  expect(await beginning()).toBe(false)
  expect(await learn('li', [{ id: '7', showLocation: false }])).toBe(false)
  expect(await learn('wang', [{ id: '8', showLocation: true }])).toBe(true)
  expect(await learn('new', [])).toBe(true)
  // Each opening shows what was known before its own choice: true from the empty list, then the
  // false just noted, then the true.
  expect([await beginning(false), await beginning(true), await beginning()]).toEqual([true, false, true])
  learnChoice()
  // The three come from learn; the last learnChoice asks nobody, as a choice has been noted on
  // this phone by then.
  expect(records).toHaveBeenCalledTimes(3)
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
  // Notes the morning once more, so that only the change of owner can explain why its place is
  // missing next.
  await startFor(morning)
  handRecordsTo('wang')
  expect(await startFor(morning)).not.toHaveProperty('position')
})

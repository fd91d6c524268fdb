import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { gcj02 } from '../../base/coordinates'
import { push } from '../../navigation/stack'
import { openPreferences } from '../../store/preferences'
import { handRecordsTo } from '../../store/recordOwner'
import { memoryStorage } from '../../store/storage'
import { newDraft } from './catchDraft'
import { loadDrafts } from './catchDrafts'
import { choosePlace } from './choosePlace'

vi.mock('../../location/pages', () => ({ locationPrivacyPage: {} }))
vi.mock('../../navigation/stack', () => ({ push: vi.fn() }))

test('for earlier photos of one day the place is looked for once', async () => {
  await openPreferences(memoryStorage())
  handRecordsTo('li')
  await loadDrafts()
  const market = { position: gcj02(21.19, 110.41), address: '水产市场' }
  vi.mocked(push).mockResolvedValue({ ...market, showLocation: true })
  /** Where the page begins that asks for the place of a photo from then. */
  const startFor = async (time: number) => {
    await choosePlace(newDraft({ fishTime: time }), { source: 'album' })
    return (vi.mocked(push).mock.lastCall as unknown[])[1]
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

/*
 * Tests what findDraft gives for a published catch when the phone already knows something of it:
 * an edit begun earlier, or only the catch as last seen. Both API calls are mocked, so each test
 * decides whether the server answers, while drafts are kept in the fake IndexedDB that the first
 * import installs.
 */
import 'fake-indexeddb/auto'
import { beforeEach, expect, test, vi } from 'vitest'
import { gcj02 } from '../../base/coordinates'
import { networkFailure } from '../../net/errors'
import { openPreferences } from '../../store/preferences'
import { handRecordsTo } from '../../store/recordOwner'
import { memoryStorage } from '../../store/storage'
import { fetchPublishedCatch, findPublishedCatch } from '../api'
import { newDraft } from '../drafts/catchDraft'
import { catchDrafts, changeDraft } from '../drafts/catchDrafts'
import { findDraft } from './findDraft'

vi.mock('../api', () => ({ fetchPublishedCatch: vi.fn(), findPublishedCatch: vi.fn() }))
vi.mock('../../common/popups/dialogs', () => ({}))

beforeEach(async () => {
  await openPreferences(memoryStorage())
  handRecordsTo('li')
})

const open = () => findDraft({ catchId: '7' }, new AbortController().signal)

test('an edit that is gone on with shows what another phone has changed since, but never undoes it offline', async () => {
  const place = { position: gcj02(24.43, 118.1) }
  const published = newDraft({
    id: 'edit-7',
    catchId: '7',
    photos: ['/files/a.jpg'],
    place,
    showLocation: true,
  })
  await changeDraft(published, { content: '沙蚕' })
  const answer = vi.mocked(fetchPublishedCatch)
  answer.mockRejectedValueOnce(new Error('Failed to fetch'))
  expect(await open()).toMatchObject({ content: '沙蚕', showLocation: true })
  // The answer differs in content, showLocation and photos. The user has changed only the content,
  // so that stays and the other two follow the server.
  answer.mockResolvedValueOnce({ ...published, content: '虾', showLocation: false, photos: ['/files/b.jpg'] })
  const { edits } = catchDrafts.get('edit-7')!
  const now = await open()
  expect(now).toMatchObject({ id: 'edit-7', content: '沙蚕', showLocation: false, photos: ['/files/b.jpg'] })
  // What came from the server must not count as the user's own change, so edits stays as it was.
  expect([now.edits, catchDrafts.get('edit-7')]).toEqual([edits, now])
})

test('without a network a catch is edited as the phone knows it, but not one that is gone', async () => {
  const last = newDraft({ id: 'edit-8', catchId: '8' })
  vi.mocked(findPublishedCatch).mockResolvedValue({ value: last, time: new Date() })
  const answer = vi.mocked(fetchPublishedCatch)
  const open = () => findDraft({ catchId: '8' }, new AbortController().signal)
  answer.mockRejectedValueOnce(networkFailure())
  expect(await open()).toBe(last)
  // findPublishedCatch would still give the last known catch here. The rejection shows that an
  // error other than a network failure does not fall back to it.
  const gone = new Error('渔获不存在或已删除')
  answer.mockRejectedValueOnce(gone)
  await expect(open()).rejects.toBe(gone)
})

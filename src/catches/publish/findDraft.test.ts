import 'fake-indexeddb/auto'
import { beforeEach, expect, test, vi } from 'vitest'
import { gcj02 } from '../../base/coordinates'
import { openPreferences } from '../../store/preferences'
import { handRecordsTo } from '../../store/recordOwner'
import { memoryStorage } from '../../store/storage'
import { fetchPublishedCatch } from '../api'
import { newDraft } from '../drafts/catchDraft'
import { catchDrafts, changeDraft } from '../drafts/catchDrafts'
import { findDraft } from './findDraft'

vi.mock('../api', () => ({ fetchPublishedCatch: vi.fn() }))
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
  answer.mockResolvedValueOnce({ ...published, content: '虾', showLocation: false, photos: ['/files/b.jpg'] })
  const { edits } = catchDrafts.get('edit-7')!
  const now = await open()
  expect(now).toMatchObject({ id: 'edit-7', content: '沙蚕', showLocation: false, photos: ['/files/b.jpg'] })
  expect([now.edits, catchDrafts.get('edit-7')]).toEqual([edits, now])
})

/*
 * Runs publishDrafts on records in a fake IndexedDB, with the server calls mocked, and follows a
 * queued catch that was stored in an older shape, broken off by a logout, or sent with its answer
 * lost. Each test stores a draft, starts the loop with the signal of life and waits for saveCatch.
 * The session must be signed in, since nextDraft gives nothing otherwise. Aborting life after each
 * test keeps its loop from running into the next one.
 */
import 'fake-indexeddb/auto'
import { when } from 'mobx'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dayMs } from '../../base/chinaTime'
import { waitingPhotos } from '../../media/uploads/waitingPhotos'
import { networkFailure } from '../../net/errors'
import { openPreferences } from '../../store/preferences'
import { handRecordsTo } from '../../store/recordOwner'
import { writeRows } from '../../store/recordRows'
import { keepSecretsIn, memorySecrets } from '../../store/secrets'
import { session } from '../../store/session'
import { memoryStorage } from '../../store/storage'
import { saveCatch } from '../api'
import { uploadCatchPhoto } from '../catchPhotos'
import { fetchCatchRecords } from '../records/api'
import { catchDrafts } from './catchDrafts'
import { newDraft } from './findDraft'
import { publishDrafts } from './publishDrafts'
import { uploadDraftPhotos } from './uploadDraftPhotos'

vi.mock('../api', () => ({ saveCatch: vi.fn() }))
vi.mock('../records/api', () => ({ fetchCatchRecords: vi.fn() }))
vi.mock('../../platform/appState', () => ({ onAppState: () => () => {} }))
vi.mock('../catchPhotos', () => ({ uploadCatchPhoto: vi.fn() }))
const save = vi.mocked(saveCatch)
const ownCatches = vi.mocked(fetchCatchRecords)

let life: AbortController
beforeEach(async () => {
  life = new AbortController()
  vi.stubGlobal('addEventListener', vi.fn())
  vi.stubGlobal('removeEventListener', vi.fn())
  vi.stubGlobal('fetch', async () => new Response())
  keepSecretsIn(memorySecrets())
  await openPreferences(memoryStorage())
  await session.saveLoginResult({ token: 'li', id: 'li' })
  handRecordsTo('li')
  // Also drops one-time answers that an earlier test left unused.
  save.mockReset()
  // By default the user has no catches, on a single page, so a search for a published one ends at
  // once.
  ownCatches.mockReset().mockResolvedValue({ items: [], pages: 1 })
})
afterEach(() => life.abort())

/** As the first version has left it: one photo was up, the other on its way. */
const stored = {
  catch_drafts: {
    id: 'd1',
    photos: ['http://host/files/up.jpg', 'local://p2'],
    content: '沙蚕',
    waterDepth: 1,
    isReleased: false,
    isShared: true,
    isSent: true,
    fishTime: 1_798_654_800_000,
    place: {
      city: '厦门市',
      address: '中山路附近',
      position: { lat: 24.4518, lng: 118.0795, system: 'gcj02' },
      showLocation: true,
    },
    fish: { fishId: '311', fishName: '条石鲷', fishImage: '/files/fish-311.jpg' },
  },
  waiting_photos: { id: 'p2', folder: 'fish-catch', kind: 'catch', recordId: 'd1' },
}

test('a catch that waits on a phone since an older version goes out with all its photos', async () => {
  const rowOf = (list: string, id: (string | number)[], row: unknown) => ({
    name: { owner: '', list },
    id,
    row: () => row,
  })
  // Written as rows beneath the lists, so that the readers meet the old shape. The single isSent
  // there stands in for both isQueued and isTried.
  await writeRows([
    ...Object.entries(stored).map(([list, record]) => rowOf(list, [record.id], { place: 1, record })),
    rowOf('waiting_photo_files', ['p2', 0], new Blob(['photo'])),
  ])
  vi.mocked(uploadCatchPhoto).mockResolvedValueOnce('http://host/files/late.jpg')
  // Both loops are needed: nextDraft passes over d1 until p2 has an address or a refusal.
  for (const service of [uploadDraftPhotos, publishDrafts]) service(life.signal).catch(() => undefined)
  await vi.waitFor(() => expect(save).toHaveBeenCalledOnce())
  // As isTried is true, the user's catches are searched first. None is found, so it goes out as
  // new, with draftId and with the photos in the draft's order.
  expect(save.mock.calls[0]![0]).toMatchObject({
    draftId: 'd1',
    fishList: ['http://host/files/up.jpg', 'http://host/files/late.jpg'],
    content: '沙蚕',
  })
  // Removal follows the answer to save, hence the wait; removeDraft takes the photos along.
  await vi.waitFor(() => expect([catchDrafts.items, waitingPhotos.items]).toEqual([[], []]))
})

test('a catch that a logout breaks off is not refused, and goes out when its owner is back', async () => {
  const brokenOff = new Promise<void>(resolve => {
    // The logout ends isWanted while the save is running, so its signal aborts. publish then
    // returns without storing a refusal, and the draft stays queued.
    save.mockImplementationOnce(async (_, signal) => {
      await session.logout()
      resolve()
      signal.throwIfAborted()
    })
  })
  await catchDrafts.put(newDraft({ photos: ['http://host/files/a.jpg'], isQueued: true }))
  publishDrafts(life.signal).catch(() => undefined)
  await brokenOff
  await session.saveLoginResult({ token: 'li', id: 'li' })
  // Holds for an empty list too. A refusal would also end the wait, so the next line fails at once
  // instead of the test running into its timeout.
  await when(() => catchDrafts.items.every(({ refusal }) => refusal !== undefined))
  expect(catchDrafts.items).toEqual([])
  expect(save).toHaveBeenCalledTimes(2)
})

test('a catch whose answer was lost is looked for before it goes again, and then only changed', async () => {
  // Only timeouts are faked, so that the pause between two tries can be skipped while the rest of
  // the clock stays real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  save.mockRejectedValueOnce(networkFailure())
  const fishTime = 1_798_654_800_123
  const photo = 'http://host/files/a.jpg'
  // Lists tell times by the second, so the 123 milliseconds of the draft's time are taken off.
  const caught = (id: string, daysLater: number, shown: string) => ({
    id,
    photo: shown,
    fishTime: new Date(fishTime - 123 + daysLater * dayMs),
  })
  // A different photo, a day later than the draft: neither a match nor past its time, so the
  // search goes on to page 2.
  ownCatches.mockResolvedValueOnce({ items: [caught('9', 1, 'http://host/files/b.jpg')], pages: 3 })
  // The time is 123 milliseconds before the draft's, within the second that is allowed, and the
  // photo matches. Page 3 is not needed.
  ownCatches.mockResolvedValueOnce({ items: [caught('8', 0, photo)], pages: 3 })
  await catchDrafts.put(newDraft({ photos: [photo], fishTime, isQueued: true }))
  publishDrafts(life.signal).catch(() => undefined)
  await vi.waitFor(() => expect(save).toHaveBeenCalledOnce())
  // Before the first try isTried is false, so there is nothing to look for.
  expect(ownCatches).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(5000)
  vi.useRealTimers()
  await vi.waitFor(() => expect(save).toHaveBeenCalledTimes(2))
  // The id found replaces draftId, which turns the second try into a change of catch 8.
  expect(save.mock.calls[1]![0]).toMatchObject({ id: '8', fishList: [photo] })
})

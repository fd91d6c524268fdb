import 'fake-indexeddb/auto'
import { when } from 'mobx'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dayMs } from '../../base/chinaTime'
import { absoluteImageUrl } from '../../common/imageUrl'
import { addPhoto, waitingPhotos } from '../../media/uploads/waitingPhotos'
import { ApiException, networkFailure } from '../../net/errors'
import { deployment } from '../../platform/deployment'
import { serverCode } from '../../shared/serverCode'
import { openPreferences } from '../../store/preferences'
import { handRecordsTo } from '../../store/recordOwner'
import { writeRows } from '../../store/recordRows'
import { keepSecretsIn, memorySecrets } from '../../store/secrets'
import { session } from '../../store/session'
import { memoryStorage } from '../../store/storage'
import { writeRecords } from '../../store/writeRecords'
import { fetchPublishedCatch, saveCatch } from '../api'
import { uploadCatchPhoto } from '../catchPhotos'
import { fetchCatchRecords } from '../records/api'
import { handOverPhoto } from './cardApi'
import { newDraft } from './catchDraft'
import { catchDrafts, changeDraft, handOver } from './catchDrafts'
import { sendDrafts } from './sendDrafts'
import { uploadDraftPhotos } from './uploadDraftPhotos'

vi.mock('../api', () => ({
  saveCatch: vi.fn(),
  fetchPublishedCatch: vi.fn(),
  isFarFromWater: async () => false,
}))
vi.mock('../../common/popups/dialogs', () => ({}))
vi.mock('./cardApi', () => ({ handOverPhoto: vi.fn(), isPhotoUsed: async () => false }))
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
  save.mockReset()
  ownCatches.mockReset().mockResolvedValue({ items: [], pages: 1 })
})
afterEach(() => life.abort())

const serve = () => {
  for (const service of [uploadDraftPhotos, sendDrafts]) service(life.signal).catch(() => undefined)
}

/** As the version before has left them, by their ids: a catch whose answer was lost, and cards in all states. */
const stored: Record<string, Record<string, object>> = {
  catch_drafts: {
    d1: {
      id: 'd1',
      photos: ['/files/up.jpg', 'local://p2'],
      content: '沙蚕',
      fishLengthEs: true,
      fishWeightEs: true,
      isFishGuessed: true,
      isReleased: false,
      isShared: true,
      isQueued: true,
      isTried: true,
      fishTime: 1_798_681_200_000,
      place: {
        city: '厦门市',
        address: '杏林湾',
        position: { lat: 24.58632, lng: 118.07447, system: 'gcj02' },
        showLocation: true,
      },
      fish: { fishId: '307', fishName: '大黄鱼', fishImage: '/files/fish-307.jpg', fishLength: 30 },
      fishLength: 30,
      fishWeight: 0.3,
    },
  },
  quick_catches: {
    sent: { status: 0, hash: 'sent', localImg: 'local://sent', fishLengthEs: true, fishWeightEs: true },
    named: {
      id: '3',
      status: 2,
      hash: 'named',
      localImg: 'local://named',
      fishLengthEs: false,
      fishWeightEs: true,
      lat: 24.43026,
      lon: 118.10427,
      fishTime: 1_798_741_200,
      release: 0,
      shareFriends: 1,
      address: '白城礁石',
      adName: '思明区',
      cityName: '厦门市',
      fishPic: '/files/named.jpg',
      fishId: '311',
      fishName: '条石鲷',
      fishImage: '/files/fish-311.jpg',
      fishLength: 28,
      fishWeight: 0.44,
      maxFishLength: 80,
      content: '蚯蚓',
    },
    saved: { id: '1', status: 3, hash: 'saved', localImg: 'local://saved', detailId: '3895' },
    cancelled: { id: '2', status: -1, hash: 'cancelled', localImg: 'local://cancelled' },
  },
  waiting_photos: {
    p2: { id: 'p2', hash: 'h2', kind: 'catch', recordId: 'd1' },
    ...Object.fromEntries(
      ['sent', 'named', 'saved', 'cancelled'].map(id => [id, { id, kind: 'quickCatch', recordId: id }]),
    ),
  },
}

test('what waits on a phone since an older version goes out, and its cards can be filled in as before', async () => {
  const rowOf = (list: string, id: (string | number)[], row: unknown) => ({
    name: { owner: '', list },
    id,
    row: () => row,
  })
  const records = Object.entries(stored).flatMap(([list, rows]) =>
    Object.entries(rows).map(([id, record], place) => rowOf(list, [id], { place, record })),
  )
  const files = Object.keys(stored.waiting_photos!).map(id =>
    rowOf('waiting_photo_files', [id, 0], new Blob([id])),
  )
  await writeRows([...records, ...files])
  vi.mocked(uploadCatchPhoto).mockImplementation(async file => `/files/${await (file as Blob).text()}.jpg`)
  vi.mocked(handOverPhoto).mockResolvedValue({ card: { hash: '', id: '4', isNamed: false }, status: 1 })
  serve()
  await vi.waitFor(() => expect(save).toHaveBeenCalledOnce())
  const sent = save.mock.calls[0]![0]
  expect(sent).toMatchObject({ draftId: 'd1', fishList: ['/files/up.jpg', '/files/p2.jpg'], addressOpen: 1 })
  // Nobody knows what was changed since the first try; that the place is shown is no change.
  expect(JSON.parse(String(sent.edits))).toMatchObject({ content: 1, 'photos./files/p2.jpg': 1 })
  expect(sent.edits).not.toContain('showLocation')
  await vi.waitFor(() => expect(catchDrafts.items.map(({ card }) => card?.id)).toEqual(['4', '3']))
  expect(catchDrafts.items[1]).toMatchObject({
    photos: ['local://named'],
    fishTime: 1_798_741_200_000,
    place: { address: '白城礁石', city: '厦门市', position: { lat: 24.43026, lng: 118.10427 } },
    showLocation: false,
    fish: { fishId: '311', maximumLength: 80 },
    fishLength: 28,
    fishLengthEs: false,
    content: '蚯蚓',
    card: { hash: 'named', isNamed: true },
  })
  const waiting = () => waitingPhotos.items.map(({ id }) => id).toSorted()
  await vi.waitFor(() => expect(waiting()).toEqual(['named', 'sent']))
  for (const { id } of catchDrafts.items) await catchDrafts.remove(id)
})

test('a catch that a logout breaks off is not refused, and goes out when its owner is back', async () => {
  const brokenOff = new Promise<void>(resolve => {
    save.mockImplementationOnce(async (_, signal) => {
      await session.logout()
      resolve()
      signal.throwIfAborted()
    })
  })
  await handOver(newDraft({ photos: ['/files/a.jpg'] }))
  serve()
  await brokenOff
  await session.saveLoginResult({ token: 'li', id: 'li' })
  await when(() => catchDrafts.items.every(({ why }) => why !== undefined))
  expect(catchDrafts.items).toEqual([])
  expect(save).toHaveBeenCalledTimes(2)
})

test('photos that the server has lost go up again, without a word', async () => {
  save.mockRejectedValueOnce(new ApiException('照片没有上传成功', serverCode.photosMissing))
  vi.mocked(uploadCatchPhoto).mockClear().mockResolvedValue('/files/a.jpg')
  const draft = newDraft({ photos: ['local://a'] })
  await writeRecords(write => {
    write.put(catchDrafts, draft)
    addPhoto(write, new Blob(['a']), { id: 'a', kind: 'catch', recordId: draft.id })
  })
  await handOver(draft)
  serve()
  await vi.waitFor(() => expect(catchDrafts.items).toEqual([]))
  expect([save.mock.calls.length, vi.mocked(uploadCatchPhoto).mock.calls.length]).toEqual([2, 2])
})

test('the maker’s server gets the user’s changes on top of what it has by then, also after a lost answer', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  Object.assign(deployment, { ownServer: false })
  save.mockRejectedValueOnce(networkFailure())
  const fishTime = 1_798_654_800_123
  const photo = '/files/a.jpg'
  const caught = (id: string, daysLater: number, shown: string) => ({
    id,
    photo: absoluteImageUrl(shown),
    fishTime: new Date(fishTime - 123 + daysLater * dayMs),
  })
  ownCatches.mockResolvedValueOnce({ items: [caught('9', 1, '/files/b.jpg')], pages: 3 })
  ownCatches.mockResolvedValueOnce({ items: [caught('8', 0, photo)], pages: 3 })
  const draft = newDraft({ photos: [photo], fishTime, showLocation: true, content: '沙蚕' })
  vi.mocked(fetchPublishedCatch).mockResolvedValue({ ...draft, catchId: '8', showLocation: false })
  await handOver(draft)
  serve()
  await vi.waitFor(() => expect(save).toHaveBeenCalledOnce())
  expect(ownCatches).not.toHaveBeenCalled()
  await changeDraft(draft, { content: '路亚' })
  await handOver(draft)
  await vi.advanceTimersByTimeAsync(5000)
  vi.useRealTimers()
  await vi.waitFor(() => expect(save).toHaveBeenCalledTimes(2))
  expect(save.mock.calls[1]![0]).toMatchObject({
    id: '8',
    fishList: [photo],
    content: '路亚',
    addressOpen: 0,
  })
  Object.assign(deployment, { ownServer: true })
})

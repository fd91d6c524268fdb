/*
 * Runs the two services that upload photos and send drafts against mocked calls to the server,
 * with records, preferences and secrets kept in memory. A test hands over a draft, starts both
 * services through `serve`, and waits until the stored drafts or the recorded calls show what came
 * of it. The stores outlive a single test, while `life` is new for each one and ends its services.
 * The last two tests switch `deployment.ownServer` off to take the paths for the maker's server,
 * and have to switch it on again.
 */
import { bytesOf } from '../../media/uploads/bytes.testing'
import 'fake-indexeddb/auto'
import { when } from 'mobx'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dayMs, minuteMs } from '../../base/chinaTime'
import { absoluteImageUrl } from '../../common/imageUrl'
import { addPhoto } from '../../media/uploads/waitingPhotos'
import { ApiException, networkFailure } from '../../net/errors'
import { deployment } from '../../platform/deployment'
import { serverCode } from '../../shared/serverCode'
import { openPreferences } from '../../store/preferences'
import { handRecordsTo } from '../../store/recordOwner'
import { keepSecretsIn, memorySecrets } from '../../store/secrets'
import { session } from '../../store/session'
import { memoryStorage } from '../../store/storage'
import { writeRecords } from '../../store/writeRecords'
import { deleteCatch, fetchPublishedCatch, saveCatch } from '../api'
import { uploadCatchPhoto } from '../catchPhotos'
import { fetchCatchRecords } from '../records/api'
import { newDraft } from './catchDraft'
import { catchDrafts, changeDraft, handOver, withdrawDraft } from './catchDrafts'
import { sendDrafts } from './sendDrafts'
import { uploadDraftPhotos } from './uploadDraftPhotos'

vi.mock('../api', () => ({
  saveCatch: vi.fn(),
  deleteCatch: vi.fn(),
  fetchPublishedCatch: vi.fn(),
  isFarFromWater: async () => false,
}))
vi.mock('../../common/popups/dialogs', () => ({}))
vi.mock('./cardApi', () => ({ isPhotoUsed: async () => false }))
vi.mock('../records/api', () => ({ fetchCatchRecords: vi.fn() }))
vi.mock('../../platform/appState', () => ({ onAppState: () => () => {} }))
vi.mock('../catchPhotos', () => ({ uploadCatchPhoto: vi.fn() }))
const save = vi.mocked(saveCatch)
const ownCatches = vi.mocked(fetchCatchRecords)

let life: AbortController
// Somebody must be signed in, as `taskOf` gives no draft a task otherwise, and the records must be
// those of the same user.
beforeEach(async () => {
  life = new AbortController()
  vi.stubGlobal('addEventListener', vi.fn())
  vi.stubGlobal('removeEventListener', vi.fn())
  vi.stubGlobal('fetch', async () => new Response())
  keepSecretsIn(memorySecrets())
  await openPreferences(memoryStorage())
  await session.saveLoginResult({ token: 'li', id: 'li' })
  handRecordsTo('li')
  // The reset also drops answers that a test has queued but not used. From then on a save resolves
  // to nothing, which counts as success.
  save.mockReset()
  ownCatches.mockReset().mockResolvedValue({ items: [], pages: 1 })
})
afterEach(() => life.abort())

/**
 * Nobody awaits the services, since they go on until `life` is aborted. The rejection that this
 * may cause is swallowed, or it would count as unhandled.
 */
const serve = () => {
  for (const service of [uploadDraftPhotos, sendDrafts]) service(life.signal).catch(() => undefined)
}

test('a catch that a logout breaks off is not refused, and goes out when its owner is back', async () => {
  const brokenOff = new Promise<void>(resolve => {
    // The logout comes in the middle of the request. `taskOf` then gives nothing for the draft, so
    // its signal is aborted and the mock throws. Were it not aborted, this save would count as
    // done and the second call would never come.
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
  // This also holds for an empty list, so the wait ends either way: when the draft is gone, or
  // when it was refused and has a `why`. The next line tells the two apart.
  await when(() => catchDrafts.items.every(({ why }) => why !== undefined))
  expect(catchDrafts.items).toEqual([])
  expect(save).toHaveBeenCalledTimes(2)
})

test('photos that the server has lost go up again, without a word', async () => {
  // On this code `refuse` notes no `why`, but takes the addresses from the photos and leaves the
  // draft handed over. So it goes: upload, refused save, upload, save, which makes two calls of
  // each.
  save.mockRejectedValueOnce(new ApiException('照片没有上传成功', serverCode.photosMissing))
  vi.mocked(uploadCatchPhoto).mockClear().mockResolvedValue('/files/a.jpg')
  const draft = newDraft({ photos: ['local://a'] })
  await writeRecords(write => {
    write.put(catchDrafts, draft)
    addPhoto(write, bytesOf('a'), { id: 'a', kind: 'catch', recordId: draft.id })
  })
  await handOver(draft)
  serve()
  await vi.waitFor(() => expect(catchDrafts.items).toEqual([]))
  expect([save.mock.calls.length, vi.mocked(uploadCatchPhoto).mock.calls.length]).toEqual([2, 2])
})

test('what hides a place waits for no catch that the server doesn’t take today', async () => {
  const refused = new ApiException('今天提交的内容太多，请明天再试', serverCode.tooOften)
  // Only an edit sends an `id`, so the new catch is turned down and the edit of catch 7 gets
  // through.
  save.mockImplementation(async ({ id }) => (id ? undefined : Promise.reject(refused)))
  await handOver(newDraft({ photos: ['/files/a.jpg'] }))
  const edit = newDraft({ catchId: '7', photos: ['/files/b.jpg'], showLocation: true })
  await changeDraft(edit, { showLocation: false })
  await handOver(edit)
  serve()
  await vi.waitFor(() => expect(catchDrafts.get(edit.id)).toBeUndefined())
  expect(save.mock.calls.map(([{ id }]) => id)).toContain('7')
  // The new catch may still be stored, and the tests after this one use the same store.
  for (const { id } of catchDrafts.items) await catchDrafts.remove(id)
})

test('a version that is handed over while the answer to the one before is looked for goes out, too', async () => {
  const draft = newDraft({ photos: ['/files/a.jpg'], content: '沙蚕' })
  // The change arrives during the first save. So `settle` can't just forget the draft, but must
  // look for the published catch, which calls `ownCatches`.
  save.mockImplementationOnce(() => changeDraft(draft, { content: '路亚' }))
  // Handing over again during that search makes `handedOver` differ from what was sent. `settle`
  // must notice this after its wait and leave the draft alone, or it would clear the new version
  // unsent.
  ownCatches.mockImplementationOnce(async () => {
    await handOver(draft)
    return { items: [], pages: 1 }
  })
  await handOver(draft)
  serve()
  await vi.waitFor(() => expect(save).toHaveBeenCalledTimes(2))
  expect(save.mock.calls[1]![0]).toMatchObject({ content: '路亚' })
})

test('a catch that the maker’s server is still saving when it is deleted is deleted there, as soon as it is in the list', async () => {
  // Only timeouts are faked, so that the wait in `askAgain` can be skipped while the clock itself
  // stays real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  Object.assign(deployment, { ownServer: false })
  const photo = '/files/slow.jpg'
  const broken = vi.fn()
  // The user withdraws while the save is under way, and then its answer is lost. The request has a
  // signal of its own, so `broken` must not be called although the task is no longer wanted.
  save.mockImplementationOnce(async (_, signal) => {
    signal.addEventListener('abort', broken)
    await withdrawDraft(draft)
    throw networkFailure()
  })
  const draft = newDraft({ photos: [photo], fishTime: 1_798_654_800_123 })
  await handOver(draft)
  serve()
  await vi.waitFor(() => expect(ownCatches).toHaveBeenCalledOnce())
  // The first look finds an empty list, which doesn't prove yet that the catch wasn't saved. The
  // draft is only marked and stays.
  await vi.waitFor(() => expect(catchDrafts.get(draft.id)?.tried?.isMissing).toBe(true))
  expect(broken).not.toHaveBeenCalled()
  // The list tells whole seconds: the draft's time ends in 800_123, that of the listed catch in
  // 800_000. They must match all the same.
  const fishTime = new Date(1_798_654_800_000)
  ownCatches.mockResolvedValue({ items: [{ id: '9', photo: absoluteImageUrl(photo), fishTime }], pages: 1 })
  // After these two minutes the draft leaves `putOff`, and `withdraw` looks through the list
  // again, which now has catch 9.
  await vi.advanceTimersByTimeAsync(2 * minuteMs)
  vi.useRealTimers()
  await vi.waitFor(() => expect(catchDrafts.get(draft.id)).toBeUndefined())
  expect(vi.mocked(deleteCatch)).toHaveBeenCalledExactlyOnceWith('9')
  Object.assign(deployment, { ownServer: true })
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
  // The first page has only a catch of the next day with another photo, so the search must go on
  // to the second page, where catch 8 has the same photo and time.
  ownCatches.mockResolvedValueOnce({ items: [caught('9', 1, '/files/b.jpg')], pages: 3 })
  ownCatches.mockResolvedValueOnce({ items: [caught('8', 0, photo)], pages: 3 })
  const draft = newDraft({ photos: [photo], fishTime, showLocation: true, content: '沙蚕' })
  // The server's copy hides the place, while the draft still shows it. As the user changes only
  // the content afterwards, the second save must keep the place hidden.
  vi.mocked(fetchPublishedCatch).mockResolvedValue({ ...draft, catchId: '8', showLocation: false })
  await handOver(draft)
  serve()
  await vi.waitFor(() => expect(save).toHaveBeenCalledOnce())
  // Before the first attempt nothing can have arrived, so the list isn't searched.
  expect(ownCatches).not.toHaveBeenCalled()
  await changeDraft(draft, { content: '路亚' })
  await handOver(draft)
  await vi.advanceTimersByTimeAsync(5000)
  vi.useRealTimers()
  await vi.waitFor(() => expect(save).toHaveBeenCalledTimes(2))
  // With the `id` it changes catch 8 instead of publishing a second one.
  expect(save.mock.calls[1]![0]).toMatchObject({
    id: '8',
    fishList: [photo],
    content: '路亚',
    addressOpen: 0,
  })
  Object.assign(deployment, { ownServer: true })
})

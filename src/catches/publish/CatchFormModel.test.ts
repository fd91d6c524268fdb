/*
 * Tests the form of a catch together with the real store of drafts, on an IndexedDB in memory.
 * Dialogs, the camera and the location pages are replaced, so each test can decide when a photo is
 * ready, and the question whether to discard is answered with yes. Most tests make a draft, open a
 * CatchFormModel on it, change something or leave, and then look the draft up by its id to see
 * what was kept.
 */
import { bytesOf } from '../../media/uploads/bytes.testing'
import 'fake-indexeddb/auto'
import { runInAction } from 'mobx'
import { beforeEach, expect, test, vi } from 'vitest'
import { gcj02 } from '../../base/coordinates'
import { PageLife } from '../../common/PageLife'
import { askToDiscard } from '../../common/popups/dialogs'
import { popups } from '../../common/popups/toast'
import type { PhotoInfo } from '../../media/photoInfo'
import { openPreferences } from '../../store/preferences'
import { handRecordsTo } from '../../store/recordOwner'
import { keepSecretsIn, memorySecrets } from '../../store/secrets'
import { session } from '../../store/session'
import { memoryStorage } from '../../store/storage'
import { isWaiting, newDraft } from '../drafts/catchDraft'
import { catchDrafts, forgetEdits, handOver, loadDrafts } from '../drafts/catchDrafts'
import { CatchFormModel } from './CatchFormModel'

vi.mock('../../common/popups/dialogs', () => ({ askToDiscard: vi.fn(async () => true) }))
/** The camera has a photo, which is in hand once this is called. */
let developed = () => {}
vi.mock('../drafts/photoSources', () => ({
  photoSources: {
    // Says at once that a photo was chosen, but hands it over only after developed() is called. In
    // between, a test can leave the form.
    async *拍照(_: number, chosen: () => void) {
      chosen()
      await new Promise<void>(resolve => {
        developed = resolve
      })
      yield today
    },
  },
}))
vi.mock('../../location/pages', () => ({}))

// The records need an owner before the drafts are loaded. It is the same user that the last test
// logs in.
beforeEach(async () => {
  await openPreferences(memoryStorage())
  handRecordsTo('li')
  await loadDrafts()
})

/**
 * The id also serves as content, so two photos never have the same bytes.
 */
const photo = (id: string, takenAt: string): PhotoInfo => ({
  id,
  file: new Blob([id]),
  bytes: bytesOf(id),
  takenAt: new Date(takenAt),
})
const saturday = photo('saturday', '2026-12-26T07:10+08:00')
const today = photo('today', '2026-12-31T06:30+08:00')

test('a catch belongs to the hour of its first photo, also when another one has become the first', () => {
  // Gives the time of the catch with both photos, and again after the first one is removed.
  const hourOf = (form: CatchFormModel) => {
    runInAction(() => form.photos.photos.push(saturday, today))
    const before = form.draft.fishTime
    form.photos.remove(0)
    return [before, form.draft.fishTime]
  }
  const [first, second] = [saturday, today].map(({ takenAt }) => takenAt.getTime())
  expect(hourOf(new CatchFormModel(new PageLife(), newDraft()))).toEqual([first, second])
  // A draft with a catchId edits a published catch, which keeps its own time whatever happens to
  // its photos.
  const published = newDraft({ catchId: '7', fishTime: 1_700_000_000_000 })
  expect(hourOf(new CatchFormModel(new PageLife(), published))).toEqual([
    published.fishTime,
    published.fishTime,
  ])
})

test('a place that a photo has told goes with it, and the next one is hidden; one that the user chose stays', () => {
  const [here, there] = [gcj02(24.43, 118.1), gcj02(24.55, 118.1)]
  // Takes away the photo that told the place and adds one from elsewhere.
  const placeAfter = (isChosen: boolean) => {
    const form = new CatchFormModel(new PageLife(), newDraft())
    runInAction(() => form.photos.photos.push({ ...saturday, position: here }))
    const { place } = form.draft
    // Without `photo` the place no longer hangs on a picture, which is how one that the user chose
    // looks. Showing it is turned on in both cases, so the result tells whether it was reset.
    form.change({ place: { ...place!, ...(isChosen && { photo: undefined }) }, showLocation: true })
    form.photos.remove(0)
    runInAction(() => form.photos.photos.push({ ...today, position: there }))
    return [form.draft.place?.position, form.draft.showLocation]
  }
  // The told place gives way to the new photo's and is hidden again; the chosen one stays, and
  // stays shown.
  expect([placeAfter(false), placeAfter(true)]).toEqual([
    [there, false],
    [here, true],
  ])
})

test('a catch that waits for a network still goes out after the user has looked at it', async () => {
  const waiting = newDraft({ content: '沙蚕' })
  await handOver(waiting)
  // Nothing was changed, so leaving must neither take the draft out of the queue nor show a toast.
  await new CatchFormModel(new PageLife(), waiting).leave()
  expect([isWaiting(catchDrafts.get(waiting.id)!), popups.toast]).toEqual([true, undefined])
})

test('what is changed on a catch that waits goes with its form, if the user says so, and the rest goes out', async () => {
  const waiting = newDraft({ content: '沙蚕', photos: ['/files/a.jpg'] })
  await handOver(waiting)
  const form = new CatchFormModel(new PageLife(), waiting)
  form.change({ content: '写了半', showLocation: true })
  // On a waiting catch the change doesn't arrive at once, so the test waits for it before it looks
  // at handedOver.
  await vi.waitFor(() => expect(form.draft.content).toBe('写了半'))
  const words = { content: '沙蚕', showLocation: false }
  // handedOver keeps the catch as it was given away, while the draft itself already has the new
  // words.
  expect(form.draft.handedOver).toMatchObject(words)
  await form.leave()
  expect(askToDiscard).toHaveBeenCalledOnce()
  // After the yes to discarding, the draft has its old words back and still has handedOver, so it
  // can go out as it was.
  expect(catchDrafts.get(waiting.id)).toMatchObject({ ...words, handedOver: words })
})

test('a photo that has just been taken is in the draft, though its form was left before it was ready', async () => {
  const form = new CatchFormModel(new PageLife(), newDraft())
  // Not awaited, since it can't end before developed() is called further down.
  void form.photos.add()
  await vi.waitFor(() => expect(form.photos.preparing).toBe(true))
  await form.leave()
  developed()
  // The photo reaches the stored draft after leave() is done, so the test has to wait for it.
  await vi.waitFor(() => expect(catchDrafts.get(form.draft.id)?.photos).toEqual(['local://today']))
})

test.each([
  [{}, false],
  [{ waterDepth: 3 }, true],
  [{ fish: { fishId: '101', fishName: '黑鲷', fishImage: '' } }, true],
  [{ place: { position: gcj02(24.43, 118.1) } }, true],
])('a form with %j alone stays as a draft: %j', async (entered, stays) => {
  const draft = newDraft()
  // What was entered is put into the store, while the form gets the bare draft with the same id.
  // So it is the stored one that decides whether anything is worth keeping.
  await catchDrafts.put({ ...draft, ...entered })
  await new CatchFormModel(new PageLife(), draft).leave()
  expect(catchDrafts.get(draft.id) !== undefined).toBe(stays)
})

test('with a deleted catch goes what was begun to change on it, and no other draft', async () => {
  // An edit of the deleted catch, an edit of another one, and a new catch without any catchId.
  const [gone, left, fresh] = [newDraft({ catchId: '7' }), newDraft({ catchId: '8' }), newDraft()]
  for (const draft of [gone, left, fresh]) await catchDrafts.put(draft)
  await forgetEdits('7')
  expect([gone, left, fresh].map(({ id }) => catchDrafts.get(id) !== undefined)).toEqual([false, true, true])
})

test('whoever turns back from a new login is told when the catch goes out', async () => {
  vi.stubGlobal('navigator', { onLine: true })
  keepSecretsIn(memorySecrets())
  // Publishing starts logged in, so that the login can be lost on the way.
  await session.saveLoginResult({ token: 'li', id: 'li' })
  const life = new PageLife()
  const place = { position: gcj02(24.43, 118.1) }
  const form = new CatchFormModel(
    life,
    newDraft({ content: '沙蚕', fish: { fishId: '101', fishName: '黑鲷', fishImage: '' }, place }),
  )
  runInAction(() => form.photos.photos.push(today))
  // Not awaited: it is still under way while the test logs out and comes back.
  void form.publish()
  await vi.waitFor(() => expect(form.isSending).toBe(true))
  await session.logout()
  // The loss of the login alone doesn't end the sending; that happens when the page shows again.
  expect(form.isSending).toBe(true)
  // Plays the return to the form without a new login.
  life.showAgain()
  await vi.waitFor(() => expect(popups.toast).toMatchObject({ text: '已保存，登录后自动发布' }))
  // The toast promises that the catch goes out later, so the draft really has to be waiting.
  expect(isWaiting(catchDrafts.get(form.draft.id)!)).toBe(true)
  vi.unstubAllGlobals()
})

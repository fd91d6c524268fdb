/*
 * Runs the page model for quick records and the services behind it against a server in the same
 * process. Photos enter through the model's constructor, the services upload them and send their
 * drafts, and cards fill with what the server recognised until saving makes catches of them.
 * Dialogs, album and place picker are mocked, so that each test gives the user's answers. Server
 * and user are shared by all tests, which is why the later ones pick out their cards from the end
 * of the list, by hash or by photo id.
 */
import 'fake-indexeddb/auto'
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest'
import { gcj02 } from '../../src/base/coordinates'
import { followOtherCards } from '../../src/catches/drafts/cardsElsewhere'
import type { CatchDraft } from '../../src/catches/drafts/catchDraft'
import { catchDrafts, changeDraft, forgetDraft } from '../../src/catches/drafts/catchDrafts'
import { sendDrafts } from '../../src/catches/drafts/sendDrafts'
import { noteChoice } from '../../src/catches/drafts/shownPlaces'
import { uploadDraftPhotos } from '../../src/catches/drafts/uploadDraftPhotos'
import { QuickCatchRecordModel } from '../../src/catches/quick/QuickCatchRecordModel'
import { countUnsentCatches } from '../../src/catches/unpublished'
import { PageLife } from '../../src/common/PageLife'
import { popups } from '../../src/common/popups/toast'
import type { PhotoInfo } from '../../src/media/photoInfo'
import { photosOf } from '../../src/media/uploads/waitingPhotos'
import { ApiException } from '../../src/net/errors'
import { sendFiles } from '../../src/net/sendFiles'
import { writeRecords } from '../../src/store/writeRecords'
import { startAppOnServer } from '../appOnServer.testing'
import { photoOf } from '../server.testing'

/**
 * Vitest moves `vi.mock` calls above the imports, so the functions that a factory hands out must
 * be hoisted too, or they wouldn't exist yet.
 */
const { askQuestion, askYesOrNo } = vi.hoisted(() => ({ askQuestion: vi.fn(), askYesOrNo: vi.fn() }))
vi.mock('../../src/common/popups/dialogs', () => ({ askYesOrNo, askQuestion }))
/**
 * Read only when the album is opened, so a test can set it shortly before the page asks for
 * photos.
 */
let chosen: PhotoInfo[] = []
vi.mock('../../src/catches/drafts/photoSources', () => ({
  photoSources: {
    async *从手机相册选择() {
      yield* chosen
    },
  },
}))
// Stands in for the user's choice: it gives the same point each time and shows it, so a latitude
// of 21.19 in a test means that the place was chosen here.
vi.mock('../../src/catches/drafts/choosePlace', () => ({
  choosePlace: async (draft: CatchDraft) => {
    await changeDraft(draft, { place: { position: gcj02(21.19, 110.41) }, showLocation: true })
    return true
  },
}))
// Node has no XMLHttpRequest.
vi.mock('../../src/net/sendFiles', () => ({ sendFiles: vi.fn() }))
const upload = vi.mocked(sendFiles)
// There is no window to listen to in Node, so listeners are swallowed, and the phone counts as
// online throughout.
vi.stubGlobal('addEventListener', vi.fn())
vi.stubGlobal('navigator', { onLine: true })

const server = await startAppOnServer()
afterAll(() => server.close())

let life: PageLife
beforeEach(async () => {
  life = new PageLife()
  await server.newPhone()
  await server.signIn(10002)
  // The reset also drops a one-time failure that a test left unused. After it, uploads really
  // reach the server, through `fetch`.
  upload.mockReset().mockImplementation(async (url, { body, headers }) => {
    const answer = await fetch(url, { method: 'PUT', body: body as Blob, headers })
    return { status: answer.status, body: await answer.json() }
  })
})
afterEach(() => {
  services.abort()
  life.end()
})

/** Out at sea no place has a name; the last photo tells nothing of its own. */
const positions: Record<string, PhotoInfo['position']> = {
  101: gcj02(24.3, 118.35),
  301: gcj02(24.4305, 118.1045),
}

let photos = 0
/**
 * Ids are counted across all tests and never repeat, while the hash depends on the species alone.
 * Calling this twice for one species thus gives the same photo chosen a second time. A species
 * without an entry in `positions` gives a photo without a place.
 */
const photo = (speciesId: string): PhotoInfo => ({
  id: `photo-${++photos}`,
  file: new Blob([new Uint8Array(photoOf(speciesId))]),
  bytes: new Uint8Array(photoOf(speciesId)).buffer,
  hash: `hash-${speciesId}`,
  position: positions[speciesId],
  takenAt: new Date(Date.now() - 5 * 3600_000),
})

let services = new AbortController()
/**
 * Like opening the app. Abort the running services first: the controller is replaced here, and the
 * old one could no longer be reached. Rejections are swallowed, as an unhandled one would fail the
 * test run.
 */
const serve = () => {
  services = new AbortController()
  for (const service of [uploadDraftPhotos, sendDrafts]) service(services.signal).catch(() => undefined)
}

/** What each card shows. */
const statesOf = (page: QuickCatchRecordModel) =>
  page.cards.map(({ id, card, end, why }) => {
    // A card with an end shows that, and one with only a reason counts as refused. Only for the
    // others do the upload's refusal and then the card's own state matter.
    if (end ?? why) return end ?? 'refused'
    return photosOf('catch', id)[0]?.refusal ?? (card!.isNamed ? 'named' : 'on its way')
  })

test('each photo has its card as soon as it is up; one that fails goes again, and none is lost or saved twice', async () => {
  // Fails just once: the first photo shows the refusal while the other two go on, and after the
  // restart it goes up as well.
  upload.mockImplementationOnce(async () => {
    throw new ApiException('HTTP 415', 415, '图片已损坏')
  })
  const page = new QuickCatchRecordModel(life, ['101', '301', '103'].map(photo))
  serve()
  await vi.waitFor(() => expect(statesOf(page)).toEqual(['图片已损坏', 'named', 'named']))
  // The app starts again.
  services.abort()
  serve()
  await vi.waitFor(() => expect(statesOf(page)).toEqual(['named', 'named', 'named']))
  // The server was not told the place.
  expect(page.cards[1]!.place).toMatchObject({ city: '厦门市', address: expect.any(String) })
  const own = server.catches.ownOf(server.users.find(10002)!)
  const before = own.count()

  // Photo 103 has no entry in `positions`, so its card has no place and can't be saved yet.
  await page.save(page.cards[2]!)
  expect(popups.toast?.text).toBe('请先选择位置')
  // Two saves of one card at the same time, as from a double tap, may add only one catch.
  await Promise.all([page.save(page.cards[0]!), page.save(page.cards[0]!)])
  expect([statesOf(page), own.count()]).toEqual([['published', 'named', 'named'], before + 1])
  expect(own.list({ order: 'lastCaught' })[0]!.showLocation).toBe(false)

  // The user comes back, and chooses two photos that he had handed over before.
  services.abort()
  life.end()
  life = new PageLife()
  // Both photos have the hashes of earlier ones. 101 has become a catch, so its new card is
  // withdrawn; 301 still waits on a card, so it gets no second one, just the toast about the
  // repeat.
  const later = new QuickCatchRecordModel(life, ['101', '301'].map(photo))
  serve()
  await vi.waitFor(() => expect(later.cards[2]).toMatchObject({ end: 'withdrawn', why: '该图片已上传过' }))
  expect(statesOf(later)).toEqual(['named', 'named', 'withdrawn'])
  expect(await countUnsentCatches()).toEqual({ unpublished: 2, stillSeen: 0 })
  expect(popups.toast?.text).toBe('图片重复，请勿重复上传')
})

test('a card whose answer was lost is there with the next try, though the server knows the photo by then', async () => {
  const send = fetch
  let isLost = false
  // The real call goes out first, so the server has stored the card by the time its first
  // `saveChat` answer is swapped for an error. From then on `verifyHash` reports the photo as
  // known, and the next try must still bring up the card.
  vi.stubGlobal('fetch', async (...call: Parameters<typeof fetch>) => {
    const answer = await send(...call)
    // A server may count every photo that it was told of, whether or not a catch has come of it.
    if (isLost && String(call[0]).includes('verifyHash')) return Response.json({ code: 100, data: true })
    if (isLost || !String(call[0]).includes('saveChat')) return answer
    isLost = true
    return Response.json({ code: 500, msg: '服务器开小差了' })
  })
  const page = new QuickCatchRecordModel(life, [photo('307')])
  const state = () => statesOf(page).at(-1)
  serve()
  await vi.waitFor(() => expect(state()).toBe('refused'))
  page.tryAgain(page.cards.at(-1)!)
  await vi.waitFor(() => expect(state()).toBe('named'))
  vi.stubGlobal('fetch', send)
})

test('a card that answers leave out is asked for again, and can be handed over anew only after a minute', async () => {
  const send = fetch
  // By default `waitFor` tries every 50 milliseconds for a second, which is some 20 polls. More
  // than 50 are needed here, so it tries every millisecond.
  const waiting = { interval: 1 }
  let questions = 0
  vi.stubGlobal('fetch', (...call: Parameters<typeof fetch>) => {
    if (!String(call[0]).includes('getChat')) return send(...call)
    questions++
    return Promise.resolve(Response.json({ code: 100, data: null }))
  })
  const page = new QuickCatchRecordModel(life, [photo('104')])
  const draft = () => page.cards.at(-1)
  serve()
  await vi.waitFor(() => expect(draft()?.card?.id).toBeDefined())
  await vi.waitFor(async () => {
    await page.poll()
    expect(questions).toBeGreaterThan(50)
  }, waiting)
  expect(draft()?.why).toBeUndefined()
  // The clock isn't faked and this ends within moments, so it is the number of unanswered polls
  // that makes the card give up, not the time gone by.
  await vi.waitFor(async () => {
    await page.poll()
    expect(draft()?.why).toBe('保存失败')
  }, waiting)
  vi.stubGlobal('fetch', send)
})

test('a place that is chosen for one photo is that of all others of its day that tell none, and one question shows them all', async () => {
  const noon = Date.parse('2026-11-08T12:00+08:00')
  // Hours are counted from noon: 0, 5 and 6 fall on the same day, while 13 is one o'clock the next
  // morning. Each hour gets a hash of its own, as the species is the same for all.
  const taken = (hour: number, position?: PhotoInfo['position']): PhotoInfo => ({
    ...photo('307'),
    hash: `hash-of-${hour}`,
    position,
    takenAt: new Date(noon + hour * 3_600_000),
  })
  // As if places had been shown at the last choice; the new cards must start hidden regardless.
  noteChoice(true)
  const page = new QuickCatchRecordModel(life, [taken(0), taken(5), taken(6, positions[101]), taken(13)])
  const cards = () => page.cards.slice(-4)
  await vi.waitFor(() => expect(cards()[3]?.card?.hash).toBe('hash-of-13'))
  expect(
    cards().some(({ showLocation }) => showLocation),
    'whatever he has chosen last',
  ).toBe(false)
  const told = () => cards().map(({ place, showLocation }) => [place?.position.lat, showLocation])
  askQuestion.mockResolvedValueOnce(false)
  await page.choosePlace(cards()[0]!)
  // The two others are those of hours 5 and 6, the first without a place and the second with its
  // own. The one of hour 13 belongs to the next day.
  expect(askQuestion.mock.lastCall?.[0].content).toContain('还有2张照片')
  // After a no, the photo of hour 5 takes over the place but stays hidden, and that of hour 6
  // keeps its own latitude of 24.3.
  const hidden = [21.19, false]
  expect(told()).toEqual([[21.19, true], hidden, [24.3, false], [undefined, false]])

  // Hidden again so that the choice can be repeated with a yes, which then shows all three of that
  // day, still without replacing the 24.3.
  await changeDraft(cards()[0]!, { showLocation: false })
  askQuestion.mockResolvedValueOnce(true)
  await page.choosePlace(cards()[0]!)
  expect(told()).toEqual([
    [21.19, true],
    [21.19, true],
    [24.3, true],
    [undefined, false],
  ])
})

test('a card that a restored server doesn’t know becomes a catch at the next try, with its photo and words', async () => {
  const page = new QuickCatchRecordModel(life, [{ ...photo('108'), position: positions[301] }])
  serve()
  const draft = () => page.cards.at(-1)!
  await vi.waitFor(() => expect(draft().fish?.fishId).toBe('108'))
  const { catches, database } = server
  // Leaves the server as a restored backup would: it no longer knows the card, while the draft is
  // still on the phone.
  database.run('DELETE FROM quick_catches')
  database.run('DELETE FROM picture_notes WHERE user_id = 10002')
  await changeDraft(draft(), { content: '沙蚕' })
  await page.save(draft())
  // The first save only finds out that the card is gone and asks for another press. The draft is
  // kept meanwhile, so the second save publishes it with the words entered.
  expect(draft().why).toContain('再点“入护”')
  await page.save(draft())
  expect(draft().end).toBe('published')
  const [caught] = catches.ownOf(server.users.find(10002)!).list()
  expect(caught).toMatchObject({ content: '沙蚕', speciesId: '108' })
  expect(server.pictures.has(caught!.photos[0]!)).toBe(true)
})

test('another photo takes over what was entered on a card, and the same one takes nothing away', async () => {
  const stamped = { ...photo('301'), id: 'watermark_1', hash: 'stamped' }
  const page = new QuickCatchRecordModel(life, [stamped])
  const own = () => page.cards.filter(({ card }) => ['stamped', 'plain'].includes(card!.hash))
  await vi.waitFor(() => expect(own()).toHaveLength(1))
  const fish = { fishId: '303', fishName: '黄鳍鲷', fishImage: '' }
  const entered = { fish, fishLength: 31, fishLengthEs: false, content: '沙蚕', showLocation: false }
  await changeDraft(own()[0]!, entered)
  // Asked about the stamp, he would rather have another photo.
  askYesOrNo.mockResolvedValue(false)
  // The album offers the very photo that is on the card. It is turned down as a repeat, and the
  // card must keep its entries and its photo.
  chosen = [stamped]
  await page.save(own()[0]!)
  await vi.waitFor(() => expect(popups.toast?.text).toBe('图片重复，请勿重复上传'))
  expect(own()).toMatchObject([{ ...entered, photos: ['local://watermark_1'] }])
  // A new hash gets a new card, which takes over the entries, and the old card is withdrawn.
  chosen = [{ ...photo('303'), hash: 'plain' }]
  await page.save(own()[0]!)
  await vi.waitFor(() => expect(own().map(({ end }) => end)).toEqual(['withdrawn', undefined]))
  const photos = [`local://${chosen[0]!.id}`]
  // Photo 303 has no position of its own, so the one expected here can only come from the old
  // card.
  expect(own()[1]).toMatchObject({ ...entered, place: { position: positions[301] }, photos })
})

test('whoever lets stamps tell a hidden place is asked once for all photos that are there', async () => {
  // Without the reset, the lasting no of the test before and its calls would count here as well.
  askYesOrNo.mockReset().mockResolvedValue(true)
  const stamped = ['306', '305'].map(id => ({
    ...photo(id),
    id: `watermark_${id}`,
    position: positions[301],
  }))
  const page = new QuickCatchRecordModel(life, stamped)
  const own = () => page.cards.filter(({ photos: [first = ''] }) => /watermark_30[56]/.test(first))
  serve()
  await vi.waitFor(() => expect(own().map(({ card }) => card!.isNamed)).toEqual([true, true]))
  for (const draft of own()) {
    await changeDraft(draft, { fish: { fishId: '301', fishName: '黑鲷', fishImage: '' } })
    await page.save(draft)
  }
  expect(own().map(({ end }) => end)).toEqual(['published', 'published'])
  // When the first card is saved, one other stamped photo is there, hence the 1 in the question.
  // The yes holds for both, so the second save doesn't ask.
  expect(askYesOrNo).toHaveBeenCalledOnce()
  expect(askYesOrNo.mock.lastCall![0].content).toContain('另外1张')
})

test('photos that were handed over by a phone that has gone wait on the next one, until a catch has come of them', async () => {
  const stamped = { ...photo('301'), id: 'watermark_2', hash: 'of a phone in the sea' }
  const page = new QuickCatchRecordModel(life, [stamped])
  serve()
  const card = () => page.cards.find(each => each.card!.hash === 'of a phone in the sea')
  await vi.waitFor(() => expect(card()?.card?.isNamed).toBe(true))
  const { id, fishTime = 0 } = card()!
  services.abort()
  // Deletes the draft on the phone only, with the services stopped beforehand. The server keeps
  // its card, which is how things stand when a new phone signs in.
  await writeRecords(write => forgetDraft(write, catchDrafts.get(id)!))

  const follow = () => {
    services = new AbortController()
    followOtherCards(services.signal).catch(() => undefined)
  }
  noteChoice(true)
  // The card comes back from the server with its fish and its stamped photo, but with the place
  // hidden, although the last choice was to show it.
  follow()
  await vi.waitFor(() => expect(card()).toBeDefined())
  expect(card()).toMatchObject({
    fish: { fishId: '301' },
    card: { isNamed: true },
    showLocation: false,
    stamped: card()!.photos,
  })
  // The time of the catch has been to the server and back, so it need only agree to within a
  // second.
  expect(Math.abs(card()!.fishTime! - fishTime)).toBeLessThan(1000)
  server.database.run("DELETE FROM quick_catches WHERE hash = 'of a phone in the sea'")
  services.abort()
  // With the card gone from the server, following afresh must take it off this phone too.
  follow()
  await vi.waitFor(() => expect(card()).toBeUndefined())
})

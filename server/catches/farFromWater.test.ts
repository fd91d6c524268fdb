/*
 * Runs the app's draft code against a test server to see when an angler is asked before a place
 * far from water is shown to others. The first test calls mayShowPlace directly, the second lets
 * sendDrafts carry drafts out while the question is still open. Both share the mocked dialog, and
 * each starts with a new phone, signed in as the same angler, and a fresh abort controller.
 */
import 'fake-indexeddb/auto'
import { createCanvas } from '@napi-rs/canvas'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { convertCoordinates, type Gcj02, gcj02, wgs84 } from '../../src/base/coordinates'
import { isFarFromWater } from '../../src/catches/api'
import { newDraft } from '../../src/catches/drafts/catchDraft'
import { catchDrafts, handOver, loadDrafts } from '../../src/catches/drafts/catchDrafts'
import { mayShowPlace } from '../../src/catches/drafts/mayShowPlace'
import { sendDrafts } from '../../src/catches/drafts/sendDrafts'
import { placeKind } from '../../src/shared/placeKind'
import { startAppOnServer } from '../appOnServer.testing'
import { isNearWater } from '../world/geography/nearWater'

/**
 * Hoisted, because vi.mock is moved above the imports and its factory couldn't reach an ordinary
 * constant yet.
 */
const ask = vi.hoisted(() => vi.fn())
vi.mock('../../src/common/popups/dialogs', () => ({ askYesOrNo: ask }))
vi.stubGlobal('addEventListener', vi.fn())
vi.stubGlobal('removeEventListener', vi.fn())
vi.stubGlobal('navigator', { onLine: true })

const server = await startAppOnServer()
afterAll(() => server.close())

let life: AbortController
beforeEach(async () => {
  ask.mockReset()
  life = new AbortController()
  await server.newPhone()
  await server.signIn(10002)
  await loadDrafts()
})

/**
 * The photo's name comes from the content, so a draft with the content 'a' points to the picture
 * that the second test saves as 'photo a'.
 */
const shown = (position: Gcj02, content = '') =>
  newDraft({
    place: { position, city: '厦门市' },
    showLocation: true,
    photos: [`/files/${server.pictures.newName(10002, `photo ${content}`)}`],
    fish: { fishId: '301', fishName: '黑鲷', fishImage: '' },
    fishTime: Date.now() - 3_600_000,
    content,
  })
/**
 * The dialog's yes means hiding. Undefined stands for a question left without an answer.
 */
const answers = { hide: true, show: false }

test('before somebody shows a place far from any water he is asked, once for each place', async () => {
  // The flat is some 75 metres from home and shares its answer; the uncle lives about 3 kilometres
  // away and needs one of his own.
  const [home, flat, uncle] = [gcj02(24.6, 117.91), gcj02(24.6005, 117.9105), gcj02(24.62, 117.93)]
  // A fishing ground that isNearWater doesn't recognise: even there nobody is asked.
  const ground = server.places.ofKind(placeKind.fishingGround).find(({ position }) => !isNearWater(position))!
  for (const near of [
    convertCoordinates(wgs84(24.441, 118.0829), 'gcj02'),
    convertCoordinates(ground.position, 'gcj02'),
  ])
    expect(await mayShowPlace(shown(near), life.signal)).toBe(true)
  expect(ask).not.toHaveBeenCalled()

  const drafts = [shown(home), shown(flat), shown(uncle)]
  for (const draft of drafts) await catchDrafts.put(draft)
  const audience = () => drafts.map(({ id }) => catchDrafts.get(id)?.showLocation)
  // Without an answer the draft has to wait, and none of the three changes.
  ask.mockResolvedValueOnce(undefined)
  expect(await mayShowPlace(drafts[0]!, life.signal)).toBe(false)
  expect(audience()).toEqual([true, true, true])
  // True means that the draft may go on, not that its place is shown: this answer hides it, and
  // the flat's along with it.
  ask.mockResolvedValueOnce(answers.hide)
  expect(await mayShowPlace(drafts[0]!, life.signal)).toBe(true)
  expect(audience()).toEqual([false, false, true])

  ask.mockResolvedValueOnce(answers.show)
  for (const draft of [shown(uncle), shown(uncle)]) expect(await mayShowPlace(draft, life.signal)).toBe(true)
  expect(ask).toHaveBeenCalledTimes(3)

  // Without a network the draft passes without a question, though the check itself fails. The real
  // fetch is kept to be put back for the next test.
  const send = fetch
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  expect(await mayShowPlace(shown(home), life.signal)).toBe(true)
  await expect(
    isFarFromWater(home, life.signal),
    'it is asked again before the place goes out',
  ).rejects.toThrow()
  vi.stubGlobal('fetch', send)
  expect(ask).toHaveBeenCalledTimes(3)
  for (const { id } of drafts) await catchDrafts.remove(id)
})

test('what was published without a network goes out hidden from there, and is shown if its angler says so then', async () => {
  const file = createCanvas(9, 9).toBuffer('image/jpeg')
  for (const name of 'abc') await server.pictures.save(file, { userId: 10002, uploadId: `photo ${name}` })
  const [home, shore] = [gcj02(24.7, 117.91), gcj02(24.4305, 118.1045)]
  const placesSeen = async () => {
    const own = server.catches.ownOf(server.users.find(10002)!).list({ size: 50 })
    return own
      .flatMap(({ content, showLocation }) => (/^[abc]$/.test(content) ? `${content} ${showLocation}` : []))
      .sort()
  }
  // Replaced as soon as the dialog opens, so the question stays open until the test answers it.
  let answer = (_: boolean) => {}
  ask.mockImplementation(
    () =>
      new Promise(resolve => {
        answer = resolve
      }),
  )
  for (const draft of [shown(home, 'a'), shown(home, 'b'), shown(shore, 'c')]) await handOver(draft)
  sendDrafts(life.signal).catch(() => undefined)
  // The two from home are already out, but hidden, before anybody has answered; the one from the
  // shore needs no question.
  await vi.waitFor(async () => expect(await placesSeen()).toEqual(['a false', 'b false', 'c true']))
  await vi.waitFor(() => expect(ask).toHaveBeenCalled())
  answer(answers.show)
  await vi.waitFor(async () => expect(await placesSeen()).toEqual(['a true', 'b true', 'c true']))
  // Drafts a and b share a place, so one answer shows both.
  expect(ask).toHaveBeenCalledTimes(1)
  life.abort()
})

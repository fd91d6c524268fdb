/*
 * Checks that hideAgain tells a server once more what was hidden lately, for instance after the
 * server went back to an older state. The phone's side runs for real, while the server's loss is
 * imitated by writing to its database. What decides is the time noted for each edited field: a
 * hiding counts unless something later has shown the place again. The last part of the first test
 * posts such lists directly, to reach cases that the phone wouldn't easily produce.
 */
import 'fake-indexeddb/auto'
import { afterAll, expect, test, vi } from 'vitest'
import { deleteCatch, fetchPublishedCatch } from '../../src/catches/api'
import { newDraft, versionOf } from '../../src/catches/drafts/catchDraft'
import {
  catchDrafts,
  changeDraft,
  handOver,
  loadDrafts,
  withdrawDraft,
} from '../../src/catches/drafts/catchDrafts'
import { hideAgain } from '../../src/catches/drafts/hiddenLately'
import { sendDrafts } from '../../src/catches/drafts/sendDrafts'
import { countUnsentCatches } from '../../src/catches/unpublished'
import { photoDecision } from '../../src/shared/catchFields'
import { startAppOnServer } from '../appOnServer.testing'

vi.mock('../../src/common/popups/dialogs', () => ({}))
vi.stubGlobal('addEventListener', vi.fn())
vi.stubGlobal('removeEventListener', vi.fn())

const server = await startAppOnServer()
afterAll(() => server.close())

test('what a server has forgotten of hidden catches it hears again, but nothing that was shown since is hidden', async () => {
  await server.newPhone()
  await server.signIn(10002)
  const { position } = server.places.find(8031)!
  const photos = ['/files/catch-101x1.jpg']
  const shown = { userId: 10002, speciesId: '101', position, fishTime: Date.now() - 60_000, photos }
  const [hidden = 0, deleted = 0, other = 0, changed = 0] = [1, 2, 3, 4].map(() =>
    server.catches.publish(shown),
  )
  const life = new AbortController()
  await loadDrafts()
  sendDrafts(life.signal).catch(() => undefined)
  // Looks without a user, as a stranger would: a hidden place and a catch that can't be found both
  // give false.
  const isShown = (id: number) => server.catches.find(id)?.place !== undefined
  async function show(id: number, showLocation: boolean) {
    await changeDraft(await fetchPublishedCatch(String(id), life.signal), { showLocation })
    await handOver(await fetchPublishedCatch(String(id), life.signal))
    // Waits for the server, so that the next step doesn't overtake this change.
    await vi.waitFor(() => expect(isShown(id)).toBe(showLocation))
  }
  for (const id of [hidden, other, changed]) await show(id, false)
  // Of two changes at the same time the first one holds.
  const then = Date.now()
  await vi.waitFor(() => expect(Date.now()).toBeGreaterThan(then))
  await show(changed, true)
  // As if the first answer had been lost.
  for (const _ of [1, 2]) await deleteCatch(String(deleted))

  // An earlier backup is put back, and one place is shown from another phone.
  server.database.run("UPDATE catches SET is_place_hidden = 0, edits = '{}'")
  // The backup still has the deleted catch, so a new one is published and given the old number, by
  // which the phone remembers it.
  const again = server.catches.publish(shown)
  server.database.run('UPDATE catches SET id = ? WHERE id = ?', deleted, again)
  // A second ahead, and so later than the hiding that the phone remembers: this showing wins.
  const edits = JSON.stringify({ showLocation: Date.now() + 1000 })
  server.database.run('UPDATE catches SET edits = ? WHERE id = ?', edits, other)
  hideAgain(life.signal).catch(() => undefined)
  await vi.waitFor(() => expect([hidden, deleted].map(isShown)).toEqual([false, false]))
  expect([other, changed].map(isShown)).toEqual([true, true])
  // The deleted catch isn't deleted again but kept from others; its angler still finds it.
  expect(server.catches.find(deleted, server.users.find(10002))).toBeDefined()
  life.abort()

  // Of a catch whose answer was lost the phone knows the draft alone.
  const lost = server.catches.publish({ ...shown, draftId: 'lost' })
  // An entry names its catch by draft or by number, and gives for each edited field the time of
  // the edit.
  const catches = JSON.stringify([{ id: 'lost', edits: { showLocation: Date.now() } }])
  const byNumber = catches.replace('lost', String(lost))
  // Neither way of naming it lets another angler hide a catch that isn't his.
  for (const told of [catches, byNumber])
    await server.angler(10003).post('/v1/catch/hideAgain', { catches: told })
  expect(isShown(lost)).toBe(true)
  await server.angler(10002).post('/v1/catch/hideAgain', { catches })
  expect(isShown(lost)).toBe(false)

  // Its place was corrected, and one of its photos taken off; of another catch that was the only one.
  const [first = '', second = ''] = ['/files/catch-101x1.jpg', '/files/catch-101x2.jpg']
  // The first catch has both photos, the second just the one that is about to be taken off.
  const [moved, single] = [[first, second], [first]].map(photos =>
    server.catches.publish({ ...shown, photos }),
  )
  const time = Date.now()
  // The list tells when the place was corrected, but not where to, so the old place can only be
  // hidden.
  const told = [
    { id: String(moved), edits: { place: time, [photoDecision(first)]: time } },
    { id: String(single), edits: { [photoDecision(first)]: time } },
  ]
  await server.angler(10002).post('/v1/catch/hideAgain', { catches: JSON.stringify(told) })
  expect(server.catches.find(moved!)).toMatchObject({ photos: [second], place: undefined })
  // Without its only photo the catch would have none left, so it is withheld from others as a
  // whole and keeps the photo for its angler.
  expect(server.catches.find(single!), 'nobody else sees it').toBeUndefined()
  expect(server.catches.find(single!, server.users.find(10002))).toMatchObject({ photos: [first] })
})

test('a hiding that is given up before it has gone out hides nothing, and what is hidden on a card goes ahead of it', async () => {
  await server.newPhone()
  await server.signIn(10002)
  await loadDrafts()
  const { position } = server.places.find(8031)!
  const shown = { userId: 10002, speciesId: '101', position, fishTime: Date.now() - 60_000 }
  const photos = ['/files/catch-101x1.jpg']
  const [kept = 0, hidden = 0] = ['kept', 'hidden'].map(draftId =>
    server.catches.publish({ ...shown, photos, draftId }),
  )
  const life = new AbortController()
  const edit = await fetchPublishedCatch(String(kept), life.signal)
  // Nothing sends drafts in this test, so this change stays on the phone, and the catch counts as
  // still seen by others.
  await changeDraft(edit, { isShared: false })
  await handOver(catchDrafts.get(edit.id)!)
  expect(await countUnsentCatches(), 'whoever signs out now hears of it').toMatchObject({ stillSeen: 1 })
  await withdrawDraft(catchDrafts.get(edit.id)!)

  // Its answer was lost. As a stamp tells the place, he is asked before all of it goes out again.
  const card = { hash: 'hidden', isNamed: true }
  // Has the draft id under which the server already published the catch, so both mean the same one
  // although the phone knows no number.
  const draft = newDraft({
    id: 'hidden',
    photos: ['local://watermark_1'],
    showLocation: true,
    card,
    tried: {},
  })
  // Noted as handed over in its first version; the hiding that follows makes the draft differ from
  // it, and only hideAgain can bring that to the server here.
  await catchDrafts.put({ ...draft, handedOver: versionOf(draft) })
  await changeDraft(draft, { showLocation: false })
  hideAgain(life.signal).catch(() => undefined)
  await vi.waitFor(() => expect(server.catches.find(hidden)?.place).toBeUndefined())
  // The withdrawn change must leave no trace in what hideAgain sends.
  expect(server.catches.find(kept)?.place).toBeDefined()
  life.abort()
})

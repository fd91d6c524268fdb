/*
 * Tests what the phone still knows of the map's regions once the server has answered for them.
 * Most tests use look, which lets a mocked server answer one question, and then known, which reads
 * back what was kept. The order of the looks matters, as later answers overrule earlier ones on
 * the same ground. The last test needs neither: it drives PlacesInView with a recall function of
 * its own and a clock that it moves by hand.
 */
import 'fake-indexeddb/auto'
import { beforeEach, expect, test, vi } from 'vitest'
import { forgetAnswersFor, lastAnswers } from '../../common/loading/KeptQuestion'
import type { MapRegion } from '../../map/mapReports'
import { apiGet } from '../../net/api'
import { openPreferences } from '../../store/preferences'
import { keepSecretsIn, memorySecrets } from '../../store/secrets'
import { session } from '../../store/session'
import { memoryStorage } from '../../store/storage'
import { fetchPointGroups, findKnownPoints } from './api'
import { PlacesInView } from './PlacesInView'

vi.mock('../../net/api')

// Answers are kept per account, so each test starts signed in as li. They would outlast a test,
// hence the clearing.
beforeEach(async () => {
  keepSecretsIn(memorySecrets())
  await openPreferences(memoryStorage())
  await session.saveLoginResult({ token: 'li', id: 'li' })
  await lastAnswers.removeAll(() => true)
})

/** A view whose south-western corner lies there, as wide as a phone's at this zoom. */
function view(lng: number, lat: number, zoom = 13): MapRegion {
  // Each step of zoom halves the width: 0.04 degrees at 13, but 1.28 at 8.
  const side = 0.04 * 2 ** (13 - zoom)
  return { box: { west: lng, south: lat, east: lng + side, north: lat + side, system: 'gcj02' }, zoom }
}

const answer = (places: Record<string, [lng: number, lat: number]>, type = 8) => {
  const geoData = Object.entries(places).map(([id, [lon, lat]]) => ({ id, name: id, lat, lon }))
  return [{ type, geoData }]
}
/**
 * All places in the answer get the first of the types, while the question names them all. The
 * answer is written after this returns, but KeptRegions.known waits for pending writes.
 */
async function look(region: MapRegion, places: Parameters<typeof answer>[0], types = [8]) {
  vi.mocked(apiGet).mockResolvedValueOnce({ code: 100, data: answer(places, types[0]) })
  await fetchPointGroups({ ...region, types }, new AbortController().signal)
}
async function known(region: MapRegion, types = [8]) {
  const found = await findKnownPoints({ ...region, types })
  // Sorted, because places come in the order of the answers they were found in.
  return found && { ids: found.places.map(({ id }) => id).toSorted(), areAll: found.areAll }
}

test('the phone knows the places of all regions that were looked at, whatever came later', async () => {
  await look(view(118, 24), { home: [118.01, 24.01] })
  await look(view(122, 39), { island: [122.01, 39.01] })
  await look(view(121, 31, 8), { town: [121.5, 31.5] })
  expect(await known(view(118, 24))).toEqual({ ids: ['home'], areAll: true })
  // The view reaches 0.005 degrees beyond what was seen. Its outermost sample spots, at 122.041,
  // lie past the edge at 122.04, so not all is known.
  expect(await known(view(122.005, 39.005))).toEqual({ ids: ['island'], areAll: false })
  expect(await known(view(110, 20))).toBeUndefined()
  // From so far away the server had told hardly any.
  expect(await known(view(121.5, 31.5))).toBeUndefined()
})

test('neighbouring regions are joined, without what a later answer no longer had', async () => {
  await look(view(118, 24), { west: [118.01, 24.01], gone: [118.035, 24.01] })
  await look(view(118.03, 24), { east: [118.06, 24.01] })
  // The second box starts at 118.03 and its answer lacks the place at 118.035, which is therefore
  // gone. The one at 118.01 lies outside that box and stays, even though it is also outside the
  // view asked for: whole answers are joined.
  expect(await known(view(118.02, 24))).toEqual({ ids: ['east', 'west'], areAll: true })
  // The same region again replaces its earlier answer, and east goes with it.
  await look(view(118.03, 24), {})
  expect(await known(view(118.02, 24))).toEqual({ ids: ['west'], areAll: true })
})

test('a look from farther away, from where the server tells less, takes no place away', async () => {
  await look(view(118, 24), { reservoir: [118.01, 24.01] })
  // At 0.6 steps farther away this answer is tried after the nearer one, which already covers
  // every sample spot, so it is never used.
  await look(view(117.99, 23.99, 12.4), {})
  expect(await known(view(118, 24))).toEqual({ ids: ['reservoir'], areAll: true })
})

test('whoever looks at some types of places alone loses none of the others', async () => {
  await look(view(118, 24), { spot: [118.01, 24.01] }, [1, 8])
  await look(view(118, 24), { shop: [118.02, 24.01] })
  expect(await known(view(118, 24))).toEqual({ ids: ['shop'], areAll: true })
  expect(await known(view(118, 24), [1, 8])).toEqual({ ids: ['shop', 'spot'], areAll: true })
  // Nobody has asked for type 9, so its spots stay unseen and areAll is false.
  expect(await known(view(118, 24), [1, 9])).toEqual({ ids: ['spot'], areAll: false })
  // The types are part of the cell, so this gets a row of its own beside the one for both types.
  // Being later, it decides on type 1.
  await look(view(118, 24), {}, [1])
  expect(await known(view(118, 24), [1, 8])).toEqual({ ids: ['shop'], areAll: true })
})

test('of too many regions the earliest go; each account has its own', async () => {
  // From 0 to 300 there are 301 regions, one more than are kept, so the first falls out. At 0.1
  // degrees apart and 0.04 wide, none overlaps another.
  for (let index = 0; index <= 300; index++) await look(view(100 + index / 10, 30), { [index]: [100, 30] })
  expect([await known(view(100, 30)), await known(view(100.1, 30))]).toEqual([
    undefined,
    { ids: ['1'], areAll: true },
  ])
  await session.saveLoginResult({ token: 'wang', id: 'wang' })
  expect(await known(view(100.1, 30))).toBeUndefined()
  await session.saveLoginResult({ token: 'li', id: 'li' })
  await forgetAnswersFor('li')
  expect(await known(view(100.1, 30))).toBeUndefined()
})

test('while the server stays silent the map shows what is known, and then what it answers', async () => {
  // Must come before refresh, which sets its timer at once.
  vi.useFakeTimers()
  const places = new PlacesInView(async () => ({ places: ['known'], areAll: false }))
  let reply = (_: string[]) => {}
  // The promise runs its function immediately, so reply is the real one before it is called below.
  const question = new Promise<string[]>(resolve => {
    reply = resolve
  })
  const refreshed = places.refresh(view(118, 24), question, new AbortController().signal)
  // Half of the patience of 1000 milliseconds: nothing is shown yet.
  await vi.advanceTimersByTimeAsync(500)
  expect(places.all).toEqual([])
  // At 1500 in total the timer has fired, and the recalled places are marked as incomplete.
  await vi.advanceTimersByTimeAsync(1000)
  expect([places.all, places.areMissing]).toEqual([['known'], true])
  reply(['answered'])
  await refreshed
  // The answer replaces what was recalled and also clears areMissing.
  expect([places.all, places.areMissing]).toEqual([['answered'], false])
  vi.useRealTimers()
})

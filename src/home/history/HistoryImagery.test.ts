/*
 * Runs HistoryImagery on a small fake of the home map, whose region, `drawn` and `work` the tests
 * change inside actions. The faked fetch answers with the years in `server` and counts how often
 * it was asked. `server` is shared by the tests and not reset between them, so they compare with
 * an earlier count or set the years they need.
 */
import { observable, runInAction } from 'mobx'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { gcj02 } from '../../base/coordinates'
import { PageLife } from '../../common/PageLife'
import type { HomeMap, MapWork } from '../../map/mapOverlay'
import { fallbackSource } from '../../shared/mapSource'
import { HistoryImagery } from './HistoryImagery'

/**
 * The years must be listed oldest first, since the fake replaces the function that sorts them.
 */
const server = vi.hoisted(() => ({ years: [2012, 2017], asked: 0 }))
vi.mock('./historyFrame', () => ({
  fetchHistoryFrames: async () => {
    server.asked++
    return server.years.map(year => ({ id: year, date: `${year}-10-05`, tileUrl: `/${year}/{z}/{x}/{y}` }))
  },
}))
vi.mock('../../platform/appState', () => ({ isHidden: () => false, onAppState: () => () => {} }))
// Nothing is offered unless the base map passes `isSatelliteSource`.
vi.mock('../../map/BaseMaps', () => ({ baseMaps: { base: { ...fallbackSource, name: '卫星影像' } } }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const box = { west: 118, east: 118.1, south: 24, north: 24.1 }
/**
 * `east` shifts the box by whole degrees: `regionAt(13, 1)` spans 119 to 119.1 and shares nothing
 * with the first box, which ends at 118.1.
 */
const regionAt = (zoom: number, east = 0) => ({
  zoom,
  box: { ...box, west: box.west + east, east: box.east + east, system: 'gcj02' as const },
})

async function openMap() {
  // With `deep: false` only the replacement of a property is noticed, not a change inside its
  // value. There is no `settledTiles`, so `loading` cannot be read in these tests.
  const map = observable(
    { region: undefined, camera: { center: gcj02(24, 118) }, system: 'gcj02', drawn: true },
    {},
    { deep: false },
  )
  const life = new PageLife()
  const home = observable({ life, map, work: undefined as MapWork | undefined }, {}, { deep: false })
  const imagery = new HistoryImagery(home as unknown as HomeMap)
  const look = async (region: ReturnType<typeof regionAt>) => {
    runInAction(() => Object.assign(map, { region }))
    // Time enough for the new region to be noticed and the faked answer to be taken in.
    await vi.advanceTimersByTimeAsync(600)
  }
  await look(regionAt(13))
  // Undefined both while the pictures are closed and when the map of today has its turn.
  return { home, map, imagery, look, year: () => imagery.tiles?.name.slice(0, 4) }
}

test('plays from the oldest picture to the map of today and on, each for three seconds once it has come', async () => {
  const { map, imagery, year } = await openMap()
  expect([imagery.offered, year()]).toEqual([true, undefined])
  imagery.togglePlayback()
  // The first picture is there without waiting. With two frames the index starts at 2, the map of
  // today, and the first step takes it to 0; then follow 1, 2 and 0 again.
  const seen = [year()]
  for (let step = 0; step < 3; step++) {
    await vi.advanceTimersByTimeAsync(3000)
    seen.push(year())
  }
  expect(seen).toEqual(['2012', '2017', undefined, '2012'])

  // Three ticks of the timer pass, but none moves on while the map is not drawn.
  runInAction(() => Object.assign(map, { drawn: false }))
  await vi.advanceTimersByTimeAsync(9000)
  expect(year()).toBe('2012')

  // The second toggle pauses. The map is drawn again, yet 9000 ms change nothing, and the tool
  // stays open with its work.
  imagery.togglePlayback()
  runInAction(() => Object.assign(map, { drawn: true }))
  await vi.advanceTimersByTimeAsync(9000)
  expect([year(), imagery.work?.mode]).toEqual(['2012', 'history'])
})

test('a chosen picture stays where the next place has it, too, and gives the map back from too far away', async () => {
  const { imagery, look, year } = await openMap()
  imagery.togglePlayback()
  imagery.show(1)
  // 2017 moves from index 1 to index 2, so it can only stay chosen if it is found again by its id.
  server.years = [2009, 2012, 2017]
  await look(regionAt(13, 1))
  expect([imagery.frames.length, year()]).toEqual([3, '2017'])
  // Zoom 11 lies below the least zoom of 12, so the tool closes by itself. Back at 14 the pictures
  // are offered again but not reopened.
  await look(regionAt(11))
  expect([imagery.work, imagery.offered, year()]).toEqual([undefined, false, undefined])
  await look(regionAt(14))
  expect([imagery.offered, year()]).toEqual([true, undefined])
})

test('nothing is asked for along the way of a recording, but where it has ended', async () => {
  const { home, imagery, look } = await openMap()
  // Counted after `openMap`, which has already asked for the first region.
  const before = server.asked
  runInAction(() => Object.assign(home, { work: { mode: 'recording' } }))
  for (let step = 1; step <= 5; step++) await look(regionAt(13, step))
  expect([imagery.offered, server.asked]).toEqual([false, before])
  // The end of the recording alone brings one question, without a further move of the map.
  runInAction(() => Object.assign(home, { work: undefined }))
  await vi.advanceTimersByTimeAsync(600)
  expect([imagery.offered, server.asked]).toEqual([true, before + 1])
})

/*
 * Tests when an overlay is asked for its region, and who gets a tap on the map. `openMap` joins a
 * real map and page life to a fake engine and to `Places`, which notes the regions asked for and
 * answers only when a test says so. Time is faked: a test moves the engine, lets milliseconds pass
 * with `pause` and counts the requests. A view counts as loaded only after its request has been
 * made to succeed.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { minuteMs } from '../base/chinaTime'
import { gcj02 } from '../base/coordinates'
import { makeModel } from '../base/model'
import { PageLife } from '../common/PageLife'
import { FakeEngine } from '../map/FakeEngine.testing'
import { followContent } from '../map/followContent'
import { MapRenderer } from '../map/MapRenderer'
import { mapLayers } from '../map/mapLayer'
import type { MapOverlay } from '../map/mapOverlay'
import type { MapHit, MapRegion } from '../map/mapReports'
import { fallbackSource } from '../shared/mapSource'
import { openPreferences } from '../store/preferences'
import { memoryStorage } from '../store/storage'
import { handOverTap } from './overlays'
import { keepRegionFresh } from './regionRefresh'

/**
 * Calls to `vi.mock` are lifted above the imports, so what their factories use has to be lifted
 * too.
 */
const phone = vi.hoisted(() => ({ isHidden: false, comeBack: () => {} }))
vi.mock('../platform/appState', () => ({
  isHidden: () => phone.isHidden,
  onAppState: (changed: (inFront: boolean) => void) => {
    // Keeps the callback of the latest subscriber, for a test to bring the app to the front.
    phone.comeBack = () => changed(true)
    return () => undefined
  },
}))

beforeEach(async () => {
  await openPreferences(memoryStorage())
  vi.useFakeTimers()
  // Chance must not change the number of tries that are counted below.
  vi.spyOn(Math, 'random').mockReturnValue(0.5)
  // Vitest runs a function returned from here after the test.
  return () => vi.useRealTimers()
})

const layersNamed = (...ids: string[]) =>
  mapLayers('points', Object.fromEntries(ids.map(id => [id, { type: 'symbol', source: 'points' }])))

class Places implements MapOverlay {
  readonly layers = layersNamed('points-img')
  basis = 'guest'
  asked: MapRegion[] = []
  /**
   * Requests stay open until a test settles them; `signal` tells whether one was given up
   * meanwhile.
   */
  answers: { succeed: () => void; fail: () => void; signal: AbortSignal }[] = []

  constructor() {
    // `basis` stays observable, as a change of it has to start a request.
    makeModel(this, { asked: false, answers: false })
  }

  refresh(region: MapRegion, signal: AbortSignal) {
    this.asked.push(region)
    return new Promise<void>((succeed, fail) => this.answers.push({ succeed, fail, signal }))
  }

  signIn() {
    this.basis = 'angler'
  }
}

function openMap() {
  const life = new PageLife()
  const content = { tiles: () => ({ base: fallbackSource }), layers: () => [] }
  const map = new MapRenderer(life, content, { center: gcj02(24.45, 118.08), zoom: 13 })
  const engine = new FakeEngine()
  const places = new Places()
  keepRegionFresh(life, map, places)
  followContent(map, engine.asEngine)
  map.letDataCome()
  return { life, map, engine, places }
}
const pause = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)

test('asks once where a fast journey ends, and not again for the same view', async () => {
  const { engine, places } = openMap()
  await pause(0)
  places.answers[0]!.succeed()
  // The journey takes 20 × 120 ms = 2.4 s, but a new region restarts the rest of 500 ms, which
  // therefore never runs out.
  for (let step = 1; step <= 20; step++) {
    engine.drag([118 + step / 100, 24.5])
    await pause(120)
  }
  expect(places.asked).toHaveLength(1)
  // Only 120 ms of the rest have passed. The start of a movement stops the timer, so even 900 ms
  // bring no request.
  engine.fire('movestart', { originalEvent: {} })
  await pause(900)
  expect(places.asked).toHaveLength(1)
  engine.fire('moveend')
  await pause(500)
  // The last step put the centre at 118 + 20 / 100 = 118.2, and the fake view reaches half a
  // degree west of it.
  expect(places.asked.slice(1).map(({ box }) => box.west)).toEqual([117.7])
  places.answers[1]!.succeed()
  // The centre is where it was, so the rest ends in a view that is already loaded.
  engine.drag([118.2, 24.5])
  await pause(1000)
  expect(places.asked).toHaveLength(2)
})

test('tries a failed region again, voids an older request, and asks anew for another user', async () => {
  const { engine, places } = openMap()
  await pause(0)
  places.answers[0]!.fail()
  await pause(8000)
  expect(places.asked).toHaveLength(2)
  engine.drag([118.3, 24.5])
  await pause(500)
  // The second request was still open when the third began, so it is aborted. The first had failed
  // by itself and is left out.
  expect(places.answers.slice(1).map(({ signal }) => signal.aborted)).toEqual([true, false])
  places.answers[2]!.succeed()
  await pause(0)
  // Camera and day are unchanged; the new `basis` alone brings the fourth request.
  places.signIn()
  await pause(0)
  expect(places.asked).toHaveLength(4)
})

test('a server that stays away is asked ever less often, and by nobody who does not look', async () => {
  const { engine, places } = openMap()
  await pause(0)
  const triesWithin = async (minutes: number) => {
    const before = places.asked.length
    for (let second = 0; second < minutes * 60; second++) {
      // Failing a settled promise again does nothing, so this reaches a request within a second of
      // its start, if there is one.
      places.answers.at(-1)!.fail()
      await pause(1000)
    }
    return places.asked.length - before
  }
  // Two minutes are the longest pause, so an hour holds about thirty tries, and a few more while
  // the pause is still growing.
  expect(await triesWithin(60)).toBeLessThan(35)
  engine.drag([118.3, 24.5])
  // A new region sets the pause back to its short beginning: one request after the rest, then two
  // more tries.
  expect(await triesWithin(1), 'another region').toBe(3)
  phone.isHidden = true
  expect(await triesWithin(60)).toBe(0)
  phone.isHidden = false
  // While hidden, `refresh` returned without planning another try, so the return to the front has
  // to start one.
  phone.comeBack()
  expect(await triesWithin(1)).toBeGreaterThan(0)
})

test('asks anew for the same view when a day has begun, such as the first of a ban', async () => {
  vi.setSystemTime('2027-01-31T23:50:00+08:00')
  const { places } = openMap()
  await pause(0)
  places.answers[0]!.succeed()
  // It is 23:59, still the day of the first answer.
  await pause(9 * minuteMs)
  expect(places.asked).toHaveLength(1)
  // At 00:01 the look at the calendar, once a minute, has found another day.
  await pause(2 * minuteMs)
  places.answers[1]!.succeed()
  await pause(9 * minuteMs)
  expect(places.asked).toHaveLength(2)
})

test('asks anew when the map shows again after some minutes, as others may have hidden what it shows', async () => {
  const { life, places } = openMap()
  await pause(0)
  places.answers[0]!.succeed()
  // The minutes add up, as age counts from the last answer: 1 is below the limit of 3, and 1 + 4 =
  // 5 is above it.
  for (const [minutes, times] of [
    [1, 1],
    [4, 2],
  ] as const) {
    await pause(minutes * minuteMs)
    life.showAgain()
    await pause(0)
    expect(places.asked).toHaveLength(times)
  }
})

test('gives a tap to the topmost thing that takes it', () => {
  const hit = (layer: MapHit['layer']): MapHit => ({ layer, properties: {}, position: gcj02(24, 118) })
  const taken: string[] = []
  const overlay = (id: string, takes: boolean): MapOverlay => ({
    layers: layersNamed(id),
    tapped: ({ layer }) => {
      taken.push(layer)
      return takes
    },
  })
  const overlays = [
    overlay('water-areas-layer', true),
    overlay('points-small', false),
    overlay('ban-zone-fill', true),
  ]
  // From the top down, unlike the overlays, so the order of the hits has to decide. No overlay
  // here owns 'location-marker'.
  const hits = [hit('location-marker'), hit('points-small'), hit('ban-zone-fill'), hit('water-areas-layer')]
  const tap = { point: { x: 10, y: 10 }, position: gcj02(24, 118) }
  expect(handOverTap({ hitsAt: () => hits } as never, overlays, tap)).toBe(true)
  expect(taken).toEqual(['points-small', 'ban-zone-fill'])
  taken.length = 0
  // The ban zone now lets the water beneath it have the tap, though its own hit lies higher.
  overlays[2]!.givesWay = () => true
  expect(handOverTap({ hitsAt: () => hits } as never, overlays, tap)).toBe(true)
  expect(taken).toEqual(['points-small', 'water-areas-layer'])
  // The first two hits are a layer without an overlay and one whose overlay declines.
  expect(handOverTap({ hitsAt: () => hits.slice(0, 2) } as never, overlays, tap)).toBe(false)
})

/*
 * Runs the home map's model with small overlays in place of the real features, and checks who gets
 * taps, presses and the back key, and when the map may move to the user. The overlays' `work`
 * decides the model's mode, and from that follow the layers shown and what a touch does. Features
 * load asynchronously, so the tests wait for the mode or the camera before they go on.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { convertCoordinates, type Gcj02, gcj02, wgs84 } from '../base/coordinates'
import { makeModel } from '../base/model'
import { PageLife } from '../common/PageLife'
import { currentLocation } from '../location/currentLocation'
import { fixFromPhone } from '../location/locationFix'
import { homeMap } from '../map/homeMap'
import { mapLayers } from '../map/mapLayer'
import type { MapOverlay, MapWork } from '../map/mapOverlay'
import type { MapTap } from '../map/mapReports'
import { endStartup } from '../platform/startupDone'
import { openPreferences } from '../store/preferences'
import { memoryStorage } from '../store/storage'
import { HomeMapModel } from './HomeMapModel'

/**
 * `known` is the position the map opens at. `measured` receives the model's own callback, through
 * which a test reports a better position later.
 */
const start = vi.hoisted(() => ({ known: undefined as Gcj02 | undefined, measured: (_: Gcj02) => {} }))
vi.mock('./findStartCenter', () => ({
  findStartCenter: async (_: PageLife, corrected: typeof start.measured) => {
    start.measured = corrected
    return start.known
  },
}))
vi.mock('../map/keepMapsFresh')
vi.mock('../net/usageLog')
vi.mock('../location/onMap/followUser')
vi.mock('../location/placeAddress', () => ({ addressAt: async () => undefined }))

const symbol = { type: 'symbol', source: 'places' } as const

class Lakes implements MapOverlay {
  readonly layers = mapLayers('waters', { lakes: symbol })
}

class Ruler implements MapOverlay {
  readonly layers = mapLayers('measurements', { line: symbol })
  points?: MapTap[]

  constructor() {
    makeModel(this, { layers: false })
  }

  start() {
    this.points = []
  }

  /**
   * Exists only while `points` does, so `start` and `end` switch the model between 'measuring' and
   * 'browsing'.
   */
  get work(): MapWork | undefined {
    const { points } = this
    if (!points) return undefined
    return { mode: 'measuring', tapped: tap => points.push(tap), leave: () => this.end() }
  }

  private end() {
    this.points = undefined
  }
}

/**
 * Has neither `tapped` nor `leave`: taps have no effect on it, and the back key cannot end it.
 */
class Walk implements MapOverlay {
  readonly layers = []
  readonly work = { mode: 'recording' } as const
}

beforeEach(() => openPreferences(memoryStorage()))

const withFeatures =
  (...overlays: MapOverlay[]) =>
  async () => ({ openOverlays: () => overlays, FeatureSheets: () => null })

test('a tool that another page starts takes the map over, and the back key gives it back', async () => {
  const bringToFront = vi.fn()
  homeMap.heldBy(new PageLife(), bringToFront)
  // No home map exists yet; the request is kept until the model below reports itself to `homeMap`,
  // once its overlays are there.
  homeMap.go(home => home.overlay(Ruler).start())
  expect(bringToFront).toHaveBeenCalledOnce()

  const life = new PageLife()
  const home = new HomeMapModel(life, withFeatures(new Lakes(), new Ruler()))
  await vi.waitFor(() => expect(home.mode).toBe('measuring'))
  const shown = () => home.map.content.layers().map(({ id }) => id)
  expect(shown()).toEqual(['line'])
  const tap = { point: { x: 1, y: 2 }, position: gcj02(24, 118) }
  home.tap(tap)
  home.longPress(tap)
  // The tap went to the ruler alone, and the long press was dropped because a tool is at work.
  expect([home.overlay(Ruler).points, home.press.pin]).toEqual([[tap], undefined])

  // The entries are evaluated from left to right, so the back key has already ended the measuring
  // when the mode and the layers are read.
  expect([life.handleBack(), home.mode, shown()]).toEqual([true, 'browsing', ['lakes', 'line']])
  expect(life.handleBack()).toBe(false)
  life.end()
})

test('on the way a long press means nothing, but a place can still be marked', async () => {
  const life = new PageLife()
  const home = new HomeMapModel(life, withFeatures(new Walk()))
  // The model loads its features only after the startup is over.
  endStartup()
  await vi.waitFor(() => expect(home.mode).toBe('recording'))
  const tap = { point: { x: 1, y: 2 }, position: gcj02(24, 118) }
  home.longPress(tap)
  expect(home.press.pin).toBeUndefined()
  // Whatever lies in the middle of the map.
  const position = wgs84(24.45, 118.07)
  currentLocation.publish(fixFromPhone({ position, time: Date.now() }))
  // While recording, this marks the phone's position and not the camera's center. The fix is
  // looked up asynchronously, hence the wait for the pin, which is in gcj02 although the phone
  // reported wgs84.
  home.pressMiddle()
  await vi.waitFor(() => expect(home.press.pin).toEqual(convertCoordinates(position, 'gcj02')))
  home.tap(tap)
  expect(home.press.pin).toBeUndefined()
  life.end()
})

test('the map goes to where the phone is, however late it tells, unless something else was looked for', async () => {
  const [home, hangzhou, wuhan, lake] = [gcj02(24, 118), gcj02(30, 120), gcj02(30, 114), gcj02(31, 120)]
  start.known = home
  const life = new PageLife()
  const { map } = new HomeMapModel(life, withFeatures())
  await vi.waitFor(() => expect(map.camera.center).toEqual(home))
  // Hundreds of kilometres from `home`, far beyond the 50 metres below which a correction is
  // ignored, and nobody else has moved the map yet.
  start.measured(hangzhou)
  expect(map.camera.center).toEqual(hangzhou)
  // A flight the model did not start counts as the user's own view, so the next measured position
  // must leave the camera alone.
  map.flyTo(lake)
  start.measured(wuhan)
  expect(map.camera.center).toEqual(lake)
  life.end()
})

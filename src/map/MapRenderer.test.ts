/*
 * Checks MapRenderer against FakeEngine, without a screen. `openMap` puts what is shown into
 * observable state, `change` replaces parts of it, and `attach` connects the map to the engine
 * through `followContent`. The tests then drag, fire events or land flights, and compare the
 * engine's records with what the map reports. Expected heights and regions rest on the fake view
 * being one degree and 400 pixels wide and high.
 */
import type { Point } from 'geojson'
import { observable, runInAction } from 'mobx'
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import { convertCoordinates, gcj02, type Position, wgs84 } from '../base/coordinates'
import { PageLife } from '../common/PageLife'
import { haversineMeters } from '../shared/distance'
import { type MapSource, readMapSource } from '../shared/mapSource'
import { openPreferences } from '../store/preferences'
import { memoryStorage } from '../store/storage'
import { FakeEngine } from './FakeEngine.testing'
import { followContent } from './followContent'
import { MapRenderer } from './MapRenderer'
import { type MapLayer, mapLayers } from './mapLayer'

const source = (id: number, coordinateType: string, tileType = 0) =>
  readMapSource({ id, coordinateType, tileType, tileUrl: `https://tiles.example/${id}/{z}/{x}/{y}.png` })!
const satellite = source(1, 'gcj02')
const measured = source(2, 'wgs84')
const roads = source(3, 'gcj02', 2)
const symbol = { type: 'symbol', source: 'places' } as const
const [shore, lake] = mapLayers('waters', { shore: symbol, lake: symbol }) as [MapLayer, MapLayer]
const [user] = mapLayers('location', { user: symbol }) as [MapLayer]
const home = gcj02(24.45, 118.08)

beforeAll(() => openPreferences(memoryStorage()))

interface Shown {
  base: MapSource
  roads?: MapSource
  layers: MapLayer[]
}

function openMap(start: Shown) {
  // Shallow, so sources and layers stay the plain objects they are, and only replacing one of them
  // counts as a change.
  const shown = observable({ ...start }, undefined, { deep: false })
  const life = new PageLife()
  const map = new MapRenderer(
    life,
    { tiles: () => ({ base: shown.base, roads: shown.roads }), layers: () => shown.layers },
    { center: home, zoom: 13 },
  )
  const engine = new FakeEngine()
  const change = (next: Partial<Shown>) => runInAction(() => Object.assign(shown, next))
  // Attaching is left to the test, so that it can declare content or send the camera somewhere
  // before there is an engine.
  return { map, life, engine, change, attach: () => followContent(map, engine.asEngine) }
}

test('stacks groups, and layers within their group, whatever the order of adding', () => {
  const { engine, change, attach } = openMap({ base: satellite, layers: [user] })
  attach()
  // Each step adds something that belongs below a layer already there, so appending alone would
  // give the wrong order.
  change({ layers: [user, lake] })
  change({ layers: [user, lake, shore] })
  change({ roads })
  expect(engine.getLayersOrder().map(id => id.replace(/-\d+$/, ''))).toEqual([
    'coarse-map-layer',
    'main-map-layer',
    'road-network-layer',
    'shore',
    'lake',
    'user',
  ])
  change({ layers: [user] })
  // A layer that is no longer wanted stays on the engine and is only hidden.
  expect(engine.getLayer('lake')?.layout?.visibility).toBe('none')
})

test('keeps everything on its ground when the base map changes its system', () => {
  const { map, engine, change, attach } = openMap({ base: satellite, layers: [] })
  const place = wgs84(24.4602, 118.0911)
  map.draw('points-source', 'wgs84', () => [
    { type: 'Feature', properties: {}, geometry: { type: 'Point', coordinates: [place.lng, place.lat] } },
  ])
  attach()
  // Reads the point back from the engine and labels it with the system now drawn in, so that both
  // sides of the distance are in the same system.
  const drawn = (): Position => {
    const { geometry } = engine.sources.get('points-source')!.data!.features[0]!
    const [lng = 0, lat = 0] = (geometry as Point).coordinates
    return { lng, lat, system: map.system }
  }
  engine.drag([118.1, 24.46])
  const ground = gcj02(24.46, 118.1)
  // Going back and forth several times would reveal an error that adds up with each conversion.
  for (const base of [measured, satellite, measured, satellite, measured]) {
    change({ base })
    expect(haversineMeters(map.camera.center, convertCoordinates(ground, map.system))).toBeLessThan(0.01)
    expect(haversineMeters(drawn(), convertCoordinates(place, map.system))).toBeLessThan(0.01)
  }
  // The last base map is in WGS-84, where this ground has a longitude about 0.005 degrees smaller.
  // This reads the engine itself, not the map's own camera.
  expect(engine.center.lng).toBeCloseTo(118.1 - 0.005, 2)
})

test('removes replaced tiles when the new ones have covered them, at once when they lie elsewhere', () => {
  const { engine, change, attach } = openMap({ base: satellite, layers: [] })
  attach()
  change({ base: { ...satellite, tileUrl: `${satellite.tileUrl}?token=new` } })
  const baseMaps = () => [...engine.sources.keys()].filter(id => id.startsWith('main-map-layer'))
  expect(baseMaps()).toHaveLength(2)
  const [, next] = baseMaps()
  // Until the engine is idle, both sources exist side by side, the old one first, as a Map keeps
  // the order of insertion.
  engine.fire('idle')
  expect(baseMaps()).toEqual([next])
  change({ base: measured })
  expect(baseMaps()).toHaveLength(1)
  expect(baseMaps()).not.toContain(next)
})

test('draws what was declared before the engine came, and again after it was replaced', () => {
  const { map, life, attach } = openMap({ base: satellite, layers: [] })
  const records = observable.array<string>(['a'])
  map.draw('points-source', 'gcj02', () =>
    records.map(id => ({
      type: 'Feature',
      properties: { id },
      geometry: { type: 'Point', coordinates: [118, 24] },
    })),
  )
  const end = attach()
  end()
  const second = new FakeEngine()
  // The second engine starts empty, so the features have to be drawn again although no record has
  // changed.
  followContent(map, second.asEngine)
  const count = () => second.sources.get('points-source')?.data?.features.length
  expect(count()).toBe(1)
  runInAction(() => records.push('b'))
  expect(count()).toBe(2)
  life.end()
  runInAction(() => records.push('c'))
  expect(count()).toBe(2)
})

test('tells who moves the camera', () => {
  const { map, engine, attach } = openMap({ base: satellite, layers: [] })
  attach()
  engine.jumpTo({ center: [118.2, 24.5] })
  // The jump alone opens nothing: the picture waits for a rendering, and the region for
  // `letDataCome`.
  expect([map.complete, map.region]).toEqual([false, undefined])
  engine.fire('render')
  map.letDataCome()
  // The jump carried no `originalEvent`, so it isn't counted as a journey. West is 118.2 - 0.5 =
  // 117.7.
  expect([map.complete, map.journeys, map.region?.box.west]).toEqual([true, 0, 117.7])
  engine.fire('movestart', { originalEvent: {} })
  expect([map.moving, map.journeys]).toEqual(['user', 1])
  engine.fire('moveend')
  expect(map.moving).toBeUndefined()
})

test('opens where it was last sent, also when that came while the engine started', () => {
  const { map, engine, attach } = openMap({ base: satellite, layers: [] })
  const elsewhere = gcj02(31.23, 121.47)
  map.flyTo(elsewhere, { zoom: 12 })
  attach()
  expect([engine.center, engine.zoom]).toEqual([{ lng: 121.47, lat: 31.23 }, 12])
  expect(map.camera.center).toEqual(elsewhere)
})

test('flies on to its target when the map becomes smaller or changes its system on the way, and counts that as no other journey', () => {
  const { map, engine, change, attach } = openMap({ base: satellite, layers: [] })
  attach()
  map.flyTo(gcj02(31.23, 121.47), { zoom: 12 })
  const { journeys } = map
  // The fake shifts the target to latitude 31.48 here; only a flight sent anew still ends at
  // 31.23.
  engine.becomeLower()
  engine.land()
  expect([engine.center, engine.zoom, map.journeys]).toEqual([{ lng: 121.47, lat: 31.23 }, 12, journeys])

  map.flyTo(home)
  change({ base: measured })
  engine.land()
  expect(haversineMeters(map.camera.center, convertCoordinates(home, 'wgs84'))).toBeLessThan(0.01)
  expect(map.journeys).toBe(journeys + 1)
})

test('goes to whole levels, however quickly they are tapped', () => {
  const { map, engine, attach } = openMap({ base: satellite, layers: [] })
  attach()
  map.zoomBy(1)
  // The second tap counts from the level that the first one is heading for: 13, 14, 15. Counted
  // from the camera it would end at 14.
  map.zoomBy(1)
  engine.land()
  expect(engine.zoom).toBe(15)
  engine.jumpTo({ center: [118, 24], zoom: 13.4 })
  map.zoomBy(-1)
  engine.land()
  expect(engine.zoom).toBe(13)
  // A finger may go nearer than there are tiles.
  for (const zoom of [satellite.zoomMax - 0.5, satellite.zoomMax, satellite.zoomMax + 0.4]) {
    engine.jumpTo({ center: [118, 24], zoom })
    map.zoomBy(1)
    engine.land()
    // Beyond the sharpest level a tap inwards leaves the zoom alone instead of pulling the camera
    // back out.
    expect(engine.zoom).toBe(Math.max(zoom, satellite.zoomMax))
  }
})

test('brings a place into the middle of what a sheet leaves free, and goes back when the sheet closes', () => {
  const { map, engine, attach } = openMap({ base: satellite, layers: [] })
  attach()
  /** Half of the view. */
  const sheet = 200
  // The middle of the free upper half lies 100 pixels above that of the view, and 100 / 400 is a
  // quarter of a degree.
  const rise = 0.25
  const heightOf = ({ lng, lat }: Position) => Math.round(engine.project([lng, lat]).y)
  const place = gcj02(20, 118)
  map.flyTo(place)
  const lower = map.keepAboveSheet(place, sheet)
  engine.land()
  // The place was outside the last region, so the lifted view counts as a new one: its middle is
  // at 19.75 and its southern edge at 19.25.
  expect([heightOf(place), map.restingRegion?.box.south]).toEqual([100, 19.5 - rise])
  lower()
  engine.land()
  expect(engine.center.lat).toBe(20)

  // Nor does it lie behind a panel at the top.
  map.leaveRoom(100)
  const lowerBetween = map.keepAboveSheet(place, sheet)
  engine.land()
  // Between the panel and the sheet 100 pixels stay free, from 100 to 200, so the place comes to
  // 150.
  expect([heightOf(place), map.showsPlace]).toEqual([150, true])
  lowerBetween()
  engine.land()
  expect(map.showsPlace).toBe(false)
  map.leaveRoom(0)

  // The data around a tapped sign are there already, though the camera is on its way to it.
  const tapped = gcj02(19.8, 118)
  map.flyTo(tapped)
  const lowerTapped = map.keepAboveSheet(tapped, sheet)
  engine.land()
  // The first flight ended at 19.8 and left a region from 19.3 on. The lift takes the camera on to
  // 19.55 but goes aside, so the region stays.
  expect([heightOf(tapped), map.restingRegion?.box.south]).toEqual([100, 19.3])
  lowerTapped()
  map.flyTo(place)
  engine.land()

  // A place that the sheet doesn't cover stays where it is.
  map.keepAboveSheet(gcj02(20.3, 118), sheet)()
  // At 20.3 the place stands at height 80, between 50 and 170, the bounds within the 200 free
  // pixels. As nothing was lifted, closing the sheet flies nowhere either.
  expect(engine.isMoving()).toBe(false)

  // The engine would stop the flight while a finger lies on the map.
  map.hold(true)
  const lowerUnwanted = map.keepAboveSheet(place, sheet)
  expect(engine.isMoving()).toBe(false)
  const region = map.restingRegion
  map.hold(false)
  engine.land()
  // No data are loaded for this view.
  expect([heightOf(place), map.restingRegion, map.moving]).toEqual([100, region, undefined])
  // A drag counts as a journey of the user's, so closing the sheet must not take the camera back
  // from latitude 30.
  engine.drag([110, 30])
  lowerUnwanted()
  engine.land()
  expect(engine.center.lat).toBe(30)
})

test('a finger meets what lies exactly below it before what is only near, but no area before a sign', () => {
  const [zone] = mapLayers('banZones', { zone: { type: 'fill', source: 'zones' } }) as [MapLayer]
  const [spot] = mapLayers('points', { spot: symbol }) as [MapLayer]
  const waters = mapLayers('waters', { shore: { type: 'line', source: 'lakes' }, lake: symbol })
  const { map, engine, attach } = openMap({ base: satellite, layers: [...waters, zone, spot, user] })
  attach()
  const metBy = (exact: string[], near: string[]) => {
    // A point is [x, y] and a box [[x, y], [x, y]], so an array in first place means the wider
    // search. That finds the exact layers too, hence the Set, which keeps the first mention of
    // each.
    const queryRenderedFeatures = (place: unknown[], { layers: [id = ''] }: { layers: string[] }) =>
      (Array.isArray(place[0]) ? [...exact, ...near] : exact).includes(id) ? [{ properties: {} }] : []
    Object.assign(engine, { queryRenderedFeatures })
    return [...new Set(map.hitsAt({ x: 200, y: 200 }).map(({ layer }) => layer))]
  }
  expect(metBy(['spot'], ['user'])).toEqual(['spot', 'user'])
  expect(metBy(['zone'], ['user', 'spot'])).toEqual(['user', 'spot', 'zone'])
  expect(metBy(['zone', 'spot', 'user'], [])).toEqual(['user', 'spot', 'zone'])
  // The near spot lies above the zone and goes before it. The lake is a sign, so the zone doesn't
  // hold it back, though it is drawn below. The shore is a line below the zone and comes after it.
  expect(metBy(['zone', 'lake', 'shore'], ['spot'])).toEqual(['lake', 'spot', 'zone', 'shore'])
})

test('what lies on the map waits for the first tiles, as long as more keep coming', () => {
  // The timers must be replaced before attaching, so that the waiting already runs on the false
  // clock.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { map, engine, attach } = openMap({ base: satellite, layers: [] })
  engine.isSourceLoaded = () => false
  const detach = attach()
  engine.fire('render')
  // Tiles come at 3.5, 7 and 10.5 seconds, and each lets the waiting begin again. At 14 seconds
  // the last is 3.5 seconds old and the region still missing; one second later the map has given
  // up waiting.
  for (let tile = 0; tile < 3; tile++) {
    vi.advanceTimersByTime(3500)
    engine.fire('sourcedata', { tile: {} })
  }
  vi.advanceTimersByTime(3500)
  expect(map.region).toBeUndefined()
  vi.advanceTimersByTime(1000)
  expect(map.region).toBeDefined()
  detach()
})

/*
 * Drives the measuring tool as a user would, without drawing any page. `openMap` puts a controller
 * on a real map renderer, `tap` feeds it places and `save` plays the properties page through to
 * the stored object. Stored objects, unsaved drawings and the page stack are shared by the whole
 * module, so the hooks around each test renew the database, the pages and the drawings. Places are
 * given in WGS-84 and converted to the system of the base map.
 */
import 'fake-indexeddb/auto'
import { IDBFactory } from 'fake-indexeddb'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { convertCoordinates, type Position, type System, type Wgs84, wgs84 } from '../../base/coordinates'
import { PageLife } from '../../common/PageLife'
import { askQuestion } from '../../common/popups/dialogs'
import { popups } from '../../common/popups/toast'
import { MapRenderer } from '../../map/MapRenderer'
import { type HomeMap, MapSelection } from '../../map/mapOverlay'
import { pageStack, push } from '../../navigation/stack'
import { haversineMeters } from '../../shared/distance'
import { readMapSource } from '../../shared/mapSource'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import type { MapObject } from '../mapObject'
import { mapObjects } from '../mapObjectStore'
import { folderChoicePage, type MeasurePropertiesProps } from '../pages'
import { MeasureController } from './MeasureController'
import { MeasurePropertiesModel } from './MeasurePropertiesModel'
import { figuresOf, formatArea, formatDistanceShort, resultText } from './measureMath'
import { measurementOf } from './measureRecord'
import { unsavedDrawings } from './unsavedDrawing'

// Vitest lifts this above the imports, so the controller gets the mock as well. Until a test sets
// an answer, a question gives undefined, which counts as a no.
vi.mock('../../common/popups/dialogs', () => ({ askQuestion: vi.fn() }))
vi.mock('../../net/usageLog')

/** A tenth of a minute wide and high: 168.7 m and 185.3 m. */
const pond = [
  [24.45, 118.08],
  [24.45, 118.08 + 1 / 600],
  [24.45 + 1 / 600, 118.08 + 1 / 600],
  [24.45 + 1 / 600, 118.08],
].map(([lat, lng]) => wgs84(lat!, lng!))

beforeEach(async () => {
  globalThis.indexedDB = new IDBFactory()
  await openPreferences(memoryStorage())
  // Drops answers and counted calls of the test before; one test below counts the questions
  // exactly.
  vi.mocked(askQuestion).mockReset()
  // The page on which the map lies.
  void push(folderChoicePage, { folders: [] })
})

afterEach(async () => {
  // Comes before the drawings are removed, so that a `transaction` still replaced by a failed test
  // cannot get in the way.
  vi.restoreAllMocks()
  pageStack.pages = []
  // The list outlives a test, and some tests end with a drawing unsaved that others would find in
  // it.
  for (const { id } of unsavedDrawings.items) await unsavedDrawings.remove(id)
})

/** The tool on a base map of this system, with what a finger does there. */
function openMap(system: System = 'gcj02', zoom = 16) {
  const base = readMapSource({
    id: 1,
    coordinateType: system,
    tileUrl: 'https://tiles.example/{z}/{x}/{y}.png',
  })
  const life = new PageLife()
  const content = { tiles: () => ({ base }), layers: () => [] }
  const map = new MapRenderer(life, content, { center: convertCoordinates(pond[0]!, system), zoom })
  // Just the parts of the home map that these tests need. The cast below hides a missing one from
  // the compiler, so a controller that comes to use more of them fails only at run time.
  const home: Partial<HomeMap> = { life, map, selection: new MapSelection(), mode: 'browsing' }
  const measuring = new MeasureController(home as HomeMap)
  // There must be work already, from `start`, `edit` or `goOn`. The point on the screen is the
  // same for each tap, so only the position tells taps apart.
  const tap = (...places: Position[]) => {
    for (const place of places)
      measuring.work!.tapped!({ point: { x: 0, y: 0 }, position: convertCoordinates(place, system) })
  }
  /** Presses "完成", and "保存并完成" on the page that opens. */
  const save = async (change: (page: MeasurePropertiesModel) => void = () => {}) => {
    // Not awaited yet: the promise waits for the page that is handled below. The page is read from
    // the stack at once, so `measuring.save` has to push it before it first waits for anything.
    const saving = measuring.save()
    const { life: pageLife, props } = pageStack.top!
    const page = new MeasurePropertiesModel(pageLife, props as MeasurePropertiesProps)
    change(page)
    await page.save()
    // A page that is still open has failed to store, and waiting for `saving` would then never
    // end.
    if (pageLife.open) return undefined
    await saving
    // The last in the list is the saved one because these tests edit only the object that was
    // added last.
    return mapObjects.live.at(-1)
  }
  return { measuring, tap, save, map }
}

test('a pond has the same figures on every base map, and returns to its place after ten edits', async () => {
  const results = []
  for (const system of ['gcj02', 'wgs84'] as const) {
    const { measuring, tap, save } = openMap(system)
    await measuring.start('area')
    tap(...pond)
    let object = (await save())!
    for (let edit = 1; edit <= 10; edit++) {
      measuring.edit(object)
      // Two undos take away one corner of the closed area, and the tap sets it again through the
      // map's own system. Errors of conversion would add up over the ten rounds.
      measuring.undo()
      measuring.undo()
      tap(pond[3]!)
      object = (await save())!
    }
    const { points, lengthMeters, areaSquareMeters } = measurementOf(object)!
    const offs = points.map((point, index) => haversineMeters(point, pond[index]!))
    // No corner may be off by a centimetre or more.
    expect([points.length, Math.max(...offs) < 0.01]).toEqual([4, true])
    results.push([formatDistanceShort(lengthMeters), formatArea(areaSquareMeters)])
  }
  expect(results[0]).toEqual(results[1])
  // The length of an area goes all the way round, closing edge included: twice 168.7 m and 185.3
  // m, but for rounding.
  expect(results[0]).toEqual(['708.1 m', '31335.2 m²'])
  // Of 22 saves only the first on each base map adds an object; the edits replace it.
  expect(mapObjects.live).toHaveLength(2)
})

test('an area snaps shut near its first point from three points on, and a further point opens it again', async () => {
  const { measuring, tap } = openMap()
  await measuring.start('area')
  // About 11 m north of the first corner. As the third tap it becomes a corner; after three
  // corners it closes the area and adds none.
  const nearFirst = wgs84(pond[0]!.lat + 0.0001, pond[0]!.lng)
  tap(pond[0]!, pond[1]!, nearFirst)
  expect([measuring.closed, measuring.corners.length]).toEqual([false, 3])
  measuring.undo()
  tap(pond[2]!, nearFirst)
  expect([measuring.closed, measuring.corners.length]).toEqual([true, 3])
  tap(pond[3]!)
  expect([measuring.closed, measuring.corners.length]).toEqual([false, 4])
})

test('nothing that was drawn is lost by a wrong tap', async () => {
  const { measuring, tap } = openMap()
  await measuring.start('distance')
  tap(pond[0]!)
  await measuring.leave()
  // A single point is given up without a question.
  expect([measuring.work, vi.mocked(askQuestion).mock.calls]).toEqual([undefined, []])

  await measuring.start('distance')
  tap(pond[0]!, pond[1]!, pond[2]!)
  measuring.clear()
  // Clearing is one step, so one undo brings back all three points.
  measuring.undo()
  vi.mocked(askQuestion).mockResolvedValue(false)
  await measuring.leave()
  await measuring.start('area')
  expect([measuring.kind, measuring.points.length]).toEqual(['distance', 3])
  // Leaving asked once and starting an area asked again; each no kept the distance as it was.
  expect(askQuestion).toHaveBeenCalledTimes(2)
})

test('what was drawn is there for the next start when the system ends the app, until it is saved', async () => {
  const { measuring, tap, save } = openMap('wgs84')
  await measuring.start('area')
  tap(...pond)
  const object = (await save())!
  expect(unsavedDrawings.items).toEqual([])
  measuring.edit(object)
  // Opening an object for editing keeps nothing yet; the first change does.
  expect(unsavedDrawings.items).toEqual([])
  measuring.undo()
  measuring.undo()

  // A second controller stands for the app after a new start and takes over the drawing from the
  // shared list.
  const next = openMap('wgs84')
  next.measuring.goOn(unsavedDrawings.items[0]!)
  expect(next.measuring.points).toEqual(pond.slice(0, 3))
  const saved = (await next.save())!
  // The drawing knows which object it was changing, so saving it keeps the id.
  expect([saved.id, measurementOf(saved)!.points]).toEqual([object.id, pond.slice(0, 3)])
  expect(unsavedDrawings.items).toEqual([])
})

test('looking around changes nothing that was measured, and tells how far the middle of the map is', async () => {
  // Set before the map is made, so that its timers are the ones moved on by hand.
  vi.useFakeTimers()
  const { measuring, tap, map } = openMap()
  await measuring.start('distance')
  tap(pond[1]!, pond[2]!)
  // The map still stands on the first corner, away from the last point, but nobody has moved it
  // since the tap.
  expect(measuring.nextLength).toBeUndefined()
  map.flyTo(pond[3]!)
  vi.advanceTimersByTime(100)
  const { lengthMeters } = measuring.figures
  expect([lengthMeters, measuring.nextLength!].map(formatDistanceShort)).toEqual(['185.3 m', '168.7 m'])
  tap(pond[3]!)
  vi.advanceTimersByTime(100)
  expect(formatDistanceShort(measuring.figures.lengthMeters)).toBe('354.0 m')
  expect(measuring.nextLength).toBeUndefined()
  vi.useRealTimers()
})

test('an area whose edge crosses itself says so, and one over the date line is as large as elsewhere', () => {
  const [a, b, c, d] = pond as [Wgs84, Wgs84, Wgs84, Wgs84]
  const areaOf = (...corners: Wgs84[]) => resultText('area', figuresOf('area', corners))
  // In the second order the two diagonals cross as the first and third edges. In the third order
  // one of them is the closing edge, so that edge has to be checked too.
  expect([areaOf(a, b, c, d), areaOf(a, c, b, d), areaOf(a, b, d, c)]).toEqual([
    '31335.2 m²',
    '边线交叉',
    '边线交叉',
  ])
  // The western corners go to 179.9995 and the eastern ones to about -179.9988: still a 600th of a
  // degree apart, but with the sign changed.
  const moved = pond.map(({ lat, lng }) => wgs84(lat, lng < 118.081 ? 179.9995 : 179.9995 + 1 / 600 - 360))
  expect(areaOf(...moved)).toBe('31335.2 m²')
})

test('a measurement that cannot be stored is named, and stays as it was drawn', async () => {
  const { measuring, tap, save } = openMap()
  await measuring.start('distance')
  tap(pond[0]!, pond[1]!)
  // Replaced on the prototype, so connections that are already open fail as well.
  const full = vi.spyOn(IDBDatabase.prototype, 'transaction').mockImplementation(() => {
    throw new Error('the disk is full')
  })
  expect(await save()).toBeUndefined()
  expect(popups.toast?.text).toBe('测量保存失败，请稍后重试')
  expect(measuring.points).toHaveLength(2)
  full.mockRestore()
  // The same drawing is saved at the second try, and the spaces around its name are cut off.
  expect(await save(page => page.change({ name: ' 桥下 ' }))).toMatchObject({ title: '桥下' })
  expect(measuring.work).toBeUndefined()
})

test('an edit changes what was edited, and brings back what was deleted meanwhile', async () => {
  const { measuring, tap, save } = openMap('gcj02', 19.2)
  await measuring.start('distance')
  tap(pond[0]!, pond[1]!)
  const first = (await save())!
  expect(first.style).toMatchObject({ minDisplayZoom: 3, maxDisplayZoom: 19.5, showAreaValue: false })
  // A field this code knows nothing of; an edit has to carry it along.
  const style = { ...first.style, ofTomorrow: 1 }
  const object = (await mapObjects.change(first.id, { description: '涨潮时', style }))!
  const edit = async (from: MapObject) => {
    measuring.edit(from)
    tap(pond[2]!)
    return save(page => page.changeStyle({ strokeColorHex: '#FFFFFF' }))
  }
  const edited = (await edit(object))!
  expect(edited).toMatchObject({
    id: first.id,
    createdAt: first.createdAt,
    description: '涨潮时',
    style: { ofTomorrow: 1, strokeColorHex: '#FFFFFF' },
  })
  await mapObjects.delete(first.id)
  // `edited` is the copy from before the deletion. Its object is gone, so saving makes a new one
  // with a new id but the old title and description.
  const again = await edit(edited)
  expect(again).toMatchObject({ title: first.title, description: '涨潮时' })
  expect(again!.id).not.toBe(first.id)
  await measuring.start('distance')
  // A new measurement starts with the colour that was saved last.
  expect(measuring.style.strokeColorHex).toBe('#FFFFFF')
})

test('figures are written in metres up to a kilometre, and in square metres up to its square', () => {
  // The unit changes at exactly 1000 m; below it one decimal is kept, above it two.
  expect([999.94, 1000, 12_345].map(formatDistanceShort)).toEqual(['999.9 m', '1.00 km', '12.35 km'])
  expect([999_999.94, 1_234_567].map(formatArea)).toEqual(['999999.9 m²', '1.235 km²'])
})

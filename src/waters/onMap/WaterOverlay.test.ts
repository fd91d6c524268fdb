/*
 * Exercises the overlay of rivers and lakes against a fake map engine, with the requests and the
 * opening of pages mocked. Each test opens its own map with both layers on, sets the next answers,
 * refreshes, and reads what reached the marker sources or what the getters say. The overlay
 * rereads the session at each question, so a logout in the middle of a test shows at once.
 */
import { expect, test, vi } from 'vitest'
import { gcj02, wgs84 } from '../../base/coordinates'
import { lakesLayer, riversLayer } from '../../map/dataLayers/layerCategory'
import { session } from '../../store/session'
import { openPlacePage } from '../openPlace'
import { fetchWaters, type GeomClass, isNearWater } from './api'
import { openTestMap } from './map.testing'
import { WaterOverlay } from './WaterOverlay'
import type { WaterFeature } from './waterFeature'

vi.mock('./api')
vi.mock('../openPlace')

/**
 * Without geometry waterShape draws nothing, so the tests look at markers, which need only the
 * center.
 */
const water = (id: string, geomClass: GeomClass): WaterFeature => ({
  id,
  name: `水${id}`,
  geomClass,
  center: wgs84(24.5, 118.1),
  catchRecord: { catchNum: 0, catch30day: false, check30day: false },
})
const region = { box: { west: 118, south: 24, east: 119, north: 25, system: 'gcj02' as const }, zoom: 12 }
const { signal } = new AbortController()

/** What each of the two requests answers next; an error refuses. */
function answer(lines: WaterFeature[] | Error, areas: WaterFeature[] | Error) {
  // Chosen by the argument, not by the order of calls, since one refresh starts both requests. A
  // throw in here becomes a rejected promise, as a failed request would.
  vi.mocked(fetchWaters).mockImplementation(async geomClass => {
    const waters = geomClass === 'line' ? lines : areas
    if (waters instanceof Error) throw waters
    return waters
  })
}

async function openMap() {
  const { home, drawn } = await openTestMap([riversLayer, lakesLayer])
  const waters = new WaterOverlay(home)
  const shown = (source: string) =>
    drawn(source).map(({ properties }) => [properties?.id, properties?.selected])
  const tap = (layer: string, id: string) =>
    waters.tapped({ layer, properties: { id }, position: gcj02(24.6, 118.2) })
  return { waters, drawn: shown, tap }
}

test('a kind of waters that cannot be had keeps what it shows, and the failure is told', async () => {
  const { waters, drawn } = await openMap()
  answer([water('1', 'line')], [water('2', 'area')])
  await waters.refresh(region, signal)
  // Now the lines fail and the areas succeed: refresh has to store water 3 in place of 2 before it
  // rejects, while 1 stays.
  answer(new Error('down'), [water('3', 'area')])
  await expect(waters.refresh(region, signal)).rejects.toThrow('down')
  expect(drawn('water-line-markers-source')).toEqual([['1', false]])
  expect(drawn('water-area-markers-source')).toEqual([['3', false]])
})

test('a tapped water opens its page, and still stands out when the region has come anew', async () => {
  const { waters, drawn, tap } = await openMap()
  answer([], [water('2', 'area'), water('3', 'area')])
  await waters.refresh(region, signal)
  expect(tap('water-areas-layer', '9')).toBe(false)
  expect(tap('water-areas-layer', '3')).toBe(true)
  // Where it was tapped, however far its middle is.
  const place = { id: '3', placeType: 1, name: '水3', position: gcj02(24.6, 118.2) }
  expect(vi.mocked(openPlacePage).mock.lastCall?.[0]).toMatchObject(place)
  // The selection remembers kind and id, not the object, so a newly read water 3 is still the
  // selected one.
  answer([], [water('3', 'area')])
  await waters.refresh(region, signal)
  expect(drawn('water-area-markers-source')).toEqual([['3', true]])
})

test('tells whether the middle of the map lies at a water, as long as waters are shown', async () => {
  const { waters } = await openMap()
  answer([], [])
  vi.mocked(isNearWater).mockResolvedValue(true)
  await waters.refresh(region, signal)
  expect(waters.atWater).toBe(true)
  await session.logout()
  // The stored answer is still true; the getter says no because a guest has no layers.
  expect(waters.atWater).toBe(false)
})

test('guests see no waters, and nobody asks for them', async () => {
  const { waters } = await openMap()
  expect(waters.layers.map(({ id }) => id)).toContain('water-areas-layer')
  const { basis } = waters
  await session.logout()
  expect([waters.layers, waters.basis === basis]).toEqual([[], false])
  // Forgets the calls counted so far, so that the last expectation speaks only of the refresh
  // after logout.
  vi.mocked(fetchWaters).mockClear()
  await waters.refresh(region, signal)
  expect(fetchWaters).not.toHaveBeenCalled()
})

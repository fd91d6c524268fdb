/*
 * Checks that BaseMaps offers a sensible map whatever the server does, and that keepMapsFresh asks
 * for the list at the right moments. The list comes from a function that each test supplies, so
 * answers can be late, refused or out of order. Choices and lists live in the preferences, which
 * beforeEach opens empty; a second BaseMaps in the same test therefore starts with what the first
 * one stored. Time is faked, and advancing it by 0 lets pending promises settle.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { PageLife } from '../common/PageLife'
import { learnReach } from '../net/networkReturn'
import { fallbackSource, type MapSource, readMapSource } from '../shared/mapSource'
import { openPreferences } from '../store/preferences'
import { keepSecretsIn, memorySecrets } from '../store/secrets'
import { session } from '../store/session'
import { memoryStorage } from '../store/storage'
import { BaseMaps } from './BaseMaps'
import { keepMapsFresh } from './keepMapsFresh'
import { storedDisplaySettings } from './storedMaps'

vi.mock('../platform/appState', () => ({ isHidden: () => false, onAppState: () => () => {} }))

const source = (id: number, name: string, more = {}) =>
  readMapSource({ id, name, tileUrl: `https://tiles.example/${id}/{z}/{x}/{y}.png`, ...more })!
const satellite = source(1, '卫星影像')
const standard = source(2, '标准地图')
/**
 * The tileType makes it a road network, which is offered as an overlay and not as a base map.
 */
const roads = source(3, '路网', { tileType: 2 })

let storage = memoryStorage()
beforeEach(async () => {
  vi.useFakeTimers()
  storage = memoryStorage()
  await openPreferences(storage)
  // Vitest runs a function returned from beforeEach after the test.
  return () => vi.useRealTimers()
})

test('keeps the choice over refreshes and restarts, as long as the server offers it', async () => {
  let offered = [satellite, standard, roads]
  const maps = new BaseMaps(async () => offered)
  await maps.refresh()
  expect([maps.base?.id, maps.roads?.id]).toEqual(['1', '3'])
  maps.choose(standard)
  maps.setShowRoadNetwork(false)
  await maps.refresh()
  // The choice is saved without being awaited, so the storage is copied only after this.
  await vi.advanceTimersByTimeAsync(0)

  await openPreferences(memoryStorage(Object.fromEntries(storage.texts)))
  const restarted = new BaseMaps(async () => offered)
  // Nothing has been fetched yet, so all of this comes from storage. The roads are hidden by the
  // setting, but the fitting network stays known.
  expect([restarted.base?.id, restarted.roads, restarted.fittingRoads?.id]).toEqual(['2', undefined, '3'])
  // The chosen map 2 is no longer offered, so the default takes its place.
  offered = [satellite]
  await restarted.refresh()
  expect(restarted.base?.id).toBe('1')
})

test('stores the road network that fits the chosen map', async () => {
  const world = source(4, '海图', { coordinateType: 'wgs84' })
  const worldRoads = source(5, '路网', { coordinateType: 'wgs84', tileType: 2 })
  const maps = new BaseMaps(async () => [satellite, roads, world, worldRoads])
  await maps.refresh()
  maps.choose(world)
  // A chosen network is kept only if its coordinateType equals that of the base map, so the wgs84
  // chart brings network 5 along.
  expect(storedDisplaySettings.get()).toMatchObject({ activeGisId: '4', activeRoadNetworkId: '5' })
})

test('shows a map without the server: the stored one, or the fallback after some patience', async () => {
  const silent = new BaseMaps(() => new Promise(() => {}))
  void silent.refresh()
  expect(silent.base).toBeUndefined()
  await vi.advanceTimersByTimeAsync(5000)
  expect(silent.base).toBe(fallbackSource)

  // Stores a list, which the next instance prefers to the fallback although its own request fails.
  await new BaseMaps(async () => [satellite]).refresh()
  const refused = new BaseMaps(() => Promise.reject(new Error('refused')))
  expect(await refused.refresh()).toBe(false)
  expect(refused.base?.id).toBe('1')
})

test('asks again while the server is away, and a minute before tiles expire', async () => {
  const life = new PageLife()
  // Computed at each call, so every answer expires ten minutes after it was given.
  const expiring = () =>
    source(1, '卫星影像', { tileUrl: `https://a.example/{x}/{y}/{z}?expireTime=${Date.now() + 600_000}` })
  const fetch = vi
    .fn()
    .mockRejectedValueOnce(new Error('away'))
    .mockImplementation(async () => [expiring()])
  keepMapsFresh(new BaseMaps(fetch), life)
  await vi.advanceTimersByTimeAsync(0)
  expect(fetch).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(36_000)
  expect(fetch).toHaveBeenCalledTimes(2)
  // The second request came at most 36 seconds in, and its tiles call for a third nine minutes
  // later. At 8:36 that is still ahead; at 9:36 it has happened.
  await vi.advanceTimersByTimeAsync(8 * 60_000)
  expect(fetch).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(fetch).toHaveBeenCalledTimes(3)
  life.end()
  await vi.advanceTimersByTimeAsync(60 * 60_000)
  expect(fetch).toHaveBeenCalledTimes(3)
})

test('asks at once for whoever signs in, and again when he leaves', async () => {
  keepSecretsIn(memorySecrets())
  const life = new PageLife()
  const fetch = vi.fn().mockResolvedValue([satellite])
  keepMapsFresh(new BaseMaps(fetch), life)
  const changes = [
    () => undefined,
    () => session.saveLoginResult({ token: 'li', id: 'li' }),
    () => session.saveLoginResult({ token: 'wang', id: 'wang' }),
    () => session.logout(),
  ]
  for (const [index, change] of changes.entries()) {
    await change()
    await vi.advanceTimersByTimeAsync(0)
    expect(fetch).toHaveBeenCalledTimes(index + 1)
  }
  life.end()
})

test('whoever signs in while the list for guests is on its way gets his own maps', async () => {
  keepSecretsIn(memorySecrets())
  const life = new PageLife()
  const answers: ((sources: MapSource[]) => void)[] = []
  const maps = new BaseMaps(() => new Promise(resolve => answers.push(resolve)))
  keepMapsFresh(maps, life)
  await session.saveLoginResult({ token: 'li', id: 'li' })
  // Inside this loop `maps` is a plain list of sources. The guests' answer arrives first, is
  // discarded because the caller has changed, and joins the request already running for the new
  // user, so no third one is made.
  for (const [index, maps] of [[satellite], [satellite, standard]].entries()) answers[index]?.(maps)
  await vi.advanceTimersByTimeAsync(0)
  expect([answers.length, maps.baseMaps.length]).toEqual([2, 2])
  // The guests' answer may be the later one.
  await session.logout()
  await session.saveLoginResult({ token: 'li', id: 'li' })
  // Requests 2 and 3 belong to the guest and to the user who signed in again. The guest's single
  // map arrives last and must not replace the two.
  answers[3]?.([satellite, standard])
  answers[2]?.([satellite])
  await vi.advanceTimersByTimeAsync(0)
  expect([answers.length, maps.baseMaps.length]).toEqual([4, 2])
  life.end()
})

test('asks at once when the network is back', async () => {
  const life = new PageLife()
  const fetch = vi.fn().mockRejectedValue(new Error('away'))
  keepMapsFresh(new BaseMaps(fetch), life)
  await vi.advanceTimersByTimeAsync(1000)
  learnReach(false)
  learnReach(true)
  await vi.advanceTimersByTimeAsync(1000)
  // The failed first request and the one that the returning network set off.
  expect(fetch).toHaveBeenCalledTimes(2)
  life.end()
})

/*
 * Checks that the tiles of a first view are fetched once, in the right number, and reach the
 * engine when it asks. askForTiles fills the promises that tileForEngine later takes out, so the
 * order is first the one, then the other. The last test goes through keptTile to tiles kept under
 * former addresses.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { wgs84 } from '../../base/coordinates'
import { PageLife } from '../../common/PageLife'
import { fallbackSource, type MapSource } from '../../shared/mapSource'
import { memoryStorage } from '../../store/storage'
import { MapRenderer } from '../MapRenderer'
import { askForTiles } from './askForTiles'
import { tileForEngine } from './keptTiles'

afterEach(() => vi.unstubAllGlobals())

const screen = { clientWidth: 375, clientHeight: 667 } as Element
const mapOf = (base: MapSource) =>
  new MapRenderer(
    new PageLife(),
    { tiles: () => ({ base }), layers: () => [] },
    { center: wgs84(24.4545, 118.0745), zoom: 13 },
  )

test('on a first visit, when the engine is on the same line, two tiles at a time are asked for', async () => {
  // Answers never come, so each turn of askForTiles stays at its first tile and the calls count
  // the turns.
  const fetch = vi.fn(() => new Promise(() => {}))
  vi.stubGlobal('fetch', fetch)
  vi.stubGlobal('navigator', {})
  askForTiles(mapOf(fallbackSource), screen)
  // keptTile looks into its store before it fetches, so the calls come a little later.
  await new Promise(done => setTimeout(done, 50))
  expect(fetch).toHaveBeenCalledTimes(2)
})

test('an engine that comes later gets the tiles of its first view, which were asked for once', async () => {
  const fetch = vi.fn(async (address: string) => new Response(`GIF8${address}`))
  vi.stubGlobal('fetch', fetch)
  vi.stubGlobal('navigator', { serviceWorker: { controller: {} } })
  const base: MapSource = {
    ...fallbackSource,
    coordinateType: 'gcj02',
    tileUrl: 'https://{serverpart}.test/{z}/{x}/{y}',
    hostStart: 1,
    hostEnd: 2,
  }
  const map = mapOf(base)
  askForTiles(map, screen)

  // Zoom 13 with tiles of 256 pixels gives level 14.
  const inView = [13565, 13566].flatMap(x => [7042, 7043, 7044, 7045].map(y => ({ x, y })))
  // 13565 + 7042 is odd, so that tile comes from host 2.
  const addresses = inView.map(({ x, y }) => `https://${((x + y) % 2) + 1}.test/14/${x}/${y}`)
  for (const address of addresses) {
    const { data } = await tileForEngine({ url: `kept://14/${address}` }, new AbortController())
    expect(new TextDecoder().decode(data)).toBe(`GIF8${address}`)
  }
  expect(fetch.mock.calls.map(([address]) => address).toSorted()).toEqual(addresses.toSorted())
})

test('at sea a map whose address has changed shows the tiles that were kept under the former ones', async () => {
  const kept = new Map<string, Response>()
  const cache = {
    match: async (address: string) => kept.get(address)?.clone(),
    put: async (address: string, answer: Response) => void kept.set(address, answer),
    keys: async () => [],
  }
  vi.stubGlobal('caches', { open: async () => cache })
  // The modules must be loaded after the stub and all from the same fresh registry, to share
  // sources and preferences.
  vi.resetModules()
  const { keptTile } = await import('./keptTiles')
  const { storeSources } = await import('../storedMaps')
  await (await import('../../store/preferences')).openPreferences(memoryStorage())
  const map = (tileUrl: string) => ({ ...fallbackSource, id: '2', tileUrl })
  vi.stubGlobal('fetch', async (address: string) => new Response(`GIF8${address}`))
  storeSources([map('https://a.test/users/{z}/{x}/{y}.png')], '2')
  await keptTile(14, 'https://a.test/users/14/3/5.png')
  // The download gives its tile without waiting for the store.
  await vi.waitFor(() => expect(kept.size).toBe(1))

  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  // The second address also swaps the order of x, y and z, so only parsed numbers lead back to the
  // kept tile.
  for (const tileUrl of ['https://a.test/guests/{z}/{x}/{y}.png', 'https://b.test/{x}-{y}-{z}']) {
    storeSources([map(tileUrl)], '2')
    const address = tileUrl.replace('{z}', '14').replace('{x}', '3').replace('{y}', '5')
    const tile = await keptTile(14, address)
    expect(new TextDecoder().decode(tile)).toBe('GIF8https://a.test/users/14/3/5.png')
  }
  // Row 6 was never fetched under any address.
  await expect(keptTile(14, 'https://b.test/3-6-14')).rejects.toThrow()
})

import { afterEach, expect, test, vi } from 'vitest'
import { wgs84 } from '../../base/coordinates'
import { PageLife } from '../../common/PageLife'
import { fallbackSource, type MapSource } from '../../shared/mapSource'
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
  const fetch = vi.fn(() => new Promise(() => {}))
  vi.stubGlobal('fetch', fetch)
  vi.stubGlobal('navigator', {})
  askForTiles(mapOf(fallbackSource), screen)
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

  const inView = [13565, 13566].flatMap(x => [7042, 7043, 7044, 7045].map(y => ({ x, y })))
  const addresses = inView.map(({ x, y }) => `https://${((x + y) % 2) + 1}.test/14/${x}/${y}`)
  for (const address of addresses) {
    const { data } = await tileForEngine({ url: `kept://14/${address}` }, new AbortController())
    expect(new TextDecoder().decode(data)).toBe(`GIF8${address}`)
  }
  expect(fetch.mock.calls.map(([address]) => address).toSorted()).toEqual(addresses.toSorted())
})

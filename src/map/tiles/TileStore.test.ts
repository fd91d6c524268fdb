import { afterEach, expect, test, vi } from 'vitest'
import { TileStore } from './TileStore'

afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

/** A browser's cache, which lists what it holds in the order in which it came. */
function browserCache() {
  const answers = new Map<string, Response>()
  return {
    // The body of a `Response` can be read only once, so each match needs its own copy.
    match: async (address: string) => answers.get(address)?.clone(),
    put: async (address: string, answer: Response) => void answers.set(address, answer),
    keys: async () => [...answers.keys()].map(url => ({ url })),
    delete: async ({ url }: { url: string }) => answers.delete(url),
  }
}

test('of too many tiles the earliest go', async () => {
  const cache = browserCache()
  vi.stubGlobal('caches', { open: async () => cache })
  const store = new TileStore('tiles', 10)
  const addresses = Array.from({ length: 13 }, (_, index) => `https://tiles.test/${index}`)
  vi.useFakeTimers()
  for (const address of addresses) await store.put(address, new ArrayBuffer(1))
  // Clean-up waits 10 s after a put. With 13 tiles and room for 10, the first 3 go.
  await vi.advanceTimersByTimeAsync(10_000)
  const kept = await Promise.all(addresses.map(address => store.get(address)))
  expect(addresses.filter((_, index) => kept[index])).toEqual(addresses.slice(3))
})

test('a full phone lets go of last year’s tiles, but not of those for the next trip', async () => {
  const cache = browserCache()
  vi.stubGlobal('caches', { open: async () => cache })
  const store = new TileStore('tiles', 100)
  vi.useFakeTimers({ now: Date.parse('2026-05-01') })
  for (const place of ['a', 'b', 'c']) await store.put(`https://tiles.test/${place}`, new ArrayBuffer(1))
  vi.setSystemTime(Date.parse('2026-05-12'))
  // A fiftieth of 100 is 2 tiles, and the younger of them, `b`, decides: at 11 days it is below
  // the limit of 14. A year later `a` and `b` go.
  expect(await store.forgetEarliest()).toBe(false)
  vi.setSystemTime(Date.parse('2027-05-01'))
  expect(await store.forgetEarliest()).toBe(true)
  expect((await cache.keys()).map(({ url }) => url)).toEqual(['https://tiles.test/c'])
})

test('a tile is found by another pass, and forgotten with its source alone', async () => {
  vi.stubGlobal('caches', { open: async () => browserCache() })
  const store = new TileStore('tiles', 10)
  const mine = (place: string, pass = 'old') =>
    `https://t3.mine.test/wmts?key=${pass}&layer=img.w&tile=${place}`
  const others = ['https://t3.mine.test/wmts?layer=sea&tile=1,2', 'https://others.test/1/2/3']
  for (const address of [mine('1,2'), mine('3,4'), ...others]) await store.put(address, new ArrayBuffer(1))
  const kept = async (...addresses: string[]) =>
    (await Promise.all(addresses.map(address => store.get(address)))).map(tile => tile !== undefined)
  expect(await kept(mine('1,2', 'new'))).toEqual([true])
  // The pass is cut out and each mark matches a run of word characters, so `t{serverpart}` covers
  // `t3`. The sea tiles share the host but differ in `layer`, and stay.
  await store.forget('https://t{serverpart}.mine.test/wmts?key=new&layer=img.w&tile={x},{y}')
  expect(await kept(mine('1,2'), mine('3,4'), ...others)).toEqual([false, false, true, true])
})

test('a cache that can be read when it is opened anew stays, and only a damaged one is replaced', async () => {
  const cache = browserCache()
  // Handles numbered up to this one fail to read, while writing to them still works.
  let broken = 0
  const open = async () => {
    const opened = ++handles
    const match = (address: string) =>
      opened <= broken ? Promise.reject(new Error('gone')) : cache.match(address)
    return { ...cache, match }
  }
  let handles = 0
  const remove = vi.fn(async () => Promise.reject(new Error('not now')))
  vi.stubGlobal('caches', { open, delete: remove })
  const store = new TileStore('tiles', 10)
  const address = 'https://tiles.test/1'
  await store.put(address, new ArrayBuffer(1))
  broken = 1
  // Both reads fail on handle 1, but only the first to notice opens handle 2; the other uses it as
  // well.
  expect(await Promise.all([store.get(address), store.get(address)])).toEqual([kept, kept])
  await store.put(address, new ArrayBuffer(1))
  expect(remove).not.toHaveBeenCalled()

  // Handles 2 and 3 fail, so the read gives nothing and marks the cache as damaged. The next put
  // tries handle 4, fails, deletes the cache and goes on with handle 5, even though the deletion
  // is rejected.
  broken = 4
  expect(await store.get(address)).toBeUndefined()
  await store.put(address, new ArrayBuffer(1))
  expect(remove).toHaveBeenCalledOnce()
  expect(await store.get(address)).toEqual(kept)
})

/**
 * Tests run after the whole module has been evaluated, so this may stand below them.
 */
const kept = { data: new ArrayBuffer(1), old: false }

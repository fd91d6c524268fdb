import { afterEach, expect, test, vi } from 'vitest'
import { TileStore } from './TileStore'

afterEach(() => vi.unstubAllGlobals())

/** A browser's cache, which lists what it holds in the order in which it came. */
function browserCache() {
  const answers = new Map<string, Response>()
  return {
    match: async (address: string) => answers.get(address)?.clone(),
    put: async (address: string, answer: Response) => void answers.set(address, answer),
    keys: async () => [...answers.keys()],
    delete: async (address: string) => answers.delete(address),
  }
}

test('of too many tiles the earliest go', async () => {
  const cache = browserCache()
  vi.stubGlobal('caches', { open: async () => cache })
  const store = new TileStore('tiles', 10)
  const addresses = Array.from({ length: 13 }, (_, index) => `https://tiles.test/${index}`)
  for (const address of addresses) await store.put(address, new ArrayBuffer(1))
  const kept = await Promise.all(addresses.map(address => store.get(address)))
  expect(addresses.filter((_, index) => kept[index])).toEqual(addresses.slice(3))
})

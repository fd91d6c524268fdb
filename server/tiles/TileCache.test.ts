/*
 * Tries the tile cache on real temporary folders, with a mocked `draw` whose calls tell whether a
 * tile came from the disk. Limit and free space are passed in, so a full disk needs no filling.
 * The order of requests matters, as each `get` also marks its tile as the latest used.
 */
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { TileCache } from './TileCache'

test('a tile is drawn once, for all who ask at the same time and after the next start', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tiles-'))
  const draw = vi.fn(async () => Buffer.from('a picture'))
  const name = 'satellite/5/26/13.jpeg'
  const first = new TileCache(folder)
  await Promise.all([first.get(name, draw), first.get(name, draw)])
  expect(String(await new TileCache(folder).get(name, draw))).toBe('a picture')
  expect(draw).toHaveBeenCalledTimes(1)
})

test('on a disk that is nearly full tiles make room for what users save, the oldest first', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tiles-'))
  let free = 1e9
  const cache = new TileCache(folder, 1e9, () => free)
  const draw = vi.fn(async () => Buffer.alloc(1000))
  for (const name of ['a/1', 'a/2', 'a/3']) await cache.get(name, draw)
  // This is 1500 bytes short of the reserve, so two tiles of 1000 must go: `a/1` and `a/2`.
  free = 200_000_000 - 1500
  await cache.get('a/4', draw)
  draw.mockClear()
  await cache.get('a/3', draw)
  expect(draw).not.toHaveBeenCalled()
  await cache.get('a/1', draw)
  expect(draw).toHaveBeenCalled()
  cache.close()
})

test('when there are too many, those go that nobody has looked at for longest', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tiles-'))
  const draw = vi.fn(async () => Buffer.alloc(1000))
  // Room for two tiles: a third makes 3000 bytes, and one has to go.
  const cache = new TileCache(folder, 2500)
  const drawsAgain = async (name: string, from = cache) => {
    draw.mockClear()
    await from.get(name, draw)
    return draw.mock.calls.length > 0
  }
  for (const name of ['a/1', 'a/2']) await drawsAgain(name)
  expect(await drawsAgain('a/1')).toBe(false)
  await drawsAgain('a/3')
  expect(await drawsAgain('a/1')).toBe(false)
  // Drawing `a/2` pushes out `a/3`, which leaves `a/1` and `a/2`, in this order, for the restart.
  expect(await drawsAgain('a/2')).toBe(true)
  // A new start knows how much there is, and what was used last.
  const restarted = new TileCache(folder, 2500)
  await drawsAgain('a/4', restarted)
  expect(await drawsAgain('a/2', restarted)).toBe(false)
  expect(await drawsAgain('a/1', restarted)).toBe(true)
})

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

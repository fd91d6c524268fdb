/*
 * Checks the default folders, their order as a tree and the places of new ones, against a database
 * in memory. `start` gives each test modules and a database of its own, filled with the given
 * folders before the list is loaded.
 */
import 'fake-indexeddb/auto'
import { IDBFactory } from 'fake-indexeddb'
import { afterEach, expect, test, vi } from 'vitest'
import { memoryStorage } from './storage'
import { storeRecords } from './storedRecords.testing'

type Stored = { id: string; name?: string; parentFolderId?: string; sortOrder?: number; deletedAt?: number }

async function start(folders: Stored[] = []) {
  vi.resetModules()
  globalThis.indexedDB = new IDBFactory()
  const { openPreferences } = await import('./preferences')
  await openPreferences(memoryStorage())
  await storeRecords({ mapFoldersV1: folders })
  const store = await import('./folderStore')
  await store.mapFolders.load()
  return { ...store, names: async () => (await store.ensureDefaultFolders()).map(({ name }) => name) }
}

// Gives `Date.now` back to the other tests.
afterEach(() => vi.restoreAllMocks())

test('everybody has the default folders, under the names that they give them', async () => {
  const { names, renameFolder, mapFolders } = await start()
  expect(await names()).toEqual(['标记', '轨迹', '测量'])
  await renameFolder('folder_default_marker', '我的点')
  // The next `names` brings the deleted folder back under its old id, so the list still has three
  // records, not four.
  await mapFolders.delete('folder_default_track')
  expect(await names()).toEqual(['我的点', '轨迹', '测量'])
  expect(mapFolders.items).toHaveLength(3)
})

test('a general folder stands in for that of markers, and keeps a name given to it', async () => {
  const { names, renameFolder, defaultFolderIdFor } = await start([
    { id: 'folder_default', name: '默认', sortOrder: 5 },
  ])
  // With no folder for markers and an order of 5, the general one is given the name and the order
  // 0. From then on that 0 keeps `ensureDefaultFolders` from renaming it.
  expect(await names()).toEqual(['标记', '轨迹', '测量'])
  await renameFolder('folder_default', '老地方')
  expect(await names()).toEqual(['老地方', '轨迹', '测量'])
  expect(defaultFolderIdFor('marker')).toBe('folder_default')
})

test('a form offers the folders of its kind first, then every folder once, whatever their parents say', async () => {
  const { folderOptions } = await start([
    { id: 'x', name: 'X', parentFolderId: 'y' },
    { id: 'y', name: 'Y', parentFolderId: 'x' },
    { id: 'lost', name: 'lost', parentFolderId: 'nowhere' },
    { id: 'c', name: 'C', parentFolderId: 'b' },
    { id: 'a2', name: 'A2', sortOrder: 1 },
    { id: 'a1', name: 'A1', sortOrder: 1 },
    { id: 'b', name: 'B', parentFolderId: 'a1' },
    { id: 'gone', name: 'gone', deletedAt: 1 },
    { id: 'folder_default_marker', name: '标记', sortOrder: 9 },
  ])
  const labels = folderOptions('marker').map(({ label }) => label)
  // The markers' folder leads in spite of its order 9. A1 and A2 share the order 1, so their names
  // decide; B and C follow A1, each a step deeper.
  expect(labels.slice(0, 5)).toEqual(['标记', 'A1', '  ↳ B', '    ↳ C', 'A2'])
  // X and Y name each other as parent, so neither is reached from the top. X sorts before Y and is
  // visited as a root, with Y below it.
  expect(labels.slice(5).sort()).toEqual(['  ↳ Y', 'X', 'lost'])
})

test('a new folder stands behind its siblings, also when two are made in one moment', async () => {
  // The clock stands still, so the ids differ only because `uniqueMilliseconds` doesn't give the
  // same number twice.
  vi.spyOn(Date, 'now').mockReturnValue(1_800_000_000_000)
  const { createFolder } = await start([{ id: 'a', name: 'A', sortOrder: 5 }])
  const made = [await createFolder('B'), await createFolder('B'), await createFolder('C', 'a')]
  // The highest order at the top is 5, then 6, which gives 6 and 7. Folder `a` is empty, so -1 + 1
  // makes 0.
  expect(made.map(({ sortOrder }) => sortOrder)).toEqual([6, 7, 0])
  expect(new Set(made.map(({ id }) => id)).size).toBe(3)
})

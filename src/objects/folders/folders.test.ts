/*
 * Tests the folder lists and their actions on the real stores over an IndexedDB in memory, while
 * mocks of the dialogs and of navigation answer at once in the user's place. Each test calls
 * `start`, which writes its records, imports the modules afresh and gives back the models and
 * stores to work with. A new database is set up before each test.
 */
import 'fake-indexeddb/auto'
import { IDBFactory } from 'fake-indexeddb'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { memoryStorage } from '../../store/storage'
import { storeRecords } from '../../store/storedRecords.testing'

/**
 * vi.mock is lifted above the imports, so what its factories refer to has to be hoisted as well.
 * The mocked push answers with the id that stands here, as if the user had tapped that folder.
 */
const user = vi.hoisted(() => ({ choosesFolder: '' }))
vi.mock('../../common/popups/dialogs', () => ({
  askQuestion: async () => true,
  askToDelete: async () => true,
  // Presses delete as soon as the menu is shown. The entry's handler gives no promise back, so a
  // caller can't await the deletion through it.
  showActionSheet: (items: { label: string; onPressed: () => void }[]) =>
    items.find(({ label }) => label === '删除')?.onPressed(),
}))
vi.mock('../../navigation/stack', () => ({ push: async () => user.choosesFolder }))

/** What the phone has kept; folders by their parent, objects by their folder. */
interface Kept {
  folders?: Record<string, string | undefined>
  objects?: Record<string, string | undefined>
  tracks?: Record<string, string | undefined>
}

async function start({ folders = {}, objects = {}, tracks = {} }: Kept = {}) {
  // Makes the imports below build new stores; those of an earlier test would still hold its
  // records. This is why the modules are imported in here and not at the head.
  vi.resetModules()
  const { openPreferences } = await import('../../store/preferences')
  await openPreferences(memoryStorage())
  // Has to come before the stores load. The objects get updatedAt 100, 99, 98 and so on, so that
  // the latest-first order is the order in which a test writes them.
  await storeRecords({
    mapFoldersV1: Object.entries(folders).map(([id, parentFolderId]) => ({ id, name: id, parentFolderId })),
    mapObjectsV1: Object.entries(objects).map(([id, folderId], index) => ({
      id,
      title: id,
      folderId,
      updatedAt: 100 - index,
    })),
    mapTrackSessionsV1: Object.entries(tracks).map(([id, folderId]) => ({ id, folderId })),
  })
  const store = await import('../mapObjectStore')
  await store.mapObjects.load()
  const { PageLife } = await import('../../common/PageLife')
  const { FolderBrowserModel } = await import('./FolderBrowserModel')
  const { FolderContentsModel } = await import('./FolderContentsModel')
  const browser = new FolderBrowserModel(new PageLife())
  await browser.reading.turnTo('the only one')
  // Default folders are left out, so that the expectations name only what the test itself has put
  // in.
  const rows = () => browser.rows.map(({ id }) => id).filter(id => !id.startsWith('folder_default'))
  const { popups } = await import('../../common/popups/toast')
  return {
    ...store,
    browser,
    rows,
    contentsOf: (id: string) => new FolderContentsModel(new PageLife(), id),
    popups,
  }
}

beforeEach(() => {
  globalThis.indexedDB = new IDBFactory()
})
afterEach(() => vi.restoreAllMocks())

test('every folder and every object is found in one place, whatever the data say of their parents', async () => {
  const { browser, rows } = await start({
    folders: { a: undefined, b: 'a', c: 'b', lost: 'nowhere', 'in lost': 'lost', x: 'y', y: 'x' },
    objects: { loose: undefined, 'of a': 'a', 'of a folder that has gone': 'gone' },
  })
  // `lost` names a parent that doesn't exist and so stands at the top. x and y name each other as
  // parent; the ring is cut at x, which stands at the top with y inside it.
  expect(rows()).toEqual(['a', 'lost', 'x', 'loose', 'of a folder that has gone'])
  browser.show('a')
  expect(rows()).toEqual(['b', 'of a'])
  browser.show('lost')
  expect(rows()).toEqual(['in lost'])
  browser.show('x')
  expect(rows()).toEqual(['y'])
  browser.show('y')
  expect([rows(), browser.trail.map(({ id }) => id)]).toEqual([[], ['x', 'y']])
  // The first step leads from y to x, the second from x to the top, and the third finds nothing
  // above.
  expect([browser.navigateUp(), browser.navigateUp(), browser.navigateUp()]).toEqual([true, true, false])
})

test('many are moved or deleted together or, on a full phone, not at all, and stay selected for another try', async () => {
  const objects = { a: 'from', b: 'from', c: 'from' }
  const { contentsOf, popups } = await start({ folders: { from: undefined, to: undefined }, objects })
  const [from, to] = [contentsOf('from'), contentsOf('to')]
  const ids = (listed: readonly { id: string }[]) => listed.map(({ id }) => id).sort()
  from.setSelecting(true)
  // Selects a and b, which are the latest two.
  for (const object of from.objects.slice(0, 2)) from.toggle(object)
  user.choosesFolder = 'to'
  // Kept because the mock has to pass the other writes on to it.
  const { put } = IDBObjectStore.prototype
  const full = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (
    this: IDBObjectStore,
    value,
    key,
  ) {
    // Only the write of b fails. Had a been moved alone, it would be missing from the list checked
    // below.
    if (String(key).endsWith('b')) throw new DOMException('', 'QuotaExceededError')
    return put.call(this, value, key)
  })
  await from.moveSelected()
  expect([ids(from.objects), ids(from.selected)]).toEqual([
    ['a', 'b', 'c'],
    ['a', 'b'],
  ])
  expect(popups.toast?.text).toBe('手机空间不足，未能保存')

  // The same call now succeeds without a new selection, so a and b were indeed still selected.
  full.mockRestore()
  await from.moveSelected()
  expect([ids(from.objects), ids(from.selected), ids(to.objects)]).toEqual([['c'], [], ['a', 'b']])
  expect(popups.toast?.text).toBe('已移动2条对象')
  // Only c is left and it isn't selected, so this selects it.
  from.toggleAll()
  await from.deleteSelected()
  expect([from.objects, popups.toast?.text]).toEqual([[], '已删除1条对象'])
})

test('a folder is deleted only when nothing lies in it, be it a single track', async () => {
  const { browser, popups } = await start({ folders: { walks: undefined }, tracks: { dawn: 'walks' } })
  const { showFolderActions } = await import('./folderActions')
  const { discardTrack } = await import('../tracks/trackStore')
  const deleteIt = () => showFolderActions(browser.currentFolder!, () => browser.countsOf('walks'))
  browser.show('walks')
  // The refusal is shown before deleteChecked reaches any await, so the toast can be checked right
  // away.
  await deleteIt()
  expect(popups.toast?.text).toBe('请先移动或删除该文件夹下的数据（0 条对象，1 条轨迹）')
  await discardTrack('dawn')
  await deleteIt()
  // This time the deletion is still under way when deleteIt returns, so its toast has to be waited
  // for.
  await vi.waitFor(() => expect(popups.toast?.text).toBe('文件夹已删除'))
})

test('a list keeps its order while it is tidied, until it is shown anew', async () => {
  const { mapObjects, browser, rows, contentsOf } = await start({
    folders: { from: undefined },
    objects: { a: 'from', b: 'from', c: 'from' },
  })
  const contents = contentsOf('from')
  const listed = () => [rows(), contents.objects.map(({ id }) => id)]
  browser.show('from')
  expect(listed()).toEqual([
    ['a', 'b', 'c'],
    ['a', 'b', 'c'],
  ])
  // The change makes c the latest, yet it has to stay behind b, where it was first listed. Only
  // leaving the folder and showing it again puts c first.
  await mapObjects.change('c', { title: '第三' })
  await mapObjects.delete('a')
  expect(listed()).toEqual([
    ['b', 'c'],
    ['b', 'c'],
  ])
  browser.navigateUp()
  browser.show('from')
  expect(rows()).toEqual(['c', 'b'])
})

test('a double tap on the eye hides an object, and the next tap shows it again', async () => {
  const { mapObjects } = await start({ objects: { a: undefined } })
  const { toggleVisibility } = await import('./objectActions')
  const tapAt = async (time: number) => {
    // Fixes the clock. The tap at 1150 comes 150 ms after the first and is taken for the second
    // half of a double tap, so it changes nothing; the one at 2000 counts again.
    vi.spyOn(performance, 'now').mockReturnValue(time)
    await toggleVisibility(mapObjects.get('a')!)
    return mapObjects.get('a')!.style.visibleOnMap
  }
  expect([await tapAt(1000), await tapAt(1150), await tapAt(2000)]).toEqual([false, false, true])
})

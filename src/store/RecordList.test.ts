/*
 * Runs record lists against an IndexedDB in memory and checks what is shown, what is stored and
 * what a restart brings back. Each test calls start for a fresh set of modules, while the database
 * and the texts outlive it, so a second start sees only what was really kept. Some tests replace
 * the put of IDBObjectStore to fail as a full phone does, and then look at the list or at the raw
 * rows.
 */
import 'fake-indexeddb/auto'
import { forceCloseDatabase, IDBFactory } from 'fake-indexeddb'
import { unwrap } from 'idb'
import { autorun } from 'mobx'
import { beforeEach, expect, test, vi } from 'vitest'
import { optional, record, text } from '../base/readers'
import type { memoryStorage } from './storage'
import { storeRecords } from './storedRecords.testing'

/** What the phone keeps between two starts of the app. */
let texts: Record<string, string>
beforeEach(() => {
  globalThis.indexedDB = new IDBFactory()
  texts = {}
})

/** The app after a start: nothing is known but what the phone has kept. */
async function start() {
  // Lists are registered in module variables. The imports below must come after this reset, or
  // they would bring along the state from before the restart.
  vi.resetModules()
  const { openPreferences } = await import('./preferences')
  const storage: ReturnType<typeof memoryStorage> = (await import('./storage')).memoryStorage(texts)
  await openPreferences({
    ...storage,
    readAll: async () => new Map(Object.entries(texts)),
    write: async (key, value) => {
      texts[key] = value
    },
    remove: async key => {
      delete texts[key]
    },
  })
  const { RecordList } = await import('./RecordList')
  const { RecordParts } = await import('./RecordParts')
  const markers = new RecordList('markers', {
    read: record({ id: text, name: text, refusal: optional(text) }),
  })
  const operations = new RecordList('operations', { id: 'objectId', read: record({ objectId: text }) })
  const points = new RecordParts('points', text)
  const { database } = await import('./database')
  return {
    database,
    markers,
    operations,
    points,
    names: async () => {
      await markers.load()
      return markers.items.map(({ name }) => name)
    },
    // Rows of the whole store in the order of their keys, whichever account they belong to and
    // whether or not a list can read them.
    rows: async () => (await database()).getAll('records'),
    ...(await import('./writeRecords')),
    ...(await import('./recordOwner')),
    ...(await import('./removeRecords')),
  }
}

test('records come back after a restart, in their order and in their place', async () => {
  const { markers } = await start()
  for (const id of ['c', 'a', 'b', 'd']) await markers.put({ id, name: id })
  // Neither write waits for the other. The places are c 1, a 2, b 3 and d 4; the new a keeps its
  // 2, so c, a, d remain in this order.
  await Promise.all([markers.put({ id: 'a', name: 'new' }), markers.remove('b')])
  const again = await start()
  expect(again.markers.loaded).toBe(false)
  expect(await again.names()).toEqual(['c', 'new', 'd'])
  expect(again.markers.get('a')).toEqual({ id: 'a', name: 'new' })
})

test('what a record no longer has is gone after a restart, too', async () => {
  const { markers } = await start()
  await markers.put({ id: 'a', name: 'A', refusal: 'too large' })
  // The reader knows the refusal, so its old value isn't carried over from the stored row as that
  // of an unknown field would be.
  await markers.put({ id: 'a', name: 'A' })
  const again = await start()
  await again.markers.load()
  expect(again.markers.get('a')).toEqual({ id: 'a', name: 'A' })
})

test('accounts never mix, and each finds its own records again', async () => {
  const { markers, names, handRecordsTo } = await start()
  const add = (name: string) => markers.put({ id: name, name })
  await add('before any login')
  handRecordsTo('li')
  await add('of li')
  expect(await names()).toEqual(['before any login', 'of li'])
  handRecordsTo('wang')
  expect(await names()).toEqual([])
  await add('of wang')
  handRecordsTo('li')
  expect(await names()).toEqual(['before any login', 'of li'])
  handRecordsTo('wang')
  // No account is named after this start, so whose records are shown must have been kept as well.
  expect(await (await start()).names()).toEqual(['of wang'])
})

test('of an account that is gone for good the phone keeps nothing, and what others have here stays', async () => {
  const { markers, names, rows, handRecordsTo, beGuest, removeRecordsOf } = await start()
  const add = (name: string) => markers.put({ id: name, name })
  handRecordsTo('li')
  await add('of li')
  handRecordsTo('wang')
  await add('of wang')
  beGuest({ signedOut: true })
  await removeRecordsOf('wang')
  expect(await names()).toEqual([])
  await add('of a guest')
  handRecordsTo('li')
  expect(await names()).toEqual(['of li'])
  beGuest({ signedOut: true })
  await removeRecordsOf('li')
  expect(await names()).toEqual([])
  // The list shows one account at a time; only the raw rows prove that nothing of li or wang is
  // left.
  expect(await rows()).toMatchObject([{ record: { name: 'of a guest' } }])
})

test('what this version cannot read stays as it is', async () => {
  const { markers, names } = await start()
  await storeRecords({
    markers: [
      { id: 'a', name: 'A', shape: { sides: 5 } },
      { id: 'b', title: 'of another version' },
      'damaged',
    ],
  })
  // The second row lacks a name and the third is no record, so neither is shown, but both must
  // survive the write below.
  expect(await names()).toEqual(['A'])
  await markers.put({ id: 'a', name: 'B' })
  const again = await start()
  expect(await again.names()).toEqual(['B'])
  expect((await again.rows()).map(row => (row as { record: unknown }).record)).toEqual([
    'damaged',
    { id: 'a', name: 'B', shape: { sides: 5 } },
    { id: 'b', title: 'of another version' },
  ])
})

test('several records are written together or not at all, and what is shown goes back', async () => {
  const { markers, operations, points, writeRecords } = await start()
  await writeRecords(write => {
    write.put(markers, { id: 'a', name: 'first' })
    write.put(markers, { id: 'gone', name: 'at once' })
    write.remove(markers, 'gone')
    write.put(operations, { objectId: 'a' })
    write.putPart(points, 'a', 2, 'second block')
    write.putPart(points, 'a', 1, 'first block')
    // This id begins with the one that is asked for below and must not be taken for it.
    write.putPart(points, 'ab', 1, 'of another')
  })
  expect(await points.of('a')).toEqual(['first block', 'second block'])

  const seen: string[][] = []
  const stop = autorun(() => seen.push(markers.items.map(({ name }) => name)))
  const failing = writeRecords(write => {
    write.put(markers, { id: 'a', name: 'second' })
    write.put(markers, { id: 'b', name: 'added' })
    write.removeParts(points, 'a')
    // Functions cannot be stored.
    write.putPart(points, 'b', 1, (() => '') as unknown as string)
  })
  const later = markers.put({ id: 'c', name: 'later' })
  await expect(failing).rejects.toThrow()
  await later
  stop()
  // A batch shows up as one step. When it fails, a goes back to its first name and b disappears,
  // while c, written on its own, stays.
  expect(seen).toEqual([['first'], ['second', 'added'], ['second', 'added', 'later'], ['first', 'later']])
  expect(await points.of('a')).toHaveLength(2)
  expect(await (await start()).names()).toEqual(['first', 'later'])
})

test('what a full phone drops at the last moment counts as not stored', async () => {
  const { markers } = await start()
  await markers.put({ id: 'a', name: 'first' })
  const { put } = IDBObjectStore.prototype
  const full = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (
    this: IDBObjectStore,
    ...row
  ) {
    // The request succeeds and its transaction is aborted afterwards, so waiting for the request
    // alone would count the record as stored.
    const request = put.apply(this, row)
    request.addEventListener('success', () => this.transaction.abort())
    return request
  })
  await expect(markers.put({ id: 'a', name: 'second' })).rejects.toThrow()
  full.mockRestore()
  expect(markers.get('a')?.name).toBe('first')
})

test('a database that a full phone clears gets back all that is in memory, unless the user clears everything', async () => {
  texts.privacy_agreed = 'true'
  const phone = await start()
  const add = (name: string) => phone.markers.put({ id: name, name })
  phone.handRecordsTo('li')
  await add('of li')
  phone.beGuest({ signedOut: true })
  // The records of li were in memory, too; they must not return when the database is filled again.
  await phone.removeRecordsOf('li')
  phone.handRecordsTo('wang')
  for (const name of ['a', 'b', 'c']) await add(name)

  const clear = async () => {
    const open = await phone.database()
    const closed = new Promise(resolve => open.addEventListener('close', resolve))
    // The new factory is in place before the old database closes, so whatever opens it next finds
    // it empty.
    globalThis.indexedDB = new IDBFactory()
    forceCloseDatabase(unwrap(open) as never)
    await closed
  }
  const { put } = IDBObjectStore.prototype
  const full = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (
    this: IDBObjectStore,
    row,
    key,
  ) {
    // A key written as text ends with the record's id, so just the row of c finds no room.
    if (String(key).endsWith('c')) throw new DOMException('', 'QuotaExceededError')
    return put.call(this, row, key)
  })
  await clear()
  // Without room for all of them, not even the one that changes is stored.
  await expect(phone.markers.put({ id: 'a', name: 'new' })).rejects.toThrow()
  full.mockRestore()
  // Now a and c are written back along with this change. The refused name of a isn't among them,
  // as the memory has gone back to the stored record.
  await phone.markers.put({ id: 'b', name: 'new' })
  const kept = async () => (await phone.rows()).map(row => (row as { record: { name: string } }).record.name)
  expect(await kept()).toEqual(['a', 'new', 'c'])

  // Here the texts go together with the database, as when the user clears everything, so a, b and
  // c must not come back.
  texts = {}
  await clear()
  await add('d')
  expect(await kept()).toEqual(['d'])
})

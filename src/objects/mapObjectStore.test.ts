/*
 * Tests the store of map objects on a fresh in-memory database: reading damaged records, tracking
 * unsent changes, choosing the kind of operation, and purging. start() loads the modules anew, so
 * calling it twice within a test plays a restart in which only the database carries over. synced()
 * plays the server's answer by putting an object back with nothing left to send.
 */
import 'fake-indexeddb/auto'
import { IDBFactory } from 'fake-indexeddb'
import { beforeEach, expect, test, vi } from 'vitest'
import { memoryStorage } from '../store/storage'
import { storeRecords } from '../store/storedRecords.testing'
import { type MapObject, placedAt, readMapObject, writeMapObject } from './mapObject'

/** The app after a start: nothing is known but what the phone has kept. */
async function start(stored: readonly unknown[] = []) {
  // Without this the second start would get the same module instances, and the records would come
  // from memory instead of the database.
  vi.resetModules()
  const { openPreferences } = await import('../store/preferences')
  await openPreferences(memoryStorage())
  await storeRecords({ mapObjectsV1: stored })
  const store = await import('./mapObjectStore')
  await store.mapObjects.load()
  // Version 4 becomes the base that later changes count from; the rest of syncMeta, opSeq among
  // it, stays.
  const synced = (object: MapObject) =>
    store.mapObjects.put({
      ...object,
      syncMeta: { ...object.syncMeta, syncState: 'synced', dirtyFields: [], version: 4, baseVersion: 4 },
    })
  const opType = (id: string) => store.mapObjects.opType(store.mapObjects.get(id)!)
  return { ...store, ...(await import('../store/recordOwner')), synced, opType }
}

/**
 * An empty object with the reader's defaults. Its syncMeta is taken off because the store makes
 * that when the object is added.
 */
const { syncMeta: _, ...blank } = readMapObject({ id: 'a' })!

const aMarker = (id: string, changes: Partial<MapObject> = {}) => ({
  ...blank,
  id,
  ...placedAt({ type: 'Point', coordinates: [118.1, 24.5] }),
  ...changes,
})

beforeEach(() => {
  globalThis.indexedDB = new IDBFactory()
})

test('an object is the same when it is read again, and one that is damaged hides no other', async () => {
  const marker = aMarker('a', {
    title: ' null ',
    folderId: 'f',
    style: { color: '#3B82F6', sides: [1, { of: 2 }] },
    attachments: ['local://1', 'https://a/b.jpg'],
  })
  // The title ' null ' must come back as it is, neither trimmed nor taken for a missing value.
  const object = { ...readMapObject({ id: 'a' })!, ...marker, deletedAt: 5 }
  expect(readMapObject(JSON.parse(JSON.stringify(writeMapObject(object))))).toEqual(object)
  // The record without an id and the bare 7 are dropped. The other two are kept, with a default
  // for each value that can't be read.
  const { mapObjects } = await start([
    { id: 'only' },
    { title: 'without id' },
    7,
    {
      id: 'odd',
      objectType: 'Marker',
      tagIds: ['x', null, 5],
      isPinned: 1,
      centroidLat: 'north',
      geometry: [],
    },
  ])
  expect(mapObjects.items).toEqual([
    expect.objectContaining({
      id: 'only',
      objectType: 'marker',
      sourceType: 'manual',
      title: '',
      createdAt: 0,
    }),
    expect.objectContaining({
      id: 'odd',
      objectType: 'measure_distance',
      tagIds: ['x', '5'],
      isPinned: false,
      centroidLat: 0,
      geometry: {},
    }),
  ])
  // A stored record without syncMeta counts as not yet sent.
  expect(mapObjects.get('only')!.syncMeta).toMatchObject({ syncState: 'pending', version: 1, opSeq: 1 })
})

test('a change is kept with all that the server does not know yet, and survives a restart', async () => {
  const { mapObjects, synced } = await start()
  await synced(await mapObjects.add(aMarker('a')))
  const { geometry, style } = aMarker('a')
  // Geometry and style equal what is stored, so they must not turn up among the dirty fields.
  await mapObjects.change('a', { title: 'rock', geometry, style })
  const changed = await mapObjects.change('a', { folderId: 'f' })
  expect(changed).toMatchObject({ title: 'rock', folderId: 'f', createdAt: expect.any(Number) })
  // Adding was operation 1 and the two changes are 2 and 3. The dirty fields of both changes add
  // up, because the server still stands at version 4.
  expect(changed!.syncMeta).toMatchObject({
    syncState: 'pending',
    baseVersion: 4,
    opSeq: 3,
    dirtyFields: ['title', 'updatedAt', 'folderId'],
  })
  const again = await start()
  expect(again.mapObjects.items).toEqual([changed])
})

test('each change has an id of its own, and nothing changes what has gone', async () => {
  const { mapObjects } = await start()
  const ids = [(await mapObjects.add(aMarker('a'))).syncMeta.opId]
  for (let count = 0; count < 20; count++)
    ids.push((await mapObjects.change('a', { title: `${count}` }))!.syncMeta.opId)
  await mapObjects.delete('a')
  const deleted = mapObjects.get('a')!
  ids.push(deleted.syncMeta.opId)
  // One add, twenty changes and one delete make 22 ids.
  expect(new Set(ids).size).toBe(22)
  expect(deleted.syncMeta.opId).toMatch(/^op_delete_\d{16}$/)
  // A second delete must leave the first one's operation id and time alone.
  await mapObjects.delete('a')
  expect(await mapObjects.change('a', { title: 'too late' })).toBeUndefined()
  expect(mapObjects.get('a')).toEqual(deleted)
})

test('a move goes out as a move only when nothing else has changed', async () => {
  const { mapObjects, synced, opType } = await start()
  const marker = await mapObjects.add(aMarker('a'))
  await mapObjects.change('a', { folderId: 'f' })
  // The server has no version of it yet, so the whole marker has to go out.
  expect(opType('a')).toBe('upsert')
  // Puts back the marker as it was first added, without a folder and with nothing dirty.
  await synced(marker)
  await mapObjects.change('a', { folderId: 'f' })
  await mapObjects.change('a', { folderId: 'g' })
  expect(opType('a')).toBe('move')
  await mapObjects.change('a', { title: 'rock' })
  // The title is still unsent, so the later change of folder alone doesn't make it a move again.
  await mapObjects.change('a', { folderId: 'f' })
  expect(opType('a')).toBe('upsert')
})

test('what the phone cannot keep is refused as a whole', async () => {
  const { mapObjects } = await start()
  const stored = await mapObjects.add(aMarker('a', { title: 'before' }))
  // IndexedDB can't clone a function, so the write fails; the new title beside it must not get
  // through either.
  const unstorable = { title: 'after', style: { of: () => 1 } }
  await expect(mapObjects.change('a', unstorable)).rejects.toThrow()
  await expect(mapObjects.add(aMarker('b', unstorable))).rejects.toThrow()
  expect(mapObjects.items).toEqual([stored])
})

test("one account's objects are never changed for another", async () => {
  const { handRecordsTo, mapObjects } = await start()
  handRecordsTo('li')
  await mapObjects.add(aMarker('a'))
  handRecordsTo('wang')
  // The marker belongs to "li", so for "wang" it is neither changed nor listed.
  expect(await mapObjects.change('a', { title: 'of wang' })).toBeUndefined()
  expect(mapObjects.items).toEqual([])
})

test('deleted objects go for good when the server has known of it for 30 days', async () => {
  const { mapObjects, synced } = await start()
  const day = 24 * 60 * 60 * 1000
  const now = 100 * day
  // Days since the deletion. Exactly 30 is enough to go, 29 is not, and "waiting" stays even after
  // 40 because its deletion has not reached the server.
  for (const [id, days] of Object.entries({ known: 30, lately: 29, waiting: 40 })) {
    const object = { ...(await mapObjects.add(aMarker(id))), deletedAt: now - days * day }
    await (id === 'waiting' ? mapObjects.put(object) : synced(object))
  }
  expect(await mapObjects.purge(now)).toBe(1)
  expect(mapObjects.items.map(({ id }) => id)).toEqual(['lately', 'waiting'])
})

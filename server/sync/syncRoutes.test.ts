/*
 * Drives the sync routes through a running test server: signed-in callers push operations, pull
 * the changes back, and the answers are checked for versions, conflicts, pages, photo addresses
 * and points. The server and its database are shared by all tests here, so the order matters: li's
 * records from the first test are counted again in the one on pages.
 */
import { afterAll, expect, test, vi } from 'vitest'
import { startTestServer } from '../server.testing'

/** Beside the kinds that there are, one that lists its photos in another field. */
vi.mock(import('../../src/shared/syncKinds'), async load => {
  const { syncKinds, ...rest } = await load()
  // Vitest lifts this mock above the imports, so the added kind is there before the routes read
  // the keys of syncKinds, which they do once while loading.
  Object.assign(syncKinds, { rod: { payload: 'rodPayload', photos: 'pictures' } })
  return { syncKinds, ...rest }
})

const server = await startTestServer()
afterAll(() => server.close())
const li = server.angler(10002)
const wang = server.angler(10003)

let operations = 0
/**
 * Each call takes a new opId, so a repeat has to push the same object again; a second call with
 * equal arguments would be another operation.
 */
const marker = (localId: string, payload: object, baseVersion?: number) => ({
  opId: `op_upsert_${++operations}`,
  opType: 'upsert',
  entityType: 'map_object',
  localId,
  remoteId: null,
  objectPayload: { id: localId, ...payload, syncMeta: { baseVersion: baseVersion ?? null } },
})
const folder = (name: string, updatedAt: number) => ({
  opId: `folder_f_${updatedAt}`,
  opType: 'folder_upsert',
  entityType: 'map_folder',
  localId: 'f',
  remoteId: null,
  folderPayload: { id: 'f', name, updatedAt },
})
const push = async (caller: typeof li, ...ops: object[]) =>
  (await caller.post('/v1/map/sync/push', { clientRequestId: 'mixed_1', deviceId: 'd', ops })).data

test('a repeated operation changes nothing, and one that rests on an older version is refused', async () => {
  const first = marker('a', { title: 'rock', note: 'of a newer app' })
  const { applied } = await push(li, first)
  expect(applied).toMatchObject([{ opId: first.opId, serverVersion: 1, remoteId: expect.any(String) }])
  expect((await push(li, marker('a', { title: 'pier' }, 1))).applied).toMatchObject([{ serverVersion: 2 }])
  // The repeat gets its first answer again, version 1, though the record stands at 2 by now; the
  // pull below still finds 'pier'.
  expect((await push(li, first)).applied).toEqual(applied)
  const late = marker('a', { title: 'late' }, 1)
  expect((await push(li, late)).conflicts).toEqual([{ opId: late.opId, reason: '云端已有更新的版本' }])

  await push(li, folder('new', 9), folder('old', 8))
  const { data } = await li.get('/v1/map/sync/pull', { limit: 500 })
  // The marker's two versions took the numbers 1 and 2 and the folder 3, so the repeat and the
  // refused edit in between took none.
  expect(data).toMatchObject({ conflicts: [], hasMore: false, nextCursor: `${data.server}.3` })
  // The push of 'pier' carried no note, yet the one of the first push is still there: a field left
  // out isn't a field emptied.
  expect(data.changes).toMatchObject([
    {
      entityType: 'map_object',
      localId: 'a',
      remoteId: applied[0].remoteId,
      serverVersion: 2,
      deletedAt: null,
      objectPayload: { title: 'pier', note: 'of a newer app' },
    },
    { entityType: 'map_folder', remoteId: null, updatedAtServer: 9, folderPayload: { name: 'new' } },
  ])
})

test('a phone hears that another one has told something, but not of what it has told or got itself', async () => {
  const zhao = server.angler(10007)
  const isBehind = async (deviceId: string, cursor = '') =>
    (await zhao.get('/v2/users/center', { deviceId, cursor })).data.isBehindCloud
  await push(zhao, marker('a', { title: 'rock' }))
  const { nextCursor } = (await zhao.get('/v1/map/sync/pull')).data
  // 'd' is the device that push names, so the marker is no news to it even without a cursor. The
  // tablet is behind until it gives the cursor that lies past the marker.
  expect([await isBehind('d'), await isBehind('tablet'), await isBehind('tablet', nextCursor)]).toEqual([
    false,
    true,
    false,
  ])
  await push(zhao, marker('b', { title: 'pier' }))
  expect([await isBehind('d', nextCursor), await isBehind('tablet', nextCursor)]).toEqual([false, true])
})

test('a phone gets page after page what has changed, deletions included, and nobody else does', async () => {
  await push(wang, ...['b', 'c', 'd'].map(id => marker(id, {})))
  const first = (await wang.get('/v1/map/sync/pull', { limit: 2 })).data
  expect([first.changes.length, first.hasMore]).toEqual([2, true])
  // 'b' was on the first page already. Its deletion gets a new place behind 'd', so the second
  // page brings it once more.
  await push(wang, { ...marker('b', { deletedAt: 5 }, 1), opType: 'delete' })
  const rest = (await wang.get('/v1/map/sync/pull', { limit: 2, cursor: first.nextCursor })).data
  expect(rest.changes.map((each: Record<string, unknown>) => [each.localId, each.deletedAt])).toEqual([
    ['d', null],
    ['b', 5],
  ])
  expect((await li.get('/v1/map/sync/pull')).data.changes).toHaveLength(2)
  expect((await server.guest.get('/v1/map/sync/pull')).code).toBe(401)
})

test('the photos of every kind come by whole addresses, whichever field lists them', async () => {
  const chen = server.angler(10004)
  const photos = ['/files/a.jpg', 'https://elsewhere.example/b.jpg']
  const rod = { opId: 'rod', entityType: 'rod', localId: 'r', rodPayload: { pictures: photos } }
  await push(chen, marker('m', { attachments: photos }), rod)
  const { changes } = (await chen.get('/v1/map/sync/pull')).data
  const whole = ['http://localhost:80/files/a.jpg', photos[1]]
  expect(changes).toMatchObject([
    { objectPayload: { attachments: whole } },
    { rodPayload: { pictures: whole } },
  ])
})

test('a photo stays the same one when the server gets another name, and one that was taken off stays away', async () => {
  const lin = server.angler(10005)
  const on = (host: string, ...names: string[]) => ({
    attachments: names.map(name => `${host}/files/${name}.jpg`),
  })
  const edit = (localId: string, payload: object, edits: object) => ({ ...marker(localId, payload), edits })
  await push(lin, edit('m', on('http://old.example', 'a', 'b'), {}))
  // Made at 2 but sent after the edit of 3. It still lists 'a', yet dates only its own 'c', so 'c'
  // joins and 'a' stays off. The keys name a photo by its path alone, which holds under both
  // hosts.
  const late = edit('m', on('http://old.example', 'a', 'b', 'c'), { 'attachments./files/c.jpg': 2 })
  await push(lin, edit('m', on('https://new.example', 'b'), { 'attachments./files/a.jpg': 3 }), late)
  const { changes } = (await lin.get('/v1/map/sync/pull')).data
  expect(changes).toMatchObject([{ objectPayload: on('http://localhost:80', 'b', 'c') }])
})

test('a record of a hundred thousand fields is none', async () => {
  const many = Object.fromEntries(Array.from({ length: 100_000 }, (_, i) => [`k${i}`, 1]))
  const record = { opId: 'many', entityType: 'map_object', localId: 'many' }
  // The second payload has a single field of its own, so there it is the edits that exceed the
  // limit.
  for (const odd of [{ objectPayload: many }, { objectPayload: { style: many }, edits: many }])
    expect((await push(li, { ...record, ...odd })).invalid).toHaveLength(1)
})

test('points are stored by session and number, and an odd entry keeps no other back', async () => {
  const part = (opId: string, sessionId: string, ...points: object[]) => ({
    opId,
    opType: 'points_batch_upsert',
    entityType: 'track_point',
    localId: `${sessionId}_1_2`,
    pointsPayload: { sessionId, startSeq: 1, endSeq: 2, points },
  })
  // The point without a number is dropped while its batch holds, and p2 replaces number 2 of p1.
  // By number that gives the latitudes 1 and 2 for 't', then 3 for 'u'.
  const answer = await push(
    li,
    part('p1', 't', { seq: 2, lat: 1 }, { seq: 1, lat: 1 }, { lat: 9 }),
    part('p2', 't', { seq: 2, lat: 2 }),
    { opId: 'odd', entityType: 'map_object', localId: 'x' },
    part('p3', 'u', { seq: 1, lat: 3 }),
  )
  expect(answer.invalid).toEqual([{ opId: 'odd', reason: '内容不完整' }])
  const points = async (caller: typeof li) =>
    (await caller.post('/v1/map/track/points', { sessionIds: 't,u,t,' })).data.map(
      ({ lat }: { lat: number }) => lat,
    )
  expect([await points(li), await points(wang)]).toEqual([[1, 2, 3], []])
  // Phones send again what is missing in between.
  const there = () => server.syncRecords.countPoints(10002, 't')
  expect(there()).toBe(2)
  await push(li, part('p4', 't', { seq: 4, lat: 4 }))
  // With 1, 2 and 4 there, number 3 is missing, and a track with a gap counts as 0 points rather
  // than 3.
  expect(there()).toBe(0)
  await li.get('/v1/users/destroyAccount')
  expect(server.database.all('SELECT * FROM track_points WHERE user_id = 10002')).toEqual([])
})

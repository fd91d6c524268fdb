/*
 * Plays simulated phones of one user against a test server and checks that backups and pulls bring
 * them to the same records, whatever order, clock or broken connection comes between. Phones,
 * server and clock are made once and live through all tests; the single scenarios begin with
 * shared(), which gives them a user without records. Tests lose answers by stubbing the global
 * fetch and put it back before they go on. Towards the end, random histories are played from seeds
 * with all three phones.
 */
import { createCanvas } from '@napi-rs/canvas'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { dayMs } from '../../src/base/chinaTime'
import { bytesOf } from '../../src/media/uploads/bytes.testing'
import { randomHistories } from '../histories.testing'
import { startTestServer } from '../server.testing'
import { History } from './History.testing'
import { connectTo, newPhone, type SimulatedPhone, sayOnlyDocumented } from './SimulatedPhone.testing'

vi.mock('../../src/net/usageLog', () => ({ reportRetentionEvent: () => {} }))
vi.mock('../../src/platform/log', () => ({
  logDebug() {},
  logInfo() {},
  logWarning() {},
  logError() {},
}))
// Uploads go through the global fetch here, so a test that stubs it catches them along with the
// other calls.
vi.mock('../../src/net/sendFiles', () => ({
  async sendFiles(url: string, { body }: { body: FormData }) {
    const answer = await fetch(url, { method: 'POST', body })
    return { status: answer.status, body: await answer.json() }
  },
}))

// Two phones of one user make no folder within the same millisecond, but here they are quick enough to.
let time = Date.now()
// Each reading is a millisecond later than the one before, so of two edits the one further down in
// a test bears the later time, unless wait has set the clock back.
vi.spyOn(Date, 'now').mockImplementation(() => ++time)
const wait = (milliseconds: number) => {
  time += milliseconds
}

const server = await startTestServer({ sampleWorld: false })
afterAll(() => server.close())

let a: SimulatedPhone
let b: SimulatedPhone
let c: SimulatedPhone
beforeAll(async () => {
  connectTo(server)
  a = await newPhone(server)
  b = await newPhone(server)
  c = await newPhone(server)
})

/**
 * Counted up so that each call makes somebody new, as the server keeps the records of earlier
 * tests.
 */
let people = 0
const newUser = () => server.users.arrive('phone', String(13900000000 + people++)).user.id

/**
 * Starts from what the phone itself reads out of a bare id, without its syncMeta. The changes come
 * last, so they win over the blank fields and the place.
 */
const marker = (phone: SimulatedPhone, id: string, changes = {}) => {
  const { syncMeta: _, ...blank } = phone.readMapObject({ id })!
  return { ...blank, ...phone.placedAt({ type: 'Point', coordinates: [118.1, 24.5] }), ...changes }
}

/** Signs both phones in as somebody new. */
async function shared() {
  const user = newUser()
  await a.signIn(user)
  await b.signIn(user)
  return server.users.find(user)!
}

const photo = new Uint8Array(createCanvas(2, 2).toBuffer('image/jpeg')).buffer

/** What a backup asks the server, and the changes that it sends. */
async function backupOf(phone: SimulatedPhone) {
  const asked: { path: string; body: string }[] = []
  const send = globalThis.fetch
  // Passes every call on to the fetch that was there before, so the backup runs as usual while its
  // calls are noted by their path behind '/api'.
  vi.stubGlobal('fetch', (address: string, request: RequestInit) => {
    asked.push({ path: address.replace(/^.*\/api/, ''), body: String(request.body) })
    return send(address, request)
  })
  expect(await phone.backup()).toBe('同步成功')
  vi.stubGlobal('fetch', send)
  // Only the first push is read, and pushed is null if there was none.
  const pushed = JSON.parse(asked.find(({ path }) => path === '/v1/map/sync/push')?.body ?? 'null')
  return { paths: asked.map(({ path }) => path), pushed }
}

test('what is sent has the form that other phones and servers know', async () => {
  await shared()
  const { syncMeta: _, ...folder } = await a.createFolder('石头')
  await a.mapObjects.add(marker(a, 'm', { title: 'rock', folderId: folder.id }))
  const { paths, pushed } = await backupOf(a)
  // Compared as a whole, so a field too many in an operation fails as well as one that is missing.
  // Records that the cloud has yet to hear of go with empty edits.
  expect(pushed).toEqual({
    clientRequestId: expect.stringMatching(/^mixed_\d{16}$/),
    deviceId: expect.any(String),
    ops: [
      {
        opId: expect.stringMatching(/^op_upsert_\d{16}$/),
        opType: 'upsert',
        entityType: 'map_object',
        localId: 'm',
        remoteId: null,
        objectPayload: expect.objectContaining({ id: 'm', title: 'rock', deletedAt: null }),
        edits: {},
      },
      {
        opId: `folder_${folder.id}_${folder.updatedAt}`,
        opType: 'folder_upsert',
        entityType: 'map_folder',
        localId: folder.id,
        remoteId: null,
        folderPayload: { ...folder, parentFolderId: null, deletedAt: null },
        edits: {},
      },
    ],
  })
  // The phone has fetched nothing yet, so its backup pulls once, and without a cursor.
  expect(paths.filter(path => path.includes('pull'))).toEqual(['/v1/map/sync/pull?limit=500'])
})

test('each phone keeps what it changed of a marker and takes over the rest', async () => {
  await shared()
  const style = { color: 'red', visibleOnMap: true }
  await a.mapObjects.add(marker(a, 'm', { title: 'rock', style }))
  await a.backup()
  await b.pull()
  // Only fields that differ count as edits, inside style too: b repeats the colour 'red' without
  // having changed it, so a's 'blue' holds beside b's visibleOnMap.
  await b.mapObjects.change('m', {
    title: 'pier',
    description: '',
    folderId: undefined,
    style: { ...style, visibleOnMap: false },
  })
  await a.mapObjects.change('m', { style: { ...style, color: 'blue' } })
  // Later than b's emptying of the folder, so this folder holds on both phones.
  await a.mapObjects.change('m', { folderId: 'folder_default_marker' })
  // b sends before a has told its part, so only a's backup meets both sides. That is why b has to
  // pull once more.
  for (const phone of [b, a]) expect(await phone.backup()).toBe('同步成功')
  await b.pull()
  for (const phone of [a, b])
    expect(phone.mapObjects.items).toMatchObject([
      {
        title: 'pier',
        folderId: 'folder_default_marker',
        style: { color: 'blue', visibleOnMap: false },
        syncMeta: { syncState: 'synced' },
      },
    ])
})

test('of one field the later edit holds, whenever it is sent, and an edit of another field undoes nothing', async () => {
  await shared()
  await a.mapObjects.add(marker(a, 'm', { description: 'a rope hangs here' }))
  await a.backup()
  await b.pull()
  await b.mapObjects.change('m', { description: 'the rope is new' })
  // Later than b's words on the rope but sent before them, so the order of arrival would give the
  // wrong winner.
  await a.mapObjects.change('m', { description: 'the rope is torn, stay below' })
  // Makes b's marker the one changed last as a whole. Going by one date for the record, its older
  // description would win along with the title.
  await b.mapObjects.change('m', { title: 'north rock' })
  await a.backup()
  for (const phone of [b, a]) expect(await phone.backup()).toBe('同步成功')
  for (const phone of [a, b])
    expect(phone.mapObjects.live).toMatchObject([
      { title: 'north rock', description: 'the rope is torn, stay below' },
    ])
})

test('a backup is no edit: everywhere a marker was changed last when its user did it', async () => {
  await shared()
  const { updatedAt } = await a.mapObjects.add(marker(a, 'm'))
  // An hour lies between edit and backup, so a date set by sending or fetching would show.
  wait(3_600_000)
  await a.backup()
  await b.pull()
  expect([a, b].map(phone => phone.mapObjects.get('m')?.updatedAt)).toEqual([updatedAt, updatedAt])
})

test('what has arrived without an answer undoes nothing that the other phone makes of it', async () => {
  await shared()
  await a.mapObjects.add(marker(a, 'm', { title: 'rock' }))
  const send = globalThis.fetch
  vi.stubGlobal('fetch', async (address: string, request: RequestInit) => {
    const answer = await send(address, request)
    // The server has taken the push by now; the phone alone sees a failed connection and can't
    // know that its marker arrived.
    return address.endsWith('/sync/push') ? Promise.reject(new TypeError()) : answer
  })
  await a.backup()
  vi.stubGlobal('fetch', send)
  // Here the phone finds its own marker in the cloud. If it still took 'rock' for unsent
  // afterwards, its next backup would put that over 'pier'.
  await a.pull()
  await b.pull()
  await b.mapObjects.change('m', { title: 'pier' })
  await b.backup()
  await a.backup()
  expect(a.mapObjects.get('m')?.title).toBe('pier')
})

test('a field that one phone empties is empty on the other; what a server doesn’t know stays', async () => {
  const { id: user } = await shared()
  const { session, points } = a.aTrack({ interval: 200_000, pausedAt: 5, folderId: 'folder_default_track' })
  const { id } = session
  await a.keepTrack({ session, points })
  await a.backup()
  await b.pull()
  await b.trackSessions.change(id, { pausedAt: undefined, folderId: undefined, description: 'windy' })
  await b.backup()
  await a.pull()
  const known = { title: session.title, endAt: session.endAt }
  expect(a.trackSessions.get(id)).toMatchObject({ ...known, description: 'windy' })
  // Passes for a field that is absent, undefined or null, as expect.anything() matches neither of
  // the last two.
  expect(a.trackSessions.get(id)).not.toHaveProperty('pausedAt', expect.anything())
  expect(a.trackSessions.get(id)).not.toHaveProperty('folderId', expect.anything())

  // Resting on the present version keeps the change from being refused as older. Its nulls stand
  // for what the other app doesn't know, and the phone must not take them for emptied fields.
  const { version: baseVersion } = a.trackSessions.get(id)!.syncMeta
  const payload = { id, title: null, endAt: null, distanceMeters: null, syncMeta: { baseVersion } }
  const change = { opId: 'by another app', entityType: 'track_session', localId: id, deletedAt: 0 } as const
  expect(server.syncRecords.apply(user, { ...change, payload })).toBeDefined()
  await a.pull()
  expect(a.trackSessions.get(id)).toMatchObject({ ...known, distanceMeters: session.distanceMeters })
})

test('what one phone moves while the other deletes it comes back whole', async () => {
  await shared()
  await a.mapObjects.add(marker(a, 'm'))
  await a.backup()
  await b.pull()
  await a.mapObjects.delete('m')
  await a.backup()
  // b has not heard of the deletion yet, and its move is the later of the two, so the marker lives
  // on.
  await b.mapObjects.change('m', { folderId: 'folder_default_track' })
  await b.pull()
  // Of a "move" the server may read the folder alone.
  expect(b.mapObjects.opType(b.mapObjects.get('m')!)).toBe('upsert')
  await b.backup()
  await a.pull()
  expect(a.mapObjects.live).toMatchObject([{ folderId: 'folder_default_track' }])
})

test('what was deleted here counts as unsent until the cloud has heard of it', async () => {
  await shared()
  for (const id of ['m', 'n']) await a.mapObjects.add(marker(a, id))
  expect(a.countUnsent()).toEqual({ kept: 2, deleted: 0 })
  await a.backup()
  await a.mapObjects.add(marker(a, 'too late'))
  await a.mapObjects.delete('m', 'too late')
  // 'too late' was added after the backup, so the cloud has nothing to hear about it: of two
  // deletions one counts.
  expect(a.countUnsent()).toEqual({ kept: 0, deleted: 1 })
  await a.backup()
  expect(a.countUnsent()).toEqual({ kept: 0, deleted: 0 })
})

test('a marker goes up without a photo that the image host refuses, which stays on its phone', async () => {
  await shared()
  await a.mapObjects.add(marker(a, 'm', { attachments: [a.referenceTo('p')] }), write => {
    a.addPhoto(write, bytesOf('damaged'), { id: 'p', kind: 'map_object', recordId: 'm' })
  })
  // The refusal is reported by the second backup as well, so the user keeps hearing of it while
  // the rest goes up.
  for (const _ of [1, 2])
    expect(await a.backup()).toBe('同步完成，部分失败：“标记”的照片：只能上传图片文件 x1')
  await b.pull()
  expect(b.mapObjects.live).toMatchObject([{ id: 'm', attachments: [] }])
  // b's copy has no photo, because the cloud was told of none. Its edit of the title must not take
  // the photo off on a, which still holds it.
  await b.mapObjects.change('m', { title: '北礁' })
  await b.backup()
  await a.pull()
  expect(a.mapObjects.live).toMatchObject([{ title: '北礁', attachments: [a.referenceTo('p')] }])
  await a.mapObjects.change('m', { attachments: [a.referenceTo('q')] }, write => {
    a.removePhoto(write, 'p')
    a.addPhoto(write, photo, { id: 'q', kind: 'map_object', recordId: 'm' })
  })
  // What the image host has refused before is tried again.
  await a.waitingPhotos.put({ ...a.waitingPhotos.get('q')!, refusal: '图片太大' })
  expect(await a.backup()).toBe('同步成功')
  await b.pull()
  expect(b.mapObjects.get('m')!.attachments).toEqual([expect.stringMatching(/^\/files\/\w+\.jpg$/)])
})

test('a backup leaves the photo of a record that only a newer version of the app knows', async () => {
  await shared()
  // No marker 'unknown' exists on this phone, so its photo looks like one without an owner;
  // clearing it away would lose it for the newer app.
  await a.writeRecords(write => {
    a.addPhoto(write, photo, { id: 'p', kind: 'map_object', recordId: 'unknown' })
  })
  await a.backup()
  expect(a.waitingPhotos.get('p')).toBeDefined()
})

test('an edit reaches the other phone, also after the clock was set back', async () => {
  await shared()
  await a.mapObjects.add(marker(a, 'm'))
  await a.backup()
  await b.pull()
  await a.mapObjects.change('m', { title: 'rock' })
  await a.backup()
  // By the clock alone the edit to 'pier' is an hour older than 'rock', which the cloud has
  // already. It has to win all the same, being made on top of it.
  wait(-3_600_000)
  await a.mapObjects.change('m', { title: 'pier' })
  wait(3_600_000)
  await a.backup()
  await b.pull()
  expect(b.mapObjects.get('m')?.title).toBe('pier')
})

test('a photo that goes up after its marker reaches the other phone, and leaves the date alone', async () => {
  await shared()
  const owner = { id: 'p', kind: 'map_object', recordId: 'm' } as const
  const attachments = [a.referenceTo('p')]
  const { updatedAt } = await a.mapObjects.add(marker(a, 'm', { attachments }), write => {
    a.addPhoto(write, bytesOf('damaged'), owner)
  })
  await a.backup()
  await b.pull()
  // The same id gets a readable image in place of the damaged one. The marker itself is not
  // edited, so the backup has to send it again for the photo's sake alone.
  await a.writeRecords(write => void a.addPhoto(write, photo, owner))
  expect(await a.backup()).toBe('同步成功')
  await b.pull()
  const known = { updatedAt, attachments: [expect.stringMatching(/^\/files/)] }
  expect([a, b].map(phone => phone.mapObjects.get('m'))).toMatchObject([known, known])
})

test('a pull goes on where it was broken off, and one unreadable change keeps no other back', async () => {
  const { id } = await shared()
  // At 500 changes a page this makes three pages, of 500, 500 and 100; m501 lies on the second.
  const ids = Array.from({ length: 1100 }, (_, index) => `m${index}`)
  for (const localId of ids)
    server.syncRecords.apply(id, {
      opId: `op ${localId}`,
      entityType: 'map_object',
      localId,
      payload: { id: localId },
      deletedAt: 0,
    })
  // Still valid JSON, but a number instead of a record, so reading it fails for this one change.
  server.database.run("UPDATE sync_records SET payload = '7' WHERE user_id = ? AND local_id = 'm501'", id)
  // Each page takes hundreds of writes.
  await b.disturbed('pullFromCloud', { step: 700, kind: 'end' })
  // The break falls into the second page, and of that nothing is kept: only the 500 of the first
  // are there. The next pull brings the rest but for m501, which makes 1099.
  expect(b.mapObjects.items).toHaveLength(500)
  expect(await b.pull()).toBe('下拉完成，部分失败：服务端对象载荷缺失 x1')
  expect(b.mapObjects.items).toHaveLength(1099)
})

test('after an hour in which the server’s clock was ahead, edits and deletions still reach the other phone', async () => {
  await shared()
  for (const name of ['m', 'n']) await a.mapObjects.add(marker(a, name))
  // The edits to 'ahead' are dated an hour ahead of what b does below. b has fetched them by then,
  // so its rename and deletion must win although their clock times are earlier.
  wait(3_600_000)
  for (const name of ['m', 'n']) await a.mapObjects.change(name, { title: 'ahead' })
  await a.backup()
  await b.pull()
  wait(-3_600_000)
  await b.mapObjects.change('m', { title: 'rock' })
  await b.mapObjects.delete('n')
  expect(await b.backup()).toBe('同步成功')
  await a.pull()
  for (const phone of [a, b]) expect(phone.mapObjects.live.map(({ title }) => title)).toEqual(['rock'])
  // The clock is shared with the tests that follow, so it goes back to where it was.
  wait(3_600_000)
})

test('what a pull still brings when its user signs out is shown to no guest, and is there when he is back', async () => {
  const { id } = await shared()
  for (const name of ['m', 'n']) await a.mapObjects.add(marker(a, name))
  await a.backup()
  // Signs b out at the first answer, while the pull is still under way, so its records arrive when
  // a guest holds the phone.
  await b.disturbed('pullFromCloud', { step: 1, kind: 'answer' }, async () => b.beGuest({ signedOut: true }))
  await b.mapObjects.load()
  expect(b.mapObjects.items).toEqual([])
  await b.signIn(id)
  await b.pull()
  expect(b.mapObjects.live).toHaveLength(2)
})

test('a newer version of the app fetches what the one before it did not know, and undoes no deletion', async () => {
  await shared()
  await a.mapObjects.add(marker(a, 'm'))
  const { id } = await a.createFolder('石头')
  await a.backup()
  await b.pull()
  // Takes the folder away as if this phone had not fetched it, unlike the deletion of the marker
  // below, which has to outlast the new fetch.
  await b.mapFolders.remove(id)
  await b.mapObjects.delete('m')
  // Names the kinds that the last pull knew, without folders. The phone must notice the difference
  // and fetch again what lies before its cursor.
  await b.syncNotes.put({ name: 'mapSyncKinds', value: 'map_object track_session' })
  await b.pull()
  expect(b.mapFolders.get(id)?.name).toBe('石头')
  expect(b.mapObjects.live).toEqual([])
})

test('lines of any length are sent and fetched', async () => {
  await shared()
  // In JSON a point takes about 29 characters, so a line comes to some 87,000 and a hundred lines
  // to 8.7 million. That is more than the 8 MiB that a push may have, so one push can't hold them.
  const coordinates = Array.from({ length: 3000 }, (_, index) => [118.123456789 + index / 1e6, 24.123456789])
  for (let index = 0; index < 100; index++)
    await a.mapObjects.add({
      ...marker(a, `line${index}`, { objectType: 'measure_distance' }),
      ...a.placedAt({ type: 'LineString', coordinates }),
    })
  expect(await a.backup()).toBe('同步成功')
  expect(await b.pull()).toBe('下拉成功')
  expect(b.mapObjects.items).toHaveLength(100)
})

test('a long track arrives whole, its points also later, and goes with its deletion', async () => {
  await shared()
  const track = a.aTrack({ interval: 1000 })
  expect(track.points.length).toBeGreaterThan(1001)
  await a.keepTrack(track)
  expect(await a.backup()).toBe('同步成功')
  const send = globalThis.fetch
  // Only the points fail, so the pull gets to know the track but not its course. The next pull
  // must still fetch them, though the change itself is not new any more.
  vi.stubGlobal('fetch', (address: string, request: RequestInit) =>
    address.endsWith('/track/points') ? Promise.reject(new TypeError()) : send(address, request),
  )
  expect(await b.pull()).toBe('下拉完成，部分失败：网络异常，请稍后重试 x1')
  vi.stubGlobal('fetch', send)
  expect(await b.pull()).toBe('下拉成功')
  expect(await b.loadTrackPoints(track.session.id)).toEqual(track.points)
  await b.discardTrack(track.session.id)
  await b.backup()
  await a.pull()
  expect(a.listTracks()).toEqual([])
})

test('what was deleted leaves the server, and comes back whole from a phone that has changed it meanwhile', async () => {
  const { id: user } = await shared()
  const track = a.aTrack({ interval: 200_000 })
  const { id } = track.session
  await a.keepTrack(track)
  const attachments = [a.referenceTo('p')]
  for (const m of ['m', 'n'])
    await a.mapObjects.add(
      marker(a, m, { title: '黑鲷窝子', attachments: m === 'm' ? attachments : [] }),
      write => {
        if (m === 'm') a.addPhoto(write, photo, { id: 'p', kind: 'map_object', recordId: 'm' })
      },
    )
  await a.backup()
  await b.pull()
  const [address = ''] = b.mapObjects.get('m')!.attachments
  await a.mapObjects.delete('m', 'n')
  await a.discardTrack(id)
  await a.backup()

  // Moves the clock and then clears up by hand, as no timer would run for days that pass at once.
  async function later(days: number) {
    wait(days * dayMs)
    server.syncRecords.forgetDeleted()
    await server.pictures.unused.remove()
  }
  const stored = () =>
    JSON.stringify(server.database.all('SELECT payload FROM sync_records WHERE user_id = ?', user))
  const photoStatus = async () => (await server.app.inject(address)).statusCode
  // After 29 days title and photo are still there; two days more, 31 in all, and both are gone
  // from the server.
  await later(29)
  expect([stored().includes('黑鲷窝子'), await photoStatus()]).toEqual([true, 200])
  await later(2)
  expect([/黑鲷窝子|118\.1|files/.test(stored()), await photoStatus()]).toEqual([false, 404])
  // A phone that brings the track back may have none.
  expect(server.syncRecords.pointsOf(user, id)).toHaveLength(track.points.length)
  // c has seen none of these records, so it meets deletions without any content, which must
  // neither show nor fail.
  await c.signIn(user)
  expect(await c.pull()).toBe('下拉成功')
  expect([c.mapObjects.live, c.listTracks()]).toEqual([[], []])

  // b has not heard of the deletions and edits only a description. The server has forgotten
  // everything else by now, so title and place can come back only if b sends the whole record.
  await b.mapObjects.change('n', { description: '涨潮' })
  await b.trackSessions.change(id, { description: '涨潮' })
  // Whether it asks first or tells first.
  await b.pull()
  expect(await b.backup()).toBe('同步成功')
  expect(await c.pull()).toBe('下拉成功')
  expect(c.mapObjects.live).toMatchObject([
    { id: 'n', title: '黑鲷窝子', description: '涨潮', centroidLat: 24.5 },
  ])
  expect(c.listTracks()).toMatchObject([{ id, title: track.session.title, description: '涨潮' }])
  expect(await c.loadTrackPoints(id)).toHaveLength(track.points.length)
  // The records live again, so the deletions of before must not clear them away now.
  await later(31)
  expect(stored()).toContain('黑鲷窝子')

  await c.discardTrack(id)
  await c.backup()
  // The points outlast the content of their track: above they were still there after 31 days, and
  // here, after 401, they are gone.
  await later(401)
  expect(server.syncRecords.pointsOf(user, id)).toEqual([])
})

test('a track that has gone out in part is known at once, and waits for the rest of its points', async () => {
  await shared()
  const track = a.aTrack({ interval: 200 })
  const { id } = track.session
  await a.keepTrack(track)
  const send = globalThis.fetch
  let pushes = 0
  // Lets the first push through and breaks off the later ones, so the session arrives but not all
  // of its points.
  vi.stubGlobal('fetch', (address: string, request: RequestInit) =>
    address.endsWith('/sync/push') && ++pushes > 1 ? Promise.reject(new TypeError()) : send(address, request),
  )
  expect(await a.backup()).toBe('同步完成，部分失败：网络异常，请稍后重试 x1')
  vi.stubGlobal('fetch', send)
  const state = () => a.trackSessions.get(id)
  expect(state()).toMatchObject({ remoteId: expect.any(String), syncMeta: { syncState: 'failed' } })
  await a.pull()
  // The pull brings back the phone's own session. Taking that for proof that everything has
  // arrived would leave the other points unsent for good.
  expect(state()?.syncMeta.syncState).not.toBe('synced')
  expect(await a.backup()).toBe('同步成功')
  expect(state()?.syncMeta.syncState).toBe('synced')
  await b.pull()
  expect(await b.loadTrackPoints(id)).toHaveLength(track.points.length)
})

test('of a track that has grown since the last backup only the new points travel', async () => {
  await shared()
  const { session, points } = a.aTrack({ interval: 60_000 })
  await a.keepTrack({ session: { ...session, pointCount: 10 }, points: points.slice(0, 10) })
  await a.backup()
  await a.writeRecords(write => {
    // 11 is the number of the first point that is new since the backup, and the push below has to
    // start exactly there.
    a.putRecorded(write, points, 11)
    a.trackSessions.putChange(write, session.id, { pointCount: points.length })
  })
  const { pushed } = await backupOf(a)
  expect(pushed.ops).toMatchObject([
    { entityType: 'track_session' },
    { entityType: 'track_point', pointsPayload: { startSeq: 11, endSeq: points.length } },
  ])
  await b.pull()
  expect(await b.loadTrackPoints(session.id)).toEqual(points)

  await b.trackSessions.change(session.id, { title: 'Morning' })
  // b holds all the points but has recorded none, so a new title sends the session alone.
  expect((await backupOf(b)).pushed.ops).toMatchObject([{ entityType: 'track_session' }])
})

test('a track that one phone deletes while the other records it comes back whole from there', async () => {
  await shared()
  const { session, points } = a.aTrack({ interval: 60_000, status: 'recording', endAt: undefined })
  // The device in syncMeta marks a as the phone that records, which is why b below answers that
  // the track isn't recorded there.
  const syncMeta = { ...session.syncMeta, deviceId: a.deviceId() }
  await a.keepTrack({ session: { ...session, syncMeta, pointCount: 10 }, points: points.slice(0, 10) })
  await a.backup()
  await b.pull()
  expect(b.isRecordedHere(b.trackSessions.get(session.id)!)).toBe(false)
  await b.discardTrack(session.id)
  await b.backup()
  // Brings b's deletion to a phone that is still recording; the track must stay listed so that
  // recording can go on.
  await a.pull()
  expect(a.listTracks()).toMatchObject([{ status: 'recording' }])
  await a.writeRecords(write => {
    a.putRecorded(write, points, 11)
    a.trackSessions.putChange(write, session.id, { pointCount: points.length, status: 'completed' })
  })
  await a.backup()
  await b.pull()
  expect(b.listTracks()).toMatchObject([{ id: session.id, status: 'completed' }])
  // All points are compared, the first ten too: they went up before the deletion, and b has
  // discarded them since.
  expect(await b.loadTrackPoints(session.id)).toEqual(points)
})

test('a start that proves wrong after a backup goes up once more', async () => {
  await shared()
  const { session, points } = a.aTrack({ interval: 60_000 })
  const { id } = session
  // The first point is off by 0.01 degrees while the count only grows from 2 to 3. Sending just
  // what lies beyond the last count would leave the wrong start in the cloud.
  const wrong = { ...points[0]!, lat: points[0]!.lat + 0.01 }
  await a.keepTrack({ session: { ...session, pointCount: 2 }, points: [wrong, points[1]!] })
  await a.backup()
  await b.pull()
  await a.writeRecords(write => {
    a.putRecorded(write, points.slice(0, 3), 1)
    a.trackSessions.putChange(write, id, { pointCount: 3 })
  })
  await a.backup()
  await b.pull()
  expect(await b.loadTrackPoints(id)).toEqual(points.slice(0, 3))
})

test('points that prove wrong while a backup sends them go up once more, and a deleted track goes without its points', async () => {
  await shared()
  const { session, points } = a.aTrack({ interval: 3000 })
  const { id } = session
  const end = points.length
  const wrong = { ...points[7]!, qualityFlag: 'low_accuracy' as const }
  // The correction strikes at several steps of the backup, as points already sent and points yet
  // to be sent can each go wrong in their own way.
  for (const step of [1, 2, 4, 6]) {
    await a.keepTrack({ session: { ...session, pointCount: end - 1 }, points: points.slice(0, -1) })
    const result = await a.disturbed('backupToCloud', { step, kind: 'late' }, () =>
      a.writeRecords(write => {
        // Index 7 holds point number 8, since the numbers start at 1.
        a.putRecorded(write, points.with(7, wrong), 8)
        a.trackSessions.putChange(write, id, { pointCount: end })
      }),
    )
    expect(result).toBe('同步成功')
    // The disturbed backup may have sent the old point 8 and still reports success, so this one
    // has to find out by itself that something is left to send.
    await a.backup()
    await b.pull()
    expect((await b.loadTrackPoints(id))[7], `step ${step}`).toEqual(wrong)
    await a.discardTrack(id)
    // The one operation is the deletion of the session; the points are not sent along.
    expect((await backupOf(a)).pushed.ops).toHaveLength(1)
    await b.pull()
    expect(b.listTracks()).toEqual([])
    // The next round keeps a track with the same id, so it needs a user in whose cloud that id has
    // not been deleted.
    await shared()
  }
})

const { syncRecords } = server
/**
 * Held before begin replaces the method. If begin wrapped the replaced one instead, the first
 * seed's page size would stay in force for all later seeds.
 */
const changesAfter = syncRecords.changesAfter.bind(syncRecords)

/**
 * A page has 1 + seed % 9 changes, whatever limit the phone asks for: seed 17 gives 9 and seed 18
 * gives 1.
 */
function begin(seed: number, isDated: boolean) {
  // Small pages, so that a pull has something to break off from.
  syncRecords.changesAfter = (user, change) => changesAfter(user, change, 1 + (seed % 9))
  return new History(seed, { server, phones: [a, b, c], photo, newUser, isDated, wait })
}

const { timeout, play } = randomHistories(200)
test(
  'whatever happens to phones, backups and server, all end with the last word on everything',
  {
    timeout,
  },
  () => play(seed => begin(seed, true)),
)

const documented = randomHistories(50)
test('with the documented calls alone they still end with the same, and nothing is lost', {
  timeout: documented.timeout,
}, () => {
  sayOnlyDocumented([a, b, c])
  return documented.play(seed => begin(seed, false))
})

test('a phone that has yet to fetch a note doesn’t overwrite it on a server that takes whole records', async () => {
  // Said again here, so that this test doesn't lean on the one before it.
  sayOnlyDocumented([a, b, c])
  await shared()
  await a.mapObjects.add(marker(a, 'm', { title: 'rock' }))
  await a.backup()
  await b.pull()
  wait(1000)
  await a.mapObjects.change('m', { description: '退潮2小时后不能走' })
  await a.backup()
  wait(1000)
  // b's copy still lacks the note. Sent whole as it stands, it would wipe the note out, so the
  // backup has to take over a's change before it sends the new title.
  await b.mapObjects.change('m', { title: '暗礁' })
  await b.backup()
  await a.pull()
  const both = { title: '暗礁', description: '退潮2小时后不能走' }
  for (const phone of [a, b]) expect(phone.mapObjects.live).toMatchObject([both])
})

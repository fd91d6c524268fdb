/*
 * Follows track records through reading, storing, growing, deleting and changing, and checks the
 * written forms of lengths, times and speeds. Tests that need the store call `start`, which loads
 * the modules afresh over whatever the present database holds. A second `start` within a test
 * therefore stands for a restart of the app, while `beforeEach` gives the next test an empty
 * database.
 */
import 'fake-indexeddb/auto'
import { IDBFactory } from 'fake-indexeddb'
import { beforeEach, expect, test, vi } from 'vitest'
import { amountText } from '../../common/units'
import { memoryStorage } from '../../store/storage'
import { formatDistance, formatDuration, formatElapsed, paceOf, speedOf } from './trackFormat'
import { readTrackPoint, writeTrackPoint } from './trackPoint'
import { readTrackSession, writeTrackSession } from './trackSession'

/** The app after a start: nothing is known but what the phone has kept. */
async function start() {
  // Without this, the imports below would give the modules of the last start, with their lists
  // still in memory, and a restart would prove nothing about what was stored.
  vi.resetModules()
  const { openPreferences } = await import('../../store/preferences')
  await openPreferences(memoryStorage())
  const store = await import('./trackStore')
  await store.trackSessions.load()
  return {
    ...store,
    ...(await import('./trackSession')),
    ...(await import('../../tracks/sampleTracks')),
    ...(await import('../../store/writeRecords')),
  }
}

beforeEach(() => {
  // Replaced here and not in `start`, or a restart within a test would lose what the test has
  // kept.
  globalThis.indexedDB = new IDBFactory()
})

/**
 * Leaves only what JSON can carry: keys that are undefined vanish, as they would on the way to a
 * server.
 */
const copy = (value: unknown) => JSON.parse(JSON.stringify(value))

test('tracks and points are the same when they are read again, and read what servers and old phones wrote', async () => {
  const { aTrack } = await start()
  const { session, points } = aTrack({ folderId: 'f', pausedAt: 5 })
  expect(readTrackSession(copy(writeTrackSession(session)))).toEqual(session)
  expect(readTrackPoint(copy(writeTrackPoint(points[1]!)))).toEqual(points[1])

  // Numbers may come as text. The missing id is built from session and number, and `createdAt`
  // takes the time of measuring.
  expect(readTrackPoint({ sessionId: 's1', seq: '5', lat: '30.5', lon: 118, sampledAt: 7 })).toMatchObject({
    id: 'tp_s1_5',
    lat: 30.5,
    createdAt: 7,
    source: 'fused',
    qualityFlag: 'valid',
    isKeyPoint: false,
  })
  // The number is cut to 3, a text 'true' isn't true, and a `deletedAt` of 0 means not deleted.
  const odd = { id: 'x', sessionId: 's', seq: 3.9, lat: 30, lon: 118, isKeyPoint: 'true', deletedAt: 0 }
  const read = readTrackPoint({ ...odd, source: 'satellite', qualityFlag: 'bad' })
  expect(read).toMatchObject({ seq: 3, source: 'fused', qualityFlag: 'valid', isKeyPoint: false })
  expect(read?.deletedAt).toBeUndefined()
  // `odd` can be read as it stands, so it is the one missing field that makes the reader drop the
  // point.
  for (const missing of ['sessionId', 'seq', 'lat', 'lon'])
    expect(readTrackPoint({ ...odd, [missing]: undefined })).toBeUndefined()
})

test('a track comes back after a restart, with all of its points in their order', async () => {
  const phone = await start()
  const track = phone.aTrack()
  await phone.keepTrack(track)
  const again = await start()
  expect(again.trackSessions.findLive(track.session.id)).toEqual(track.session)
  expect(await again.loadTrackPoints(track.session.id)).toEqual(track.points)
})

test('a track grows point by point over several rows, and is changed as a whole', async () => {
  const phone = await start()
  const { session, points } = phone.aTrack()
  // 203 points fill two blocks, 1 to 100 and 101 to 200, and begin a third.
  const walked = Array.from({ length: 203 }, (_, index) => ({
    ...points[0]!,
    id: `tp_${session.id}_${index + 1}`,
    seq: index + 1,
  }))
  const keep = (upTo: number, added: number) =>
    phone.writeRecords(write => phone.putPoints(write, walked.slice(0, upTo), added))
  await keep(37, 1)
  // Each round adds one point. Within a block it gets a row of its own; the hundredth has the
  // whole block written as one row in place of the single ones.
  for (let count = 38; count <= 203; count++) {
    await keep(count, count)
    // 50 and 150 fall amid a block with single rows, 100 and 200 right after the rows were joined.
    if (count % 50 === 0) expect(await phone.loadTrackPoints(session.id)).toEqual(walked.slice(0, count))
  }
  expect(await phone.loadTrackPoints(session.id)).toEqual(walked)
  // Writing all of them again must replace the rows, not double the points.
  await keep(203, 1)
  expect(await phone.loadTrackPoints(session.id)).toEqual(walked)

  // The first positions prove wrong, one after the other.
  await keep(5, 1)
  // Both calls touch only the first block, which is written anew as 1 to 6. So 7 to 100 are gone,
  // while 101 to 203 stay in their own rows.
  await keep(6, 3)
  expect(await phone.loadTrackPoints(session.id)).toEqual([...walked.slice(0, 6), ...walked.slice(100)])
})

test('a deleted track goes for good when the server has known of it for a month', async () => {
  const phone = await start()
  for (const id of ['gone', 'unsent', 'kept']) await phone.keepTrack(phone.aTrack({ id }))
  const deletedAt = 1_000_000
  // An id without a track must pass without an error.
  for (const id of ['gone', 'unsent', 'never was']) await phone.discardTrack(id, deletedAt)
  const gone = phone.trackSessions.get('gone')!
  expect(gone).toMatchObject({ status: 'discarded', syncMeta: { syncState: 'pending', opSeq: 2 } })
  expect(await phone.loadTrackPoints('gone')).toEqual([])
  // Stands in for the server's answer. 'unsent' gets none, so it must outlast the purge, however
  // old its deletion is.
  await phone.trackSessions.put({ ...gone, syncMeta: { ...gone.syncMeta, syncState: 'synced' } })

  const month = 30 * 86_400_000
  expect(await phone.purgeDeletedTracks(deletedAt + month - 1)).toBe(0)
  expect(await phone.purgeDeletedTracks(deletedAt + month)).toBe(1)
  expect(phone.trackSessions.items.map(({ id }) => id)).toEqual(['unsent', 'kept'])
  const again = await start()
  // Deleted points are asked for as well, since otherwise an empty list could just mean that they
  // are hidden.
  expect(await again.loadTrackPoints('gone', { includeDeleted: true })).toEqual([])
  expect(await again.loadTrackPoints('kept')).not.toEqual([])
})

test('a track stays with the phone that records it, whoever changes it', async () => {
  const phone = await start()
  const { session, points } = phone.aTrack()
  const { id } = session
  // Emptied so that the list checked below holds just what the two changes add; `updatedAt`
  // changes twice but stands there once.
  const syncMeta = { ...session.syncMeta, deviceId: 'other phone', dirtyFields: [] }
  await phone.keepTrack({ session: { ...session, status: 'recording', syncMeta }, points })
  await phone.moveTrack(id, 'walks')
  await phone.trackSessions.change(id, { title: 'Morning' })
  const changed = phone.trackSessions.findLive(id)!
  expect(changed).toMatchObject({ title: 'Morning', folderId: 'walks' })
  expect(changed.syncMeta).toMatchObject({
    deviceId: 'other phone',
    dirtyFields: ['folderId', 'updatedAt', 'title'],
  })
  // The track is still recording, so only the other phone's id can make this false.
  expect(phone.isRecordedHere(changed)).toBe(false)
})

// The rows lie at the edges: 0.2 m/s is too slow for a pace, while 0.21 gives 4762 seconds, which
// is 79:22.
test.each([
  [formatDistance(0), '0 m'],
  [formatDistance(999.6), '1000 m'],
  [formatDistance(1000), '1.00 km'],
  [formatDuration(3_723_999), '01:02:03'],
  [formatDuration(360_000_000), '100:00:00'],
  [formatDuration(-1), '00:00:00'],
  [formatElapsed(59_999), '00:59'],
  [formatElapsed(3_600_000), '01:00:00'],
  [amountText(paceOf(5)), '03:20 /km'],
  [amountText(paceOf(0.21)), '79:22 /km'],
  [amountText(paceOf(0.2)), '--/km'],
  [amountText(speedOf(5)), '18.0 km/h'],
  [amountText(speedOf(0)), '--'],
])('%s', (written, expected) => expect(written).toBe(expected))

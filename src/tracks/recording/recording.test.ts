/*
 * Plays a user's taps and a phone's positions to the app's recording and checks which tracks are
 * kept, with what times and distances. Dialogs, permissions and the phone's measuring are
 * replaced, while the recorder, the track store and a database in memory really work together. A
 * test opens a window with `start`, begins a track with `record` and hands it positions through
 * `sendFix`, which reach the recording by way of `followers`. Many tests move the clock between a
 * tap and the next position, so the order of these steps is what they test.
 */
import 'fake-indexeddb/auto'
import { IDBFactory, IDBObjectStore } from 'fake-indexeddb'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { wgs84 } from '../../base/coordinates'
import { fixFromPhone, type LocationFix } from '../../location/locationFix'
import { memoryStorage } from '../../store/storage'

const askQuestion = vi.hoisted(() => vi.fn<() => Promise<boolean | undefined>>())
vi.mock('../../common/popups/dialogs', () => ({ askQuestion }))
/**
 * Read anew at each check of the permission. Nothing resets it between tests, so whoever sets it
 * must put it back.
 */
let refused = false
vi.mock('./recordingPermissions', () => ({
  prepareRecording: async () => ['只在前台'],
  stabilityHint: async () => undefined,
  hasLostLocation: async () => refused,
}))

vi.mock('../../location/locationService', () => ({}))
vi.mock('../../navigation/stack', () => ({ pageStack: { path: '/home' }, push: vi.fn() }))
/** The windows that measure; each takes the phone's positions. */
const followers = new Set<(position: unknown) => void>()
vi.mock('../../platform/backgroundLocation', () => ({
  measuresInBackground: false,
  keepScreenOn: () => () => {},
  followInBackground: (_: unknown, take: (position: unknown) => void) => {
    followers.add(take)
    return async () => void followers.delete(take)
  },
}))

beforeEach(() => {
  // Each test gets an empty database, but windows opened within one test share it, as a restarted
  // app would.
  globalThis.indexedDB = new IDBFactory()
  vi.stubGlobal('document', { hidden: false, addEventListener() {}, removeEventListener() {} })
})
/** The windows that a test has opened. What one still records would take the positions of the next test. */
const windows: { recorder: { end(now: number): Promise<unknown> } }[] = []
afterEach(async () => {
  // Runs before the real clock returns, so that the end isn't earlier than positions measured on a
  // clock set forward.
  for (const { recorder } of windows.splice(0)) await recorder.end(Date.now())
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const fixFrom = (secondsAgo: number, north = 0) => {
  // A degree of latitude is about 111,195 metres, so 780 metres north adds some 0.007 degrees.
  const position = wgs84(24.4 + north / 111_195, 118.1)
  return fixFromPhone({ position, time: Date.now() - secondsAgo * 1000, accuracy: 5 })
}

async function sendFix({ gcj02: _, wgs84: position, timestamp: time, ...rest }: LocationFix) {
  // Following starts some steps after the tap. Until there is a follower the check throws before
  // anything is sent, and is tried again.
  await vi.waitFor(() => {
    expect(followers.size).toBeGreaterThan(0)
    for (const take of followers) take({ position, time, ...rest })
  })
}

/** Opens the app in a new window. */
async function start() {
  // Makes the next import build a new `recording`. The same `clientId` below lets the new window
  // know the phone's tracks as its own.
  vi.resetModules()
  const { openPreferences } = await import('../../store/preferences')
  await openPreferences(memoryStorage({ clientId: 'phone' }))
  const { popups } = await import('../../common/popups/toast')
  const { recording } = await import('./recording')
  windows.push(recording)
  return {
    recording,
    ...(await import('../../objects/tracks/trackStore')),
    ...(await import('../../store/recordOwner')),
    ...(await import('../../location/currentLocation')),
    said: () => popups.toast?.text,
  }
}

/** Starts where the phone is. */
async function record({ recording, currentLocation }: Awaited<ReturnType<typeof start>>, fix = fixFrom(0)) {
  // A recent position, published beforehand, lets the track begin within `start()`, without
  // waiting for a follower.
  currentLocation.publish(fix)
  await recording.start()
}

test('a track begins with the first position, however long the phone looks for it', async () => {
  const { recording, currentLocation, listTracks, said } = await start()
  currentLocation.publish(fixFrom(21))
  await recording.start()
  expect([listTracks(), said()]).toEqual([[], '正在等待卫星定位，定位后自动开始记录'])
  // While a first position is awaited, another `start()` returns at once, so the wait has to be
  // cancelled first.
  recording.cancel()
  await recording.start()
  await sendFix(fixFrom(0))
  await vi.waitFor(() => expect(said()).toMatch(/^轨迹记录已开始：轨迹 .*\n只在前台$/))
  expect(recording.session).toMatchObject({ status: 'recording', folderId: 'folder_default_track' })
  expect(recording.awaited).toBeUndefined()
})

test('whoever cancels while the phone still asks him for permission records nothing', async () => {
  const { recording, currentLocation, listTracks } = await start()
  currentLocation.publish(fixFrom(0))
  const started = recording.start()
  recording.cancel()
  await started
  expect([recording.awaited, listTracks()]).toEqual([undefined, []])
})

test('two taps start one track, and one that has led nowhere is not kept', async () => {
  const window = await start()
  const { recording, listTracks, said } = window
  const tappedAt = Date.now()
  await Promise.all([record(window, fixFrom(19)), recording.start()])
  expect(listTracks()).toHaveLength(1)
  // The position is 19 seconds old, yet the track counts from the tap and not from the
  // measurement.
  expect(recording.session!.startAt).toBeGreaterThanOrEqual(tappedAt)
  await sendFix(fixFrom(0))
  expect(await recording.finish()).toBeUndefined()
  expect([listTracks(), said()]).toEqual([[], '轨迹距离为 0，本次记录未保存'])
})

test('what was recorded for minutes stays, unless the user wants it gone', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const window = await start()
  for (const unwanted of [false, true]) {
    await record(window)
    vi.setSystemTime(Date.now() + 300_000)
    askQuestion.mockResolvedValueOnce(unwanted)
    // Not awaited yet: five minutes without a position exceed the usual five seconds, so `finish`
    // waits for one more, which the next line sends.
    const finished = window.recording.finish()
    await sendFix(fixFrom(0))
    expect(Boolean(await finished)).toBe(!unwanted)
  }
  expect(window.listTracks()).toHaveLength(1)
})

test('the way behind a locked screen counts, however soon the user ends the track', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const window = await start()
  await record(window)
  vi.setSystemTime(Date.now() + 600_000)
  const finished = window.recording.finish()
  // The pause must be in place first, so that the position 15 seconds later closes the way instead
  // of counting as an ordinary one.
  await vi.waitFor(() => expect(window.recording.session?.status).toBe('paused'))
  vi.setSystemTime(Date.now() + 15_000)
  await sendFix(fixFrom(0, 780))
  expect(await finished).toMatchObject({
    distanceMeters: expect.closeTo(780, -1),
    activeDurationMs: expect.closeTo(600_000, -4),
  })
})

test('a pause and an end count from the tap, though the phone is locked at once and wakes elsewhere', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const window = await start()
  const { recording, listTracks } = window
  askQuestion.mockResolvedValue(false)
  // The methods are called without their object, so they must stay bound to it.
  for (const tap of [recording.pause, recording.finish]) {
    await record(window)
    vi.setSystemTime(Date.now() + 600_000)
    const tapped = tap()
    await vi.waitFor(() => expect(recording.session?.status).toBe('paused'))
    vi.setSystemTime(Date.now() + 1_500_000)
    await sendFix(fixFrom(0, 6350))
    await tapped
    await recording.finish()
  }
  // Ten minutes count, not the 35 until the phone wakes, and the position 6350 metres away adds no
  // point.
  const still = { status: 'completed', pointCount: 1, activeDurationMs: expect.closeTo(600_000, -4) }
  expect(listTracks()).toMatchObject([still, still])
})

test('a phone that is locked right after the track goes on loses no way', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const window = await start()
  const { recording, currentLocation } = window
  await record(window)
  await recording.pause()
  vi.setSystemTime(Date.now() + 900_000)
  // Resuming takes this as the new beginning, stamped with the present moment. From 2000 to 12,000
  // metres makes 10,000; without it the hour's way would have no start.
  currentLocation.publish(fixFrom(4, 2000))
  await recording.resume()
  vi.setSystemTime(Date.now() + 3_600_000)
  await sendFix(fixFrom(0, 12_000))
  await vi.waitFor(() => expect(recording.session?.distanceMeters).toBeCloseTo(10_000, -2))
})

test('a track whose end cannot be stored goes on', async () => {
  const window = await start()
  await record(window, fixFrom(3))
  const { put } = IDBObjectStore.prototype
  // The failure reaches `finish`, which reports it and gives nothing instead of rejecting.
  IDBObjectStore.prototype.put = () => {
    throw new DOMException('full', 'QuotaExceededError')
  }
  await window.recording.finish()
  IDBObjectStore.prototype.put = put
  expect(window.recording.session?.status).toBe('recording')
})

test('after a restart the track goes on, however soon the user starts another', async () => {
  const before = await start()
  await record(before, fixFrom(4))
  const { id } = before.recording.session!
  const { recording, listTracks } = await start()
  // Looks for an unfinished track before it awaits a new one, finds that of the first window and
  // goes on with it.
  await recording.start()
  expect([recording.session?.id, listTracks().length]).toEqual([id, 1])
})

test('without the permission the track pauses, and the user hears of it at once', async () => {
  const window = await start()
  const { recording, said } = window
  await record(window)
  refused = true
  await recording.pause()
  // Rights are checked as soon as the status becomes `recording`, then every 15 seconds. Pausing
  // and resuming brings that first check about without a wait.
  await recording.resume()
  await vi.waitFor(() => expect(said()).toBe('定位权限已关闭，轨迹记录已暂停'))
  expect(recording.session?.status).toBe('paused')
  refused = false
})

test('a track ends when another account signs in, and stays with its owner', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const window = await start()
  const { recording, listTracks, loadTrackPoints, trackSessions, handRecordsTo } = window
  // The track must belong to an account from the start, since a guest's would go on after the
  // change.
  handRecordsTo('li')
  await record(window)
  vi.setSystemTime(Date.now() + 5000)
  await sendFix(fixFrom(0, 15))
  await vi.waitFor(() => expect(recording.session?.distanceMeters).toBeGreaterThan(10))

  handRecordsTo('wang')
  await trackSessions.load()
  expect([recording.session, listTracks()]).toEqual([undefined, []])
  handRecordsTo('li')
  // The change of account doesn't wait for the end to be stored, so the list may need a moment to
  // show it.
  await vi.waitFor(() => expect(listTracks()).toMatchObject([{ status: 'completed', pointCount: 2 }]))
  expect(await loadTrackPoints(listTracks()[0]!.id)).toHaveLength(2)
})

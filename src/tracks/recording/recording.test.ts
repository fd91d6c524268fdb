import 'fake-indexeddb/auto'
import { IDBFactory, IDBObjectStore } from 'fake-indexeddb'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { wgs84 } from '../../base/coordinates'
import { fixFromPhone, type LocationFix } from '../../location/locationFix'
import { memoryStorage } from '../../store/storage'

const askQuestion = vi.hoisted(() => vi.fn<() => Promise<boolean>>())
vi.mock('../../common/popups/dialogs', () => ({ askQuestion }))
let refused = false
vi.mock('./recordingPermissions', () => ({
  prepareRecording: async () => ['只在前台'],
  stabilityHint: async () => undefined,
  hasLostLocation: async () => refused,
}))

/** Where the phone measures that it is, and when; missing where it finds nothing. */
let measured: LocationFix | Promise<LocationFix> | undefined
vi.mock('../../location/locationService', () => ({ getCurrentLocation: async () => measured }))
/** Sends a position to the running recording. */
let send: ((position: unknown) => void) | undefined
vi.mock('../../platform/backgroundLocation', () => ({
  measuresInBackground: false,
  keepScreenOn: () => () => {},
  followInBackground: (_: unknown, take: typeof send) => {
    send = take
    return async () => {
      send = undefined
    }
  },
}))

/** The locks of a browser, which its windows share: one holds a name, the others wait in a line. */
function browserLocks() {
  const lines = new Map<string, (() => void)[]>()
  const request = async <T>(
    name: string,
    { ifAvailable, signal }: LockOptions,
    use: (lock: Lock | null) => T,
  ): Promise<Awaited<T>> => {
    signal?.throwIfAborted()
    const line = lines.get(name) ?? []
    lines.set(name, line)
    if (ifAvailable && line.length > 0) return await use(null)
    await new Promise<void>((begin, fail) => {
      if (line.push(begin) === 1) begin()
      signal?.addEventListener('abort', () => {
        const place = line.indexOf(begin)
        // Who holds the lock keeps it.
        if (place < 1) return
        line.splice(place, 1)
        fail(signal.reason)
      })
    })
    try {
      return await use({ name, mode: 'exclusive' })
    } finally {
      line.shift()
      line[0]?.()
    }
  }
  return { request }
}

beforeEach(() => {
  globalThis.indexedDB = new IDBFactory()
  vi.stubGlobal('navigator', { locks: browserLocks() })
  vi.stubGlobal('document', { hidden: false, addEventListener() {}, removeEventListener() {} })
})
/** The windows that a test has opened. What one still records would take the positions of the next test. */
const windows: { recorder: { stop(): Promise<unknown> } }[] = []
afterEach(async () => {
  for (const { recorder } of windows.splice(0)) await recorder.stop()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const fixFrom = (secondsAgo: number, north = 0) => {
  const position = wgs84(24.4 + north / 111_195, 118.1)
  return fixFromPhone({ position, time: Date.now() - secondsAgo * 1000, accuracy: 5, speed: 2 })
}

async function sendFix({ gcj02: _, wgs84: position, timestamp: time, ...rest }: LocationFix) {
  await vi.waitFor(() => expect(send).toBeDefined())
  send!({ position, time, ...rest })
}

/** Opens the app in a new window. */
async function start() {
  vi.resetModules()
  const { openPreferences } = await import('../../store/preferences')
  await openPreferences(memoryStorage({ sync_device_id: 'this phone' }))
  const { popups } = await import('../../common/popups/toast')
  const { recording } = await import('./recording')
  windows.push(recording)
  return {
    recording,
    ...(await import('../trackStore')),
    ...(await import('../../store/recordOwner')),
    ...(await import('../../location/currentLocation')),
    said: () => popups.toast?.text,
  }
}

test('without a position nothing starts; one that is 19 s old will do', async () => {
  const { recording, currentLocation, said } = await start()
  measured = undefined
  for (const age of [21, -5]) {
    currentLocation.publish(fixFrom(age))
    await recording.start()
    expect([recording.session, said()]).toEqual([undefined, '定位失败，无法开始轨迹记录'])
  }
  currentLocation.publish(fixFrom(19))
  await recording.start()
  expect(recording.session).toMatchObject({ status: 'recording', folderId: 'folder_default_track' })
  expect(said()).toMatch(/^轨迹记录已开始：轨迹 .*\n只在前台$/)
})

test('two taps start one track, and one that has led nowhere is not kept', async () => {
  const { recording, listTracks, said } = await start()
  measured = fixFrom(0)
  await Promise.all([recording.start(), recording.start()])
  expect(listTracks()).toHaveLength(1)
  expect(await recording.finish()).toBeUndefined()
  expect([listTracks(), said()]).toEqual([[], '轨迹距离为 0，本次记录未保存'])
})

test('what was recorded for minutes stays, unless the user wants it gone', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const { recording, listTracks } = await start()
  for (const unwanted of [false, true]) {
    measured = fixFrom(0)
    await recording.start()
    vi.setSystemTime(Date.now() + 300_000)
    askQuestion.mockResolvedValueOnce(unwanted)
    expect(Boolean(await recording.finish())).toBe(!unwanted)
  }
  expect(listTracks()).toHaveLength(1)
})

test('the way behind a locked screen counts, however soon the user ends the track', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const { recording } = await start()
  measured = fixFrom(0)
  await recording.start()
  vi.setSystemTime(Date.now() + 600_000)
  measured = fixFrom(0, 780)
  expect((await recording.finish())?.distanceMeters).toBeCloseTo(780, -1)
})

test('a pause and an end count from the tap, though the phone is locked at once and wakes elsewhere', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const { recording, listTracks } = await start()
  askQuestion.mockResolvedValue(false)
  const wake = async () => {
    await vi.waitFor(() => expect(recording.session?.status).toBe('paused'))
    vi.setSystemTime(Date.now() + 1_500_000)
    return fixFrom(0, 6350)
  }
  for (const tap of [recording.pause, recording.finish]) {
    measured = fixFrom(0)
    await recording.start()
    vi.setSystemTime(Date.now() + 600_000)
    measured = wake()
    await tap()
    await recording.finish()
  }
  const still = { status: 'completed', pointCount: 1, activeDurationMs: expect.closeTo(600_000, -4) }
  expect(listTracks()).toMatchObject([still, still])
})

test('one window records at a time, and lets another once its track has ended', async () => {
  const [first, second] = [await start(), await start()]
  measured = fixFrom(3)
  await first.recording.start()
  await second.recording.start()
  expect([second.recording.session, second.said()]).toEqual([undefined, '另一个窗口正在记录轨迹'])
  await first.recording.finish()
  measured = fixFrom(1)
  await second.recording.start()
  expect(second.recording.session?.status).toBe('recording')
})

test('a track that one window ends comes back in no other, and goes on where its end cannot be stored', async () => {
  const [first, second] = [await start(), await start()]
  const windowClosed = new AbortController()
  second.recording.restoreTracks(windowClosed.signal).catch(() => undefined)
  measured = fixFrom(3)
  await first.recording.start()
  await vi.waitFor(() => expect(second.listTracks()).toHaveLength(1))

  const { put } = IDBObjectStore.prototype
  IDBObjectStore.prototype.put = () => {
    throw new DOMException('full', 'QuotaExceededError')
  }
  await first.recording.finish()
  IDBObjectStore.prototype.put = put
  await second.recording.start()
  expect([first.recording.session?.status, second.said()]).toEqual(['recording', '另一个窗口正在记录轨迹'])

  await first.recording.finish()
  measured = fixFrom(1)
  await second.recording.start()
  expect(second.said()).toMatch('轨迹记录已开始')
  expect(second.listTracks()).toHaveLength(1)
  windowClosed.abort()
})

test('after a restart the track goes on, however soon the user starts another', async () => {
  const before = await start()
  measured = fixFrom(4)
  await before.recording.start()
  const { id } = before.recording.session!
  vi.stubGlobal('navigator', { locks: browserLocks() })
  const { recording, listTracks } = await start()
  measured = fixFrom(0)
  await recording.start()
  expect([recording.session?.id, listTracks().length]).toEqual([id, 1])
})

test('a track that nobody ended has paused since the phone went out for the night', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const before = await start()
  measured = fixFrom(0)
  await before.recording.start()
  vi.setSystemTime(Date.now() + 9 * 3_600_000)
  vi.stubGlobal('navigator', { locks: browserLocks() })
  const { recording } = await start()
  measured = fixFrom(0)
  await recording.start()
  expect([recording.session?.status, recording.duration]).toEqual(['paused', 0])
})

test('without the permission the track pauses, and the user hears of it at once', async () => {
  const { recording, said } = await start()
  measured = fixFrom(0)
  await recording.start()
  refused = true
  await recording.pause()
  await recording.resume()
  await vi.waitFor(() => expect(said()).toBe('定位权限已关闭，轨迹记录已暂停'))
  expect(recording.session?.status).toBe('paused')
  refused = false
})

test('a track ends when another account signs in, and stays with its owner', async () => {
  const { recording, listTracks, loadTrackPoints, trackSessions, handRecordsTo } = await start()
  handRecordsTo('li')
  measured = fixFrom(4)
  await recording.start()
  await sendFix(fixFrom(0, 15))
  await vi.waitFor(() => expect(recording.session?.distanceMeters).toBeGreaterThan(10))

  handRecordsTo('wang')
  await trackSessions.load()
  expect([recording.session, listTracks()]).toEqual([undefined, []])
  handRecordsTo('li')
  await vi.waitFor(() => expect(listTracks()).toMatchObject([{ status: 'completed', pointCount: 2 }]))
  expect(await loadTrackPoints(listTracks()[0]!.id)).toHaveLength(2)
})

import 'fake-indexeddb/auto'
import { IDBFactory } from 'fake-indexeddb'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { hourMs, minuteMs } from '../../base/chinaTime'
import type { LocationFix } from '../../location/locationFix'
import { memoryStorage } from '../../store/storage'
import { type Leg, simulatedDay } from './simulatedDay.testing'

type Told = (location?: object, error?: unknown) => void

/** A phone on a trip. What its location plugin does on Android was read in the sources of that. */
class Pocket extends EventTarget {
  isAndroid = true
  /** Only the satellites know another time than the phone: now and then a position comes by Wi-Fi. */
  hearsWiFi = false
  hidden = false
  starts = 0
  private positions = 0
  private tell?: Told

  readonly plugin = {
    start: async (_: object, tell: Told) => {
      if (this.tell) return tell(undefined, { code: 'ALREADY_STARTED' })
      if (this.isAndroid && this.hidden)
        return tell(undefined, { code: 'FOREGROUND_SERVICE_START_NOT_ALLOWED' })
      this.starts++
      this.tell = tell
    },
    stop: async () => {
      this.tell = undefined
    },
  }

  /** Locks it, or wakes it. */
  look(inFront: boolean) {
    this.hidden = !inFront
    this.dispatchEvent(new Event('visibilitychange'))
  }

  measured({ wgs84: { lat, lng }, timestamp, accuracy, speed, heading }: LocationFix) {
    if (this.hidden && !this.isAndroid) return
    const place = { latitude: lat, longitude: lng, altitude: null }
    // The satellites' time, or that of the phone.
    const isByWiFi = !this.isAndroid || (this.hearsWiFi && this.positions++ % 10 === 5)
    const time = isByWiFi ? Date.now() : timestamp
    this.tell?.({ ...place, accuracy, speed, bearing: heading ?? null, time })
  }
}

let pocket: Pocket
vi.mock('@capacitor/core', async original => {
  const core = await original<typeof import('@capacitor/core')>()
  return { ...core, Capacitor: { ...core.Capacitor, isNativePlatform: () => pocket.isAndroid } }
})
vi.mock('@capgo/background-geolocation', () => ({
  BackgroundGeolocation: {
    start: (...given: [object, Told]) => pocket.plugin.start(...given),
    stop: () => pocket.plugin.stop(),
  },
}))
// A browser has no service of its own for a locked phone.
vi.mock('@capacitor/geolocation', () => ({
  Geolocation: {
    async watchPosition(options: object, tell: (position: object) => void) {
      await pocket.plugin.stop()
      await pocket.plugin.start(options, (location = {}) =>
        tell({ coords: location, timestamp: (location as { time?: number }).time }),
      )
      return 'watch'
    },
    clearWatch: () => pocket.plugin.stop(),
  },
}))
// An app that was ended hears no more of the next one.
vi.mock('../../location/locationService', () => ({ locationUpdates: () => () => {} }))
vi.mock('../../common/popups/dialogs', () => ({ askQuestion: async () => false }))
vi.mock('../../navigation/stack', () => ({ pageStack: { path: '/home' }, push: vi.fn() }))
vi.mock('./recordingPermissions', () => ({
  prepareRecording: async () => [],
  stabilityHint: async () => undefined,
  hasLostLocation: async () => false,
}))

beforeEach(() => {
  pocket = new Pocket()
  globalThis.indexedDB = new IDBFactory()
  vi.stubGlobal('document', pocket)
  vi.stubGlobal('navigator', {})
  const clocks = ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] as const
  vi.useFakeTimers({ toFake: ['Date', 'performance', ...clocks] })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** Plays a trip to the app. The satellites' time is the true one, whatever the phone's clock shows. */
async function trip(legs: readonly Leg[]) {
  const { fixes, distance } = simulatedDay(legs)
  const [first] = fixes as [LocationFix]
  const beganAt = first.timestamp!
  let truth = beganAt
  vi.setSystemTime(truth)
  const storage = memoryStorage({ clientId: 'phone' })
  const open = async () => {
    vi.resetModules()
    const { openPreferences } = await import('../../store/preferences')
    await openPreferences(storage)
    return (await import('./recording')).recording
  }
  let recording = await open()
  const stored = async () => {
    for (let step = 0; step < 4; step++) await new Promise(done => setImmediate(done))
    await recording.recorder.restore()
  }
  const pass = (minutes: number) => {
    const end = truth + minutes * minuteMs
    while (fixes[0] && fixes[0].timestamp! <= end) fixes.shift()
    vi.setSystemTime(Date.now() + end - truth)
    truth = end
  }
  return {
    get recording() {
      return recording
    },
    distance,
    stored,
    get truth() {
      return truth
    },
    /** Repeats the first position of the trip, as some phones do before they have measured again. */
    async tellOld() {
      pocket.measured(first)
      await vi.advanceTimersByTimeAsync(1000)
      truth += 1000
      await stored()
    },
    /** Until so many minutes of the trip are over. */
    async goOn(minutes: number) {
      const end = beganAt + minutes * minuteMs
      while (fixes[0] && fixes[0].timestamp! <= end) {
        const fix = fixes.shift()!
        await vi.advanceTimersByTimeAsync(fix.timestamp! - truth)
        truth = fix.timestamp!
        pocket.measured(fix)
        await stored()
      }
    },
    /** A browser stands still in a locked phone: nothing runs but the clock. */
    sleep(minutes: number) {
      pocket.look(false)
      pass(minutes)
      pocket.look(true)
    },
    /** The battery is empty. Then the phone is on again, and its clock wrong by so much. */
    async restart(minutes: number, wrong: number) {
      const now = Date.now()
      // This puts the clock back, too.
      vi.clearAllTimers()
      vi.setSystemTime(now)
      await pocket.plugin.stop()
      pass(minutes)
      vi.setSystemTime(Date.now() + wrong)
      recording = await open()
      void recording.restoreTracks(new AbortController().signal)
      await vi.waitFor(() => expect(recording.session).toBeDefined())
    },
  }
}

const boat = (...minutes: number[]): Leg[] =>
  minutes.map((length, index) => ({ minutes: length, speed: 6, bend: 0.5, hidden: index % 2 === 1 }))

test('a locked phone measures on, whatever hides the satellites', async () => {
  const { recording, goOn, distance } = await trip(boat(20, 1, 20, 4, 30))
  await recording.start()
  await vi.advanceTimersByTimeAsync(0)
  // Before the first position has come.
  pocket.look(false)
  expect(recording.session).toBeUndefined()
  await goOn(80)
  expect(recording.session!.distanceMeters / distance).toBeCloseTo(1, 2)
  pocket.look(true)
  expect(pocket.starts).toBe(1)
})

test('a start from the background is refused, and made up for as soon as the user looks', async () => {
  const { recording, goOn, distance } = await trip(boat(20))
  pocket.look(false)
  await recording.start()
  await goOn(5)
  expect([pocket.starts, recording.session]).toEqual([0, undefined])
  pocket.look(true)
  await goOn(20)
  expect(recording.session!.distanceMeters / distance).toBeCloseTo(15 / 20, 1)
})

test.each(['Android', 'browser'])('a clock that is set back changes nothing (%s)', async system => {
  pocket.isAndroid = system === 'Android'
  const { recording, goOn, distance } = await trip(boat(60))
  await recording.start()
  for (const [minutes, hours] of [
    [20, -1],
    [35, -9],
    [60, 0],
  ] as const) {
    await goOn(minutes)
    vi.setSystemTime(Date.now() + hours * hourMs)
  }
  await vi.advanceTimersByTimeAsync(1000)
  expect(recording.session!.distanceMeters / distance).toBeCloseTo(1, 2)
  expect(recording.duration / minuteMs).toBeCloseTo(60, 0)
  expect(recording.session!.activeDurationMs / minuteMs).toBeCloseTo(60, 0)
})

test('a clock that begins anew after the battery was empty changes nothing', async () => {
  const walk = await trip(boat(60))
  await walk.recording.start()
  await walk.goOn(20)
  await walk.restart(10, -70_000 * hourMs)
  await walk.goOn(60)
  const { session } = walk.recording
  expect(session!.distanceMeters / walk.distance).toBeCloseTo(1, 1)
  expect(session!.activeDurationMs / minuteMs).toBeCloseTo(60, 0)
})

test('a browser loses no way to its sleep, however soon its user ends the track', async () => {
  pocket.isAndroid = false
  const { recording, goOn, sleep, distance } = await trip(boat(90))
  await recording.start()
  await goOn(5)
  sleep(60)
  await goOn(66)
  sleep(23)
  const ended = recording.finish()
  await goOn(89.1)
  expect((await ended)!.distanceMeters / distance).toBeCloseTo(89 / 90, 1)
})

test.each([
  ['ten minutes fast', 10 * minuteMs],
  ['three hours fast', 3 * hourMs],
  ['three hours slow', -3 * hourMs],
])('a phone whose clock is %s loses no way', async (_, wrong) => {
  pocket.hearsWiFi = true
  const { recording, goOn, distance } = await trip([{ minutes: 60, speed: 6, bend: 4 }])
  vi.setSystemTime(Date.now() + wrong)
  await recording.start()
  await goOn(60)
  const { session } = recording
  expect(session!.distanceMeters / distance).toBeCloseTo(1, 1)
  expect(session!.activeDurationMs / minuteMs).toBeCloseTo(60, 0)
})

test('an old position that comes first after the app was ended dates nothing', async () => {
  const walk = await trip(boat(60, 200, 60))
  await walk.recording.start()
  await walk.goOn(30)
  await walk.restart(235, 0)
  await walk.tellOld()
  await walk.goOn(300)
  const { points } = walk.recording.recorder
  expect((points.at(-1)!.sampledAt - walk.truth) / minuteMs).toBeCloseTo(0, 0)
})

/*
 * Checks when FixSource starts a measurement anew and when it reports silence. The platform
 * modules are mocked, so each call of followInBackground counts as one start, and the tests call
 * the callbacks handed to it to play the part of the phone. Fake timers move the one-second repair
 * check forward.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { wgs84 } from '../../base/coordinates'
import { locationUpdates } from '../../location/locationService'
import { followInBackground } from '../../platform/backgroundLocation'

let isBrowser = false
vi.mock('../../platform/backgroundLocation', () => ({
  followInBackground: vi.fn(),
  keepScreenOn: () => () => {},
  // A getter, as FixSource works out its patience while it loads and must find the value that
  // aSource has just set.
  get measuresInBackground() {
    return !isBrowser
  },
}))
vi.mock('../../location/locationService', () => ({ locationUpdates: vi.fn(() => () => {}) }))

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('document', Object.assign(new EventTarget(), { hidden: false }))
  // The reset clears the calls, so starts() counts from zero in each test; the returned async
  // function serves as the stop that FixSource awaits.
  vi.mocked(followInBackground)
    .mockReset()
    .mockReturnValue(async () => {})
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  isBrowser = false
})

/** A running source. */
async function aSource(kind = 'phone') {
  isBrowser = kind === 'browser'
  // Without a fresh import the patience of the first kind tested would stay in force.
  vi.resetModules()
  const { FixSource } = await import('./FixSource')
  const source = new FixSource(
    () => {},
    () => ({ title: '', message: '' }),
  )
  const stop = source.follow()
  const wait = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)
  // The start goes through a queue and awaits the end of the former measurement, so
  // followInBackground is called only after pending promises have run.
  await wait(0)
  return { source, stop, wait }
}

const starts = () => vi.mocked(followInBackground).mock.calls.length
const lastStart = () => vi.mocked(followInBackground).mock.calls.at(-1)!
const tell = () => lastStart()[1]({ position: wgs84(24, 118), time: Date.now() })

test.each([
  ['browser', 18, 45],
  // It asks its satellites by itself after a minute.
  ['phone', 120, 120],
])(
  'a %s that has fallen silent is asked anew after %i s, and again after %i s',
  async (kind, first, next) => {
    const { wait, stop } = await aSource(kind)
    const startsAfter = async (seconds: number) => {
      await wait(seconds)
      return starts()
    }
    // A browser is started again at 18 s, but the pause after a repair puts off the next one to 63
    // s. For a phone the patience of 120 s outlasts that pause, so it alone decides.
    expect([await startsAfter(first - 1), await startsAfter(1.5)]).toEqual([1, 2])
    expect([await startsAfter(next - 2), await startsAfter(2)]).toEqual([2, 3])
    stop()
    expect(await startsAfter(1000)).toBe(3)
  },
)

test('nothing ends the service of a phone in the background', async () => {
  const { wait } = await aSource()
  vi.stubGlobal('document', Object.assign(document, { hidden: true }))
  await wait(3600)
  expect(starts()).toBe(1)
})

test.each([
  ['phone', [false, true, true]],
  // It says nothing at rest, but it answers when it is asked anew.
  ['browser', [false, false, true]],
])('a %s that no longer tells its place has no signal', async (kind, silent) => {
  const { source, wait } = await aSource(kind)
  tell()
  const states = []
  // The steps add up to 17, 19 and 37 s. The browser is asked anew at 18 s, and only from then
  // does its silence count: 19 s at the last look.
  for (const seconds of [17, 2, 18]) {
    await wait(seconds)
    states.push(source.isSilent)
  }
  expect(states).toEqual(silent)
  tell()
  expect(source.isSilent).toBe(false)
})

test('where the service does not start, the app measures by itself until it does', async () => {
  const { wait } = await aSource()
  lastStart()[2](new Error('FOREGROUND_SERVICE_START_NOT_ALLOWED'))
  expect(locationUpdates).toHaveBeenCalledOnce()
  await wait(1)
  expect(starts()).toBe(2)
})

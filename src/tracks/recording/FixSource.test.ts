import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { wgs84 } from '../../base/coordinates'
import { locationUpdates } from '../../location/locationService'
import { followInBackground } from '../../platform/backgroundLocation'
import { FixSource, intervalFor } from './FixSource'

let isBrowser = false
vi.mock('../../platform/backgroundLocation', () => ({
  followInBackground: vi.fn(),
  get measuresInBackground() {
    return !isBrowser
  },
}))
vi.mock('../../location/locationService', () => ({ locationUpdates: vi.fn() }))

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('document', { hidden: false })
  vi.mocked(followInBackground)
    .mockReset()
    .mockReturnValue(async () => {})
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const aSource = (take = () => {}) => new FixSource(take, () => ({ title: '', message: '' }))
const starts = () => vi.mocked(followInBackground).mock.calls.length

test('a silent source is started anew after 18 s, and not again within 45 s', async () => {
  const source = aSource()
  await source.start()
  const repairedAfter = async (seconds: number) => {
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    return source.repair()
  }
  expect(await repairedAfter(17.9)).toBe(false)
  expect(await repairedAfter(0.1)).toBe(true)
  expect(starts()).toBe(2)
  expect(await repairedAfter(44.9)).toBe(false)
  expect(await repairedAfter(0.1)).toBe(true)
  await source.stop()
  expect(await repairedAfter(100)).toBe(false)
})

test.each([
  ['phone', [false, true, true]],
  // It says nothing at rest, but it answers when it is asked anew.
  ['browser', [false, false, true]],
])('a %s that no longer tells its place has no signal', async (kind, silent) => {
  isBrowser = kind === 'browser'
  const source = aSource()
  await source.start()
  const tell = () => {
    const [, measured] = vi.mocked(followInBackground).mock.calls.at(-1)!
    measured({ position: wgs84(24, 118), time: Date.now(), accuracy: 5 })
  }
  tell()
  const states = []
  for (const seconds of [17, 1, 18]) {
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    states.push(source.isSilent(Date.now()))
    await source.repair()
  }
  expect(states).toEqual(silent)
  tell()
  expect(source.isSilent(Date.now())).toBe(false)
  isBrowser = false
})

test('where the service does not start, the app measures by itself', async () => {
  const source = aSource()
  await source.start()
  const [, , failed] = vi.mocked(followInBackground).mock.calls[0]!
  failed(new Error('FOREGROUND_SERVICE_START_NOT_ALLOWED'))
  expect(locationUpdates).toHaveBeenCalledOnce()
})

test('another speed changes the pace, but only in front and not at once', async () => {
  const source = aSource()
  await source.start({ accuracy: 5, speed: 1 } as never)
  const drive = async () => {
    const [, measured] = vi.mocked(followInBackground).mock.calls.at(-1)!
    measured({ position: wgs84(24, 118), time: Date.now(), accuracy: 5, speed: 12 })
    await vi.advanceTimersByTimeAsync(0)
    return vi.mocked(followInBackground).mock.calls.at(-1)![0].interval
  }
  expect(await drive()).toBe(2400)
  await vi.advanceTimersByTimeAsync(12_000)
  vi.stubGlobal('document', { hidden: true })
  expect(await drive()).toBe(2400)
  vi.stubGlobal('document', { hidden: false })
  expect(await drive()).toBe(1400)
})

test.each([
  [36, 0, 3200],
  [36.1, 0, 2200],
  [undefined, 9, 2200],
  [5, 6, 1400],
  [5, 2, 1800],
  [5, 0.8, 2400],
])('accuracy %s and speed %s: every %s ms', (accuracy, speed, interval) =>
  expect(intervalFor({ accuracy, speed })).toBe(interval),
)

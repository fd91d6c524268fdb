/*
 * Checks which clock trueNow and serverNow follow when phone, server, satellites and the last
 * run's stored difference disagree. A run of the app is imitated by loading the modules afresh,
 * while the storage handed from one start to the next carries over what was learned. Date alone is
 * faked, so promises and imports proceed normally.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dayMs, hourMs } from '../base/chinaTime'
import { memoryStorage, type TextStorage } from '../store/storage'

/**
 * Whole seconds, because toUTCString drops milliseconds and the results are compared exactly.
 */
const truth = Date.parse('2026-08-10T20:00:00+08:00')
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(() => void vi.useRealTimers())

/** The app starts anew on a phone whose clock is `off` by so much. */
async function start(time: number, off: number, storage: TextStorage) {
  // Forgets the difference that serverClock holds in its module variables; without this a second
  // start would still know the first one's answer.
  vi.resetModules()
  vi.setSystemTime(time + off)
  const { openPreferences } = await import('../store/preferences')
  await openPreferences(storage)
  const clock = await import('./serverClock')
  clock.rememberServerTime()
  return clock
}

test('a server whose clock is three hours ahead changes nothing that a phone shows, and gets its own time', async () => {
  const storage = memoryStorage()
  const clock = await start(truth, 0, storage)
  clock.learnServerTime(new Date(truth + 3 * hourMs).toUTCString(), 0)
  // Three hours are less than a day, so trueNow stays with the phone while serverNow adds them.
  expect([clock.trueNow(), clock.serverNow()]).toEqual([truth, truth + 3 * hourMs])
  expect((await start(truth + hourMs, 0, storage)).trueNow()).toBe(truth + hourMs)
})

test.each([
  ['months behind', -150 * dayMs],
  ['months ahead', 150 * dayMs],
  ['right', 0],
])('a phone that is %s knows the day without a network, also once its clock is set right', async (_, off) => {
  const storage = memoryStorage()
  const evening = await start(truth, off, storage)
  evening.learnServerTime(new Date(truth).toUTCString(), 0)
  const morning = truth + 10 * hourMs
  // At 150 days behind, the stored moment lies 10 hours back with the old difference but in the
  // future without it, so the difference still holds. With the clock set right it lies 10 hours
  // back without it, and the difference is dropped.
  expect((await start(morning, off, storage)).trueNow()).toBe(morning)
  expect((await start(morning, 0, storage)).trueNow()).toBe(morning)
})

test('the satellites know the day on a phone whose battery was empty, also if it went on from there', async () => {
  const storage = memoryStorage()
  const evening = await start(truth, 0, storage)
  evening.learnServerTime(new Date(truth).toUTCString(), 0)
  const morning = truth + 34 * hourMs
  const trueNow = async (off: number, satellites: number) => {
    const clock = await start(morning, off, storage)
    // Imported after start, since resetModules would otherwise leave this a different instance
    // from the one serverClock reads.
    const { hearSatellites } = await import('../platform/positionTimes')
    hearSatellites(morning + satellites)
    return clock.trueNow()
  }
  expect(await trueNow(-20_000 * dayMs, 0)).toBe(morning)
  expect(await trueNow(-34 * hourMs, 0)).toBe(morning)
  // An old position, or a receiver that counts the weeks anew.
  expect(await trueNow(0, -2 * dayMs)).toBe(morning)
})

test('a clock that is set right needs no satellites any more', async () => {
  const clock = await start(truth, -20_000 * dayMs, memoryStorage())
  const { hearSatellites } = await import('../platform/positionTimes')
  hearSatellites(truth)
  vi.setSystemTime(truth + hourMs)
  expect(clock.trueNow()).toBe(truth + hourMs)
})

test('a phone that went on from where it stopped knows the day as soon as the server answers', async () => {
  const storage = memoryStorage()
  const evening = await start(truth, 0, storage)
  evening.learnServerTime(new Date(truth).toUTCString(), 0)
  const later = truth + 35 * dayMs
  // The phone reads one hour after the evening. The answer puts it 34 days and 23 hours behind,
  // more than the day up to which trueNow trusts the phone.
  const clock = await start(later, -35 * dayMs + hourMs, storage)
  clock.learnServerTime(new Date(later).toUTCString(), 0)
  expect(clock.trueNow()).toBe(later)
})

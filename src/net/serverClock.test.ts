import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dayMs, hourMs } from '../base/chinaTime'
import { memoryStorage, type TextStorage } from '../store/storage'

const truth = Date.parse('2026-08-10T20:00:00+08:00')
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(() => void vi.useRealTimers())

/** The app starts anew on a phone whose clock is `off` by so much. */
async function start(time: number, off: number, storage: TextStorage) {
  vi.resetModules()
  vi.setSystemTime(time + off)
  const { openPreferences } = await import('../store/preferences')
  await openPreferences(storage)
  const clock = await import('./serverClock')
  clock.rememberServerTime()
  return clock
}

test.each([
  ['months behind', -150 * dayMs],
  ['months ahead', 150 * dayMs],
  ['right', 0],
])('a phone that is %s knows the day without a network, also once its clock is set right', async (_, off) => {
  const storage = memoryStorage()
  const evening = await start(truth, off, storage)
  evening.learnServerTime(new Date(truth).toUTCString(), 0)
  const morning = truth + 10 * hourMs
  expect((await start(morning, off, storage)).serverNow()).toBe(morning)
  expect((await start(morning, 0, storage)).serverNow()).toBe(morning)
})

/*
 * Checks that `findStartCenter` still delivers a position when the network came back too early to
 * be noticed. Each call of `findStartPosition` waits in `questions` until the test answers it, so
 * the test sets the order of events, with fake timers for the waiting.
 */
import { expect, test, vi } from 'vitest'
import { gcj02 } from '../base/coordinates'
import { PageLife } from '../common/PageLife'
import type { LocationFix } from '../location/locationFix'
import { learnReach } from '../net/networkReturn'
import { openPreferences } from '../store/preferences'
import { memoryStorage } from '../store/storage'
import { findStartCenter } from './findStartCenter'

/**
 * Hoisted because `vi.mock` is moved above the imports and its factory uses this list.
 */
const questions = vi.hoisted(() => [] as ((fix?: LocationFix) => void)[])
vi.mock('../location/startPosition', () => ({
  findStartPosition: () => new Promise(resolve => questions.push(resolve)),
}))

test('the map goes to the user though the network returned while a question from before still waited', async () => {
  vi.useFakeTimers()
  await openPreferences(memoryStorage())
  const life = new PageLife()
  const corrected = vi.fn()
  const center = findStartCenter(life, corrected)
  learnReach(false)
  // Longer than the 2500 ms of patience, so the map opens without a center while the first
  // question is still waiting.
  await vi.advanceTimersByTimeAsync(5000)
  expect(await center).toBeUndefined()
  learnReach(true)
  await vi.advanceTimersByTimeAsync(5000)
  // The first question ends without a fix. The network is back already, so the next question must
  // come without another return.
  questions[0]?.()
  await vi.advanceTimersByTimeAsync(0)
  const home = gcj02(24.45, 118.08)
  questions[1]?.({ gcj02: home } as LocationFix)
  await vi.advanceTimersByTimeAsync(0)
  expect(corrected).toHaveBeenCalledExactlyOnceWith(home)
  life.end()
  vi.useRealTimers()
})

/*
 * Runs keepTrying on fake time with work that keeps failing, and compares the gaps between tries.
 * A report from learnReach then cuts the running pause short, and an abort ends the loop.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { keepTrying } from './keepTrying'
import { learnReach } from './networkReturn'

vi.mock('../platform/appState', () => ({ onAppState: () => () => undefined }))
afterEach(() => vi.useRealTimers())

test('a server that stays away is asked ever less often, and at once when another call has reached it', async () => {
  vi.useFakeTimers()
  vi.spyOn(Math, 'random').mockReturnValue(0.5)
  const tries: number[] = []
  const work = async () => {
    tries.push(Date.now())
    throw new Error('away')
  }
  const life = new AbortController()
  const ended = keepTrying(work, () => true, life.signal).catch(String)
  await vi.advanceTimersByTimeAsync(1_200_000)
  const pauses = tries.slice(1).map((time, index) => (time - tries[index]!) / 1000)
  // Ten tries: these nine pauses add up to 981 seconds, and the next try would come at 1281, after
  // the 1200 that have passed.
  expect(pauses).toEqual([3, 6, 12, 24, 48, 96, 192, 300, 300])

  learnReach(false)
  learnReach(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(tries).toHaveLength(pauses.length + 2)
  life.abort()
  expect(await ended).toMatch('AbortError')
})

/*
 * Runs one `PageLife` on a fake clock and checks which timers still fire once it has ended.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { PageLife } from './PageLife'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('the timers of a page end with it', () => {
  const life = new PageLife()
  const done: string[] = []
  life.after(1000, () => done.push('soon'))
  life.after(3000, () => done.push('late'))
  life.every(2000, () => done.push('again'))
  vi.advanceTimersByTime(2000)
  life.end()
  life.after(1000, () => done.push('after the end'))
  // Without the end, the 3000 ms timer and the repeat at 4000 ms would fire here.
  vi.advanceTimersByTime(10_000)
  expect(done).toEqual(['soon', 'again'])
})

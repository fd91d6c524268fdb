/*
 * Checks with fake timers that `regularly` goes on after a throw and after a rejected promise,
 * until it is stopped.
 */
import { expect, test, vi } from 'vitest'
import { regularly } from './regularly'

test('work that fails, at once or later, is told in the log and tried again', async () => {
  vi.useFakeTimers()
  const tell = vi.spyOn(console, 'error').mockImplementation(() => {})
  const damaged = new Error('database disk image is malformed')
  const work = vi.fn().mockImplementationOnce(() => {
    throw damaged
  })
  work.mockRejectedValueOnce(damaged)
  const stop = regularly(1000, work)
  await vi.advanceTimersByTimeAsync(3000)
  stop()
  await vi.advanceTimersByTimeAsync(3000)
  // Work ran at 1000, 2000 and 3000 ms; the first two runs failed.
  expect([work, tell].map(each => each.mock.calls.length)).toEqual([3, 2])
  vi.useRealTimers()
})

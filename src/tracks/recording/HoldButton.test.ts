import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Hold } from './HoldButton'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a press of 1.2 seconds ends the recording once, a shorter one does nothing', async () => {
  const end = vi.fn(async () => {})
  const hold = new Hold(end)
  hold.press()
  await vi.advanceTimersByTimeAsync(1100)
  expect(hold.progress).toBeGreaterThan(0.8)
  hold.letGo()
  await vi.advanceTimersByTimeAsync(1000)
  expect([hold.progress, end.mock.calls.length]).toEqual([0, 0])

  hold.press()
  await vi.advanceTimersByTimeAsync(5000)
  expect([hold.progress, end.mock.calls.length]).toEqual([0, 1])
})

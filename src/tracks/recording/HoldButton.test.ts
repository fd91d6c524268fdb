/*
 * Tests Hold without its button: time is faked for the long press, and the stamps given to press
 * and click tell a touch from a key.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Hold } from './HoldButton'

const askQuestion = vi.hoisted(() => vi.fn<() => Promise<boolean>>())
vi.mock('../../common/popups/dialogs', () => ({ askQuestion }))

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
  // Progress is back at 0 because the handler has already resolved.
  expect([hold.progress, end.mock.calls.length]).toEqual([0, 1])
})

test('whoever presses it without a finger is asked, and a short touch does nothing', async () => {
  const end = vi.fn(async () => {})
  const hold = new Hold(end)
  hold.press(5000)
  hold.letGo()
  // 80 ms after the press, so it counts as a touch.
  await hold.click(5080)
  expect(askQuestion).not.toHaveBeenCalled()
  for (const answer of [false, true]) {
    askQuestion.mockResolvedValueOnce(answer)
    // No press came before, so the time since it is minus infinity and the question is asked.
    await hold.click(9000)
  }
  expect(end).toHaveBeenCalledOnce()
})

/*
 * Runs `whenInSight` against a fake observer, whose callback the test keeps and calls with batches
 * of its own.
 */
import { expect, test, vi } from 'vitest'
import { whenInSight } from './LongList'

test('a busy phone that tells of coming and leaving at once is taken by its last word', () => {
  let tell = (_: { isIntersecting: boolean }[]) => {}
  class Sight {
    constructor(told: typeof tell) {
      tell = told
    }
    observe() {}
    disconnect() {}
  }
  vi.stubGlobal('IntersectionObserver', Sight)
  const reached = vi.fn()
  whenInSight(reached)({} as HTMLElement)
  tell([{ isIntersecting: true }, { isIntersecting: false }])
  expect(reached).not.toHaveBeenCalled()
  // Judged by its first change, this batch would not count, and the one before would have.
  tell([{ isIntersecting: false }, { isIntersecting: true }])
  expect(reached).toHaveBeenCalledOnce()
})

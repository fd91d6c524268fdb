/*
 * Checks with fake timers that an autorun showing a relative time runs again without any change to
 * its input.
 */
import { autorun } from 'mobx'
import { expect, test, vi } from 'vitest'
import { formatRelativeTime } from './timeAgo'

test('刚刚 grows old while somebody looks, and after a rest of the phone at once', () => {
  vi.useFakeTimers()
  const phone = Object.assign(new EventTarget(), { hidden: false })
  vi.stubGlobal('document', phone)
  const written = Date.now() / 1000
  const shown: string[] = []
  const lookAway = autorun(() => shown.push(formatRelativeTime(written)))
  vi.advanceTimersByTime(2 * 60_000)
  // This moves the clock but fires no timer, so the fourth text can come only from the event.
  vi.setSystemTime(Date.now() + 3 * 3_600_000)
  phone.dispatchEvent(new Event('visibilitychange'))
  expect(shown).toEqual(['刚刚', '1分钟前', '2分钟前', '3小时前'])
  lookAway()
  expect(vi.getTimerCount()).toBe(0)
  vi.useRealTimers()
})

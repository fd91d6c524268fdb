/*
 * Checks how times and figures are turned into text, with the present passed in so that the
 * results don't depend on the day the tests run.
 */
import { describe, expect, test } from 'vitest'
import { formatDateText, formatNumberOrDash } from './format'
import { formatMessageTime, formatRelativeTime } from './timeAgo'

const now = new Date('2026-05-20T12:00:00+08:00').getTime()
const ago = (seconds: number) => now / 1000 - seconds
/** By the phone's clock, in seconds. */
const noon = (year: number, month: number, day: number) => new Date(year, month - 1, day, 12).getTime() / 1000
const today = noon(2026, 5, 20)
const [minute, hour, day] = [60, 3600, 86400]

describe('times', () => {
  test.each([
    [0, '--'],
    [today + 90, '刚刚'],
    [today - 30, '刚刚'],
    [today - hour + 1, '59分钟前'],
    [noon(2026, 5, 19) + hour, '23小时前'],
    [noon(2026, 5, 19) - 11 * hour, '昨天'],
    [noon(2026, 5, 18) + 11 * hour, '5月18日'],
    [noon(2025, 11, 1), '2025年11月1日'],
  ])('of a message at %d: %s', (seconds, shown) =>
    expect(formatMessageTime(seconds, today * 1000)).toBe(shown),
  )

  // Numbers are seconds, while the present is in milliseconds. A date-time without a zone counts
  // as China's, so 09:00 and 01:00Z are the same moment, three hours before noon.
  test.each([
    [null, ''],
    ['昨天', ''],
    [ago(59), '刚刚'],
    [ago(minute), '1分钟前'],
    [ago(7 * day - hour), '6天前'],
    [ago(7 * day), '05-13'],
    ['2025-03-05', '2025-03-05'],
    ['2026-05-20 09:00:00', '3小时前'],
    ['2026-05-20T01:00:00Z', '3小时前'],
  ])('of a review at %j: %j', (value, shown) => expect(formatRelativeTime(value, now)).toBe(shown))

  // Slashes become dashes before a date is read; a text with neither is taken as seconds, and one
  // that is no number comes back unchanged.
  test.each([
    ['2024/03/05', 'yyyy-MM-dd', '2024-03-05'],
    [String(noon(2024, 5, 20)), 'M月d日 HH:mm', '5月20日 12:00'],
    ['不详', 'yyyy', '不详'],
  ])('%s as %s: %s', (value, pattern, shown) => expect(formatDateText(value, pattern)).toBe(shown))
})

test('figures that are missing show a dash, never 0', () => {
  expect([formatNumberOrDash(2), formatNumberOrDash(2, 0), formatNumberOrDash(null)]).toEqual([
    '2.00',
    '2',
    '--',
  ])
})

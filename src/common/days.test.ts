/*
 * Checks the day functions against fixed moments in China's time while the phone's zone and the
 * server's clock vary around them. The zone comes from process.env.TZ and the true time from
 * learnServerTime; both are state of the whole process, which later tests would inherit.
 */
import { afterEach, expect, test } from 'vitest'
import { clockOf, dayMs, dayOf, hourOf } from '../base/chinaTime'
import { learnServerTime, trueNow } from '../net/serverClock'
import {
  addDays,
  atClock,
  calendarDate,
  dateOnly,
  dayFromKey,
  formatDay,
  relativeDayLabel,
  withYear,
} from './days'
import { readTime } from './format'

const home = process.env.TZ
afterEach(() => {
  process.env.TZ = home
})

test.each(['Asia/Shanghai', 'Asia/Tokyo', 'Europe/London', 'America/New_York', 'Pacific/Kiritimati'])(
  'with a phone in %s, days and hours are China’s',
  zone => {
    process.env.TZ = zone
    // Proves that the new zone took effect: of the five, only Shanghai is 480 minutes ahead of UTC
    // at the epoch.
    expect(new Date(0).getTimezoneOffset() === -480).toBe(zone === 'Asia/Shanghai')
    const lateEvening = new Date('2026-12-31T23:50:00+08:00')
    const midnight = new Date('2026-12-31T00:00:00+08:00')
    expect([dayOf(lateEvening), clockOf(lateEvening), hourOf(midnight)]).toEqual(['2026-12-31', '23:50', 0])
    expect([dateOnly(lateEvening), dayFromKey('2026-12-31')]).toEqual([midnight, midnight])
    expect(dayOf(addDays(lateEvening, 1))).toBe('2027-01-01')
    expect(calendarDate(lateEvening)).toEqual({ year: 2026, month: 11, day: 31 })
    expect(formatDay(lateEvening, 'M月d日 HH:mm')).toBe('12月31日 23:50')
    expect(atClock('23:50', midnight)).toEqual(lateEvening)
    expect(readTime('2026-12-31 23:50:00')).toEqual(lateEvening)
    // The labels run from Wednesday over the year's end; 2 January 2027, two days after the
    // Thursday, has no near name and shows its weekday, Saturday.
    const names = [-1, 0, 1, 2].map(days => relativeDayLabel(addDays(midnight, days), lateEvening))
    expect(names).toEqual(['昨', '今', '明', '周六'])
  },
)

test('a day that the calendar does not have is none', () => {
  expect(['2026-02-30', '2026-2-3', '', 'null'].map(dayFromKey)).toEqual(Array(4).fill(undefined))
})

test('today is the true one on a phone whose clock is a year ahead', () => {
  const today = new Date(Date.now() - 365 * dayMs)
  learnServerTime(today.toUTCString(), 0)
  expect(dayOf(trueNow())).toBe(dayOf(today))
  learnServerTime(new Date().toUTCString(), 0)
})

test('a moment of another half-year has its year', () => {
  const now = trueNow()
  // Ages of 1 and 182 days lie under the limit of 183, 184 lies over it, and two days ahead is
  // beyond the one day allowed for the future.
  const patterns = [now - dayMs, now - 182 * dayMs, now - 184 * dayMs, now + 2 * dayMs].map(time =>
    withYear(new Date(time), 'M月d日 HH:mm'),
  )
  expect(patterns).toEqual(['M月d日 HH:mm', 'M月d日 HH:mm', 'yyyy年M月d日 HH:mm', 'yyyy年M月d日 HH:mm'])
})

/*
 * Checks the moon calculations against fixed figures for Shanghai, then against rules that must
 * hold over a whole year of days. The later tests cover what moonDayOf adds to the bare rise and
 * set: borrowed times, transits, and fields left out without a place or where the moon doesn't
 * set. The last test drives the page's model with fake timers across midnight and on through
 * several days.
 */
import { describe, expect, test, vi } from 'vitest'
import { dayMs, minuteMs } from '../../base/chinaTime'
import { gcj02 } from '../../base/coordinates'
import { addDays, calendarDate, clockText, formatDay, isSameDay } from '../../common/days'
import { PageLife } from '../../common/PageLife'
import { MoonModel } from './MoonModel'
import { moonDayOf, moonPhaseName, moonPhaseTip } from './moonDay'
import { compassPointName, moonTimes } from './moonEphemeris'

const shanghai = gcj02(31.23, 121.47)
/**
 * The explicit offset makes this the same instant on every machine; without it the string would be
 * read in the machine's own time zone.
 */
const midnight = (day: string) => new Date(`${day}T00:00:00+08:00`)

describe('the moon over Shanghai at midnight', () => {
  // Two rows near full and new moon, then one day without a set and one without a rise. Columns
  // follow the parameters below.
  test.each([
    ['2024-06-22', 0.9965, 29.47, 186.5, 381_571, '19:38', '04:28'],
    ['2024-07-06', 0.0029, -30.99, 3.7, 385_921, '04:42', '19:39'],
    ['2024-06-14', 0.4489, -0.91, 278.6, 403_560, '11:48', '--:--'],
    ['2024-06-29', 0.5294, 3.71, 91.5, 369_694, '--:--', '12:15'],
  ])('on %s', (day, fraction, altitude, azimuth, distance, rise, set) => {
    // With no third argument the moment is the date itself, so altitude, azimuth and distance are
    // those of midnight.
    const moon = moonDayOf(midnight(day), shanghai)
    // Asked directly, because moonDayOf would fill a missing time from a neighbouring day and the
    // '--:--' would not show.
    const times = moonTimes(midnight(day), shanghai)
    expect(moon.fraction).toBeCloseTo(fraction, 4)
    expect(moon.altitude).toBeCloseTo(altitude, 2)
    expect(moon.azimuth).toBeCloseTo(azimuth, 1)
    expect(moon.distanceKm).toBeCloseTo(distance, 0)
    expect([clockText(times.rise), clockText(times.set)]).toEqual([rise, set])
  })
})

test('the compass names sectors, not points', () => {
  // Each bound belongs to the sector that begins there: 111.9 is still 东, 112 already 东南. From 337
  // on no bound is larger, so the fallback gives 北, and -10 is wrapped first.
  const names = [22, 111.9, 112, 336.9, 337, 360, -10].map(compassPointName)
  expect(names).toEqual(['东北', '东', '东南', '西北', '北', '北', '北'])
})

describe('the phases of 2027', () => {
  const days = Array.from({ length: 365 }, (_, i) => addDays(midnight('2027-01-01'), i))
  const names = days.map(moonPhaseName)
  // Works by position: names[i] is the name of days[i].
  const daysOf = (name: string) => days.filter((_, i) => names[i] === name).map(day => formatDay(day, 'M.d'))

  // A half moon is named only on the day during which the quarter changes, so both lists are
  // exact. Days beside a full moon share its name when at least 0.99 is lit, so that list need
  // only contain the two dates.
  test('give each quarter the day in China on which it falls', () => {
    expect(daysOf('上弦月').join(' ')).toBe('1.16 2.14 3.16 4.14 5.13 6.11 7.11 8.9 9.8 10.7 11.6 12.6')
    expect(daysOf('下弦月').join(' ')).toBe('1.29 2.28 3.30 4.29 5.28 6.27 7.27 8.25 9.23 10.23 11.21 12.20')
    // A minute before midnight on 18 July, eight minutes after it on 14 December.
    expect(daysOf('满月')).toEqual(expect.arrayContaining(['7.18', '12.14']))
  })

  test('follow one another in the sky’s order, each with its advice', () => {
    const order = ['新月', '眉月', '上弦月', '盈凸月', '满月', '亏凸月', '下弦月', '残月']
    // Because of slice(1), names[i] is the day before name. Adding 8 keeps the step from 残月 to 新月
    // positive: (0 - 7 + 8) % 8 = 1, while a step backwards would give 7.
    const steps = names.slice(1).map((name, i) => (order.indexOf(name) - order.indexOf(names[i]!) + 8) % 8)
    expect(new Set(steps)).toEqual(new Set([0, 1]))
    // 残月 has no entry of its own in the tips and gets the fallback text.
    for (const name of order) expect(moonPhaseTip(name)).toMatch(/。$/)
  })
})

describe('the day of the moon', () => {
  test('has its transit when the moon stands highest that day, or once a month soon after it', () => {
    const place = gcj02(24.45, 118.07)
    // The filter both checks each day and keeps those whose transit falls on another day.
    const later = Array.from({ length: 366 }, (_, i) => addDays(midnight('2024-01-01'), i)).filter(date => {
      const transit = moonDayOf(date, place).upperTransit!
      // The third argument moves only the altitude to another moment; the transit itself depends
      // on the date.
      const [before, highest, after] = [-60, 0, 60].map(
        minutes => moonDayOf(date, place, new Date(transit.getTime() + minutes * minuteMs)).altitude,
      )
      expect(highest, formatDay(transit, 'M.d HH:mm')).toBeGreaterThan(Math.max(before!, after!))
      expect(transit.getTime() - date.getTime()).toBeGreaterThanOrEqual(0)
      // The moon comes about 50 minutes later each day, so a transit pushed past midnight still
      // lies within 25 hours of the day's start.
      expect(transit.getTime() - date.getTime()).toBeLessThan(dayMs + 60 * minuteMs)
      return !isSameDay(transit, date)
    })
    // One such day in a lunar month of about 29.5 days makes 12.4 in 366 days, hence 13 at most.
    expect(later.length).toBeLessThanOrEqual(13)
  })

  test('borrows a missing rise from the day before and a missing set from the day after', () => {
    // The moon sets at 12:15 this day without having risen in it, so the rise is that of the 28th.
    const noRise = moonDayOf(midnight('2024-06-29'), shanghai)
    expect([calendarDate(noRise.rise!).day, noRise.riseOnPreviousDay, noRise.setOnNextDay]).toEqual([
      28,
      true,
      false,
    ])
    // Here it rises at 11:48 and the set is found on the 15th.
    const noSet = moonDayOf(midnight('2024-06-14'), shanghai)
    expect([calendarDate(noSet.set!).day, noSet.riseOnPreviousDay, noSet.setOnNextDay]).toEqual([
      15,
      false,
      true,
    ])
  })

  test('is told without a place as far as it can be', () => {
    const day = moonDayOf(midnight('2024-06-22'))
    expect(day).toMatchObject({ phaseName: '满月', age: 16 })
    expect([day.altitude, day.distanceKm, day.rise, day.upperTransit]).toEqual(Array(4).fill(undefined))
  })

  test('has no transit where the moon does not set', () => {
    // With neither a rise nor a set on the day itself nothing is borrowed, and without a rise
    // followed by a set there is no midpoint to call a transit.
    const polar = moonDayOf(midnight('2024-06-08'), gcj02(80, 120))
    expect([polar.rise, polar.set, polar.upperTransit]).toEqual([undefined, undefined, undefined])
  })
})

test('the page offers yesterday to five days ahead, and goes on with the new day at midnight', () => {
  // The clock is faked before the model is built, so that the model starts half a minute before
  // midnight.
  vi.useFakeTimers({ now: new Date('2026-03-01T23:59:30+08:00') })
  const model = new MoonModel(new PageLife())
  const offered = () => model.days.map(day => calendarDate(day).day)
  expect(offered()).toEqual([28, 1, 2, 3, 4, 5, 6])
  expect(model.selectedIndex).toBe(1)
  // From 23:59:30 to 00:01:30, which is why today's moment reads 00:01 below.
  vi.advanceTimersByTime(2 * minuteMs)
  expect(offered()).toEqual([1, 2, 3, 4, 5, 6, 7])
  expect(model.selectedIndex).toBe(1)
  // Today's moon stands where the eye sees it now.
  expect(model.days.slice(0, 2).map(model.momentOf).map(clockText)).toEqual(['00:00', '00:01'])

  model.selectDay(midnight('2026-03-05'))
  // The 9th lies beyond the last day on offer, the 7th, so the choice of the 5th stands.
  model.selectDay(midnight('2026-03-09'))
  vi.advanceTimersByTime(dayMs)
  expect(calendarDate(model.selectedDay).day).toBe(5)
  // It is now the 7th and the 5th is no longer on offer, so the selection has gone back to today.
  vi.advanceTimersByTime(4 * dayMs)
  expect(calendarDate(model.selectedDay).day).toBe(7)
  vi.useRealTimers()
})

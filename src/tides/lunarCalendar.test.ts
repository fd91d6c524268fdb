/*
 * Checks the Chinese calendar texts against known dates: the leap month, the first of a month, the
 * spellings of days from twenty on, festivals, solar terms and invalid dates.
 */
import { describe, expect, test } from 'vitest'
import { dayAt } from '../common/days'
import { lunarDateText, lunarDaySummaryOf } from './lunarCalendar'

describe('a lunar day', () => {
  test.each([
    ['2020-05-23', '闰四月', '农历闰四月初一'],
    ['2020-05-24', '初二', '农历闰四月初二'],
    ['2024-12-01', '冬月', '农历冬月初一'],
    ['2024-12-20', '二十', '农历冬月二十'],
    ['2024-12-22', '廿二', '农历冬月廿二'],
    ['2024-12-30', '三十', '农历冬月三十'],
  ])('%s reads %s', (day, dayText, dateText) => {
    // Three in the afternoon in China is 07:00 UTC, so the date is the same in both.
    const date = new Date(`${day}T15:00:00+08:00`)
    expect(lunarDaySummaryOf(date)).toMatchObject({ dayText })
    expect(lunarDateText(date)).toBe(dateText)
  })

  test('names festivals once, those of the sun first, and solar terms on their day', () => {
    // Months count from 0: this is 1 October 2020, on which both festivals fall.
    const midAutumnOnNationalDay = lunarDaySummaryOf(dayAt(2020, 9, 1))
    expect(midAutumnOnNationalDay.festivals).toEqual(expect.arrayContaining(['国庆节', '中秋节']))
    expect(midAutumnOnNationalDay.festivals[0]).toBe('国庆节')
    // A set drops repeats, so equal sizes prove that no name comes twice.
    expect(new Set(midAutumnOnNationalDay.festivals).size).toBe(midAutumnOnNationalDay.festivals.length)
    expect(lunarDaySummaryOf(dayAt(2024, 11, 21)).solarTerm).toBe('冬至')
    expect(midAutumnOnNationalDay.suitable.length).toBeGreaterThan(0)
  })

  test('cannot be told of a date that is none', () => {
    expect(lunarDaySummaryOf(new Date(Number.NaN))).toMatchObject({ dayText: '', avoid: [] })
    expect(lunarDateText(new Date(Number.NaN))).toBe('')
  })
})

import { describe, expect, test } from 'vitest'
import { dayAt } from '../common/days'
import { lunarDateText, lunarDaySummaryOf, tideRangeOfLunarDay } from './lunarCalendar'

describe('a lunar day', () => {
  test.each([
    ['2020-05-23', '闰四月', '农历闰四月初一', '大潮'],
    ['2020-05-24', '初二', '农历闰四月初二', '大潮'],
    ['2024-12-01', '冬月', '农历冬月初一', '大潮'],
    ['2024-12-20', '二十', '农历冬月二十', '中潮'],
    ['2024-12-22', '廿二', '农历冬月廿二', '小潮'],
    ['2024-12-30', '三十', '农历冬月三十', '中潮'],
  ])('%s reads %s', (day, dayText, dateText, tideRange) => {
    const date = new Date(`${day}T15:00:00+08:00`)
    expect(lunarDaySummaryOf(date)).toMatchObject({ dayText, tideRange })
    expect(lunarDateText(date)).toBe(dateText)
  })

  test('names festivals once, those of the sun first, and solar terms on their day', () => {
    const midAutumnOnNationalDay = lunarDaySummaryOf(dayAt(2020, 9, 1))
    expect(midAutumnOnNationalDay.festivals).toEqual(expect.arrayContaining(['国庆节', '中秋节']))
    expect(midAutumnOnNationalDay.festivals[0]).toBe('国庆节')
    expect(new Set(midAutumnOnNationalDay.festivals).size).toBe(midAutumnOnNationalDay.festivals.length)
    expect(lunarDaySummaryOf(dayAt(2024, 11, 21)).solarTerm).toBe('冬至')
    expect(midAutumnOnNationalDay.suitable.length).toBeGreaterThan(0)
  })

  test('cannot be told of a date that is none', () => {
    expect(lunarDaySummaryOf(new Date(Number.NaN))).toMatchObject({ dayText: '', tideRange: '--', avoid: [] })
    expect(lunarDateText(new Date(Number.NaN))).toBe('')
  })
})

test('spring tides follow new and full moon, neap tides the quarters', () => {
  const labels = Array.from({ length: 30 }, (_, i) => tideRangeOfLunarDay(i + 1)[0]).join('')
  expect(labels).toBe('大大大中中中中小小小中中中中大大大中中中中小小中中中中中中中')
})

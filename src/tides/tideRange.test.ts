/*
 * Checks the range of tides over runs of days, for both ways of reckoning it, and that an invalid
 * date gives "--".
 */
import { expect, test } from 'vitest'
import { addDays, dayAt } from '../common/days'
import { tideRangeOn } from './tideRange'

/**
 * Keeps the first character of each day's range, so one string shows the whole run.
 */
const inARow = (first: Date, days: number, hasOneTideADay: boolean) =>
  Array.from({ length: days }, (_, i) => tideRangeOn(addDays(first, i), hasOneTideADay)[0]).join('')

test('spring tides follow new and full moon, neap tides the quarters', () => {
  const firstOfLunarMonth = dayAt(2024, 11, 1)
  expect(inARow(firstOfLunarMonth, 30, false)).toBe(
    '大大大中中中中小小小中中中中大大大中中中中小小中中中中中中中',
  )
  expect(tideRangeOn(new Date(Number.NaN), false)).toBe('--')
})

test('where there is one tide a day, its range follows the moon’s way to the north and south', () => {
  expect(inARow(dayAt(2027, 3, 5), 14, true)).toBe('中小小小中中中大大大中中中中')
})

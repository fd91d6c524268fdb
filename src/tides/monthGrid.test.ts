/*
 * Checks the arithmetic of months: the blanks and length of the grid, steps across a year's end,
 * and days that a shorter month lacks.
 */
import { expect, test } from 'vitest'
import { dayOf } from '../base/chinaTime'
import { dayAt } from '../common/days'
import { dayInMonth, monthCells, monthTitle, shiftMonth } from './monthGrid'

// Columns: month (from 0), blanks before the first, days, cells. Six blanks and 30 days make 36,
// which needs six weeks, so 42 cells.
test.each([
  ['a February that begins on Monday', dayAt(2027, 1, 1), 0, 28, 28],
  ['31 days from a Sunday on', dayAt(2024, 8, 1), 6, 30, 42],
  ['31 days from a Saturday on', dayAt(2024, 5, 1), 5, 30, 35],
  ['a leap year', dayAt(2024, 1, 1), 3, 29, 35],
  ['a century without a leap day', dayAt(2100, 1, 1), 0, 28, 28],
])('the cells of %s', (_, month, lead, days, length) => {
  const cells = monthCells(month)
  expect(cells).toHaveLength(length)
  expect(cells.findIndex(Boolean)).toBe(lead)
  expect(cells.filter(Boolean)).toHaveLength(days)
})

test('months carry into the year', () => {
  expect(monthTitle(shiftMonth(dayAt(2025, 0, 1), -1))).toBe('2024年12月')
  // Starting from the 31st shows that the step lands on the first of the next month.
  expect(monthTitle(shiftMonth(dayAt(2024, 11, 31), 1))).toBe('2025年1月')
})

test.each([
  ['2024-01-31', '2024-04-01', '2024-04-30'],
  ['2024-02-29', '2025-02-01', '2025-02-28'],
  ['2025-03-31', '2025-02-01', '2025-02-28'],
  ['2025-02-28', '2025-03-01', '2025-03-28'],
])('%s, taken to the month of %s, is %s', (day, month, expected) => {
  expect(dayOf(dayInMonth(new Date(`${day}T00:00+08:00`), new Date(`${month}T00:00+08:00`)))).toBe(expected)
})

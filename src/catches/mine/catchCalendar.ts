import { dayMs, dayOf, midnightOf } from '../../base/chinaTime'

/** So many, the last one today. */
const calendarDays = 90

/** When the first of them began; `today` as in "2026-05-01". */
export const startOfCalendar = (today: string) => midnightOf(today) - (calendarDays - 1) * dayMs

/** How many fish were caught on each day, the oldest first. */
export function buildCatchCalendar(times: readonly Date[], today: string): number[] {
  const days = Array.from({ length: calendarDays }, () => 0)
  for (const time of times) {
    const day = (midnightOf(dayOf(time)) - startOfCalendar(today)) / dayMs
    if (day in days) days[day]!++
  }
  return days
}

/** On how many days in a row, up to today, something was caught. */
export const catchStreakDays = (calendar: readonly number[]): number =>
  calendar.length - 1 - calendar.lastIndexOf(0)

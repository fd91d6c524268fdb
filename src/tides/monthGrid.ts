import { addDays, calendarDate, dayAt, weekdayIndex } from '../common/days'

function daysInMonth(month: Date): number {
  return calendarDate(addDays(shiftMonth(month, 1), -1)).day
}

export function firstOfMonth(date: Date): Date {
  return shiftMonth(date, 0)
}

/** The first day of the month that many months away. */
export function shiftMonth(date: Date, months: number): Date {
  const { year, month } = calendarDate(date)
  return dayAt(year, month + months, 1)
}

/** The month's days in whole weeks from Monday on; blank before its first and after its last day. */
export function monthCells(month: Date): (Date | undefined)[] {
  const first = firstOfMonth(month)
  const lead = weekdayIndex(first)
  const days = daysInMonth(month)
  return Array.from({ length: Math.ceil((lead + days) / 7) * 7 }, (_, i) =>
    i < lead || i >= lead + days ? undefined : addDays(first, i - lead),
  )
}

/** The same day of another month, or its last when it is shorter. */
export function dayInMonth(day: Date, month: Date): Date {
  return addDays(firstOfMonth(month), Math.min(calendarDate(day).day, daysInMonth(month)) - 1)
}

/** "2024年6月" */
export function monthTitle(date: Date): string {
  const { year, month } = calendarDate(date)
  return `${year}年${month + 1}月`
}

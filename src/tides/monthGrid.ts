import { weekdayIndex } from '../common/days'

function daysInMonth(month: Date): number {
  return new Date(month.getFullYear(), month.getMonth() + 1, 0).getDate()
}

export function firstOfMonth(date: Date): Date {
  return new Date(date.getFullYear(), date.getMonth(), 1)
}

/** The first day of the month that many months away. */
export function shiftMonth(month: Date, months: number): Date {
  return new Date(month.getFullYear(), month.getMonth() + months, 1)
}

/** The month's days in whole weeks from Monday on; blank before its first and after its last day. */
export function monthCells(month: Date): (Date | undefined)[] {
  const lead = weekdayIndex(firstOfMonth(month))
  const days = daysInMonth(month)
  return Array.from({ length: Math.ceil((lead + days) / 7) * 7 }, (_, i) =>
    i < lead || i >= lead + days ? undefined : new Date(month.getFullYear(), month.getMonth(), i - lead + 1),
  )
}

/** The same day of another month, or its last when it is shorter. */
export function dayInMonth(day: Date, month: Date): Date {
  return new Date(month.getFullYear(), month.getMonth(), Math.min(day.getDate(), daysInMonth(month)))
}

/** "2024年6月" */
export function monthTitle(month: Date): string {
  return `${month.getFullYear()}年${month.getMonth() + 1}月`
}

import { formatDate } from './format'

export const weekdayNames = ['一', '二', '三', '四', '五', '六', '日'] as const

/** The day's local midnight. */
export function dateOnly(date: Date): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate())
}

export function isSameDay(a: Date, b: Date): boolean {
  return dateOnly(a).getTime() === dateOnly(b).getTime()
}

/** The local midnight that many days later. */
export function addDays(date: Date, days: number): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + days)
}

/** "2026-05-01" */
export function dayKey(date: Date): string {
  return formatDate(date, 'yyyy-MM-dd')
}

/** The day that a text begins with, as a local midnight. */
export function dayFromKey(text: string): Date | undefined {
  const parts = /^(\d{4})-(\d{2})-(\d{2})/.exec(text)
  if (!parts) return undefined
  const day = new Date(Number(parts[1]), Number(parts[2]) - 1, Number(parts[3]))
  return dayKey(day) === parts[0] ? day : undefined
}

/** "07:05", or "--:--" when missing */
export function clockText(date: Date | undefined): string {
  return date ? formatDate(date, 'HH:mm') : '--:--'
}

/** Monday is 0. */
export function weekdayIndex(date: Date): number {
  return (date.getDay() + 6) % 7
}

/** "昨", "今", "明", else the weekday, such as "周三" */
export function relativeDayLabel(date: Date, now = new Date()): string {
  const nearby = ['昨', '今', '明'].find((_, i) => isSameDay(date, addDays(now, i - 1)))
  return nearby ?? `周${weekdayNames[weekdayIndex(date)]}`
}

import { clockOf, dayMs, dayOf, inChina, isDay, midnightOf, minuteMs } from '../base/chinaTime'
import { trueNow } from '../net/serverClock'
import { writeDate } from './format'

/** A day is the moment of its midnight in China, whatever the phone's clock says. */

export const weekdayNames = ['一', '二', '三', '四', '五', '六', '日'] as const

/** Whether the phone's own clock shows China's time. */
export const isChinasClock = () => new Date().getTimezoneOffset() === -8 * 60

/** The midnight before a moment. */
export function dateOnly(time: Date): Date {
  return new Date(midnightOf(dayOf(time)))
}

export function isSameDay(a: Date | number, b: Date | number): boolean {
  return dayOf(a) === dayOf(b)
}

/** The midnight that many days later. */
export function addDays(time: Date, days: number): Date {
  return new Date(dateOnly(time).getTime() + days * dayMs)
}

/** The day that a text such as "2026-05-01T00:00+08:00" begins with. */
export function dayFromKey(text: string): Date | undefined {
  const day = text.slice(0, 10)
  return isDay(day) ? new Date(midnightOf(day)) : undefined
}

/** @param month from 0 on; months and days beyond the calendar's carry over */
export function dayAt(year: number, month: number, day: number): Date {
  return new Date(midnightOf('1970-01-01') + Date.UTC(year, month, day))
}

/** @returns the month from 0 on */
export function calendarDate(time: Date): { year: number; month: number; day: number } {
  const china = inChina(time)
  return { year: china.getUTCFullYear(), month: china.getUTCMonth(), day: china.getUTCDate() }
}

/** "07:05", or "--:--" when missing */
export function clockText(time: Date | undefined): string {
  return time ? clockOf(time) : '--:--'
}

/** "06:52" on the day of a moment. */
export function atClock(text: string | undefined, day: Date): Date | undefined {
  const clock = /^(\d{1,2}):(\d{1,2})/.exec(text ?? '')
  if (!clock) return undefined
  return new Date(dateOnly(day).getTime() + (Number(clock[1]) * 60 + Number(clock[2])) * minuteMs)
}

/** As `formatDate` does, in China's time. */
export const formatDay = (time: Date, pattern: string) => writeDate(inChina(time), pattern)

/** A pattern of month and day, with the year unless the moment lies within the past half-year. */
export function withYear(time: Date, pattern: string): string {
  const age = trueNow() - time.getTime()
  if (age > -dayMs && age < 183 * dayMs) return pattern
  return `yyyy${pattern.includes('月') ? '年' : '-'}${pattern}`
}

/** Monday is 0. */
export function weekdayIndex(time: Date): number {
  return (inChina(time).getUTCDay() + 6) % 7
}

/** "昨", "今", "明", else the weekday, such as "周三" */
export function relativeDayLabel(day: Date, now: Date): string {
  const nearby = ['昨', '今', '明'].find((_, i) => isSameDay(day, addDays(now, i - 1)))
  return nearby ?? `周${weekdayNames[weekdayIndex(day)]}`
}

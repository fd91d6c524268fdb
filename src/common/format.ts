import { dayMs, hourMs, minuteMs } from '../base/chinaTime'
import { number, wholeNumber } from '../base/readers'
import { runningTime } from './minuteClock'

/** What stands where a value is missing. */
export const dash = '--'

/** How far an angler has got. */
export const levelText = (level: number) => `Lv.${level}`

export const twoDigits = (value: number) => String(value).padStart(2, '0')

/** For messages: "刚刚" … "昨天", then 3月5日. Takes whole seconds since the epoch. */
export function formatMessageTime(seconds: number, now = runningTime()): string {
  if (!(seconds >= 1 && seconds < 1e11)) return dash
  const time = new Date(seconds * 1000)
  const elapsed = now - time.getTime()
  if (elapsed < dayMs) return hoursAgo(elapsed)
  const dayBefore = new Date(now)
  dayBefore.setDate(dayBefore.getDate() - 1)
  if (time.toDateString() === dayBefore.toDateString()) return '昨天'
  const date = `${time.getMonth() + 1}月${time.getDate()}日`
  return time.getFullYear() === new Date(now).getFullYear() ? date : `${time.getFullYear()}年${date}`
}

/** For reviews and comments: "刚刚" … "6天前", then 03-05. Empty when there is no readable time. */
export function formatRelativeTime(value: unknown, now = runningTime()): string {
  const time = readTime(value)
  if (!time) return ''
  const elapsed = now - time.getTime()
  if (elapsed < dayMs) return hoursAgo(elapsed)
  if (elapsed < 7 * dayMs) return `${Math.floor(elapsed / dayMs)}天前`
  const sameYear = time.getFullYear() === new Date(now).getFullYear()
  return formatDate(time, sameYear ? 'MM-dd' : 'yyyy-MM-dd')
}

/** Of less than a day. */
function hoursAgo(elapsed: number): string {
  if (elapsed < minuteMs) return '刚刚'
  return elapsed < hourMs
    ? `${Math.floor(elapsed / minuteMs)}分钟前`
    : `${Math.floor(elapsed / hourMs)}小时前`
}

/** Seconds since the epoch, or an ISO date or date-time. Without a zone a time is China's, a mere date the phone's. */
export function readTime(value: unknown): Date | undefined {
  if (typeof value === 'number') return valid(new Date(Math.trunc(value) * 1000))
  if (typeof value !== 'string' || !/^\d{4}-\d{2}-\d{2}/.test(value.trim())) return undefined
  const iso = value.trim().replace(' ', 'T')
  if (iso.length === 10) return valid(new Date(`${iso}T00:00:00`))
  return valid(new Date(/(Z|[+-]\d\d:?\d\d)$/i.test(iso) ? iso : `${iso}+08:00`))
}

const valid = (time: Date) => (Number.isNaN(time.getTime()) ? undefined : time)

/** By the phone's clock. Patterns of yyyy, MM, dd, HH, mm and ss; M, d and H without leading zeros. */
export function formatDate(time: Date, pattern: string): string {
  return writeDate(new Date(time.getTime() - time.getTimezoneOffset() * minuteMs), pattern)
}

/** The same for a clock that stands in the UTC fields. */
export function writeDate(clock: Date, pattern: string): string {
  const parts: Record<string, string> = {
    yyyy: String(clock.getUTCFullYear()),
    MM: twoDigits(clock.getUTCMonth() + 1),
    dd: twoDigits(clock.getUTCDate()),
    HH: twoDigits(clock.getUTCHours()),
    mm: twoDigits(clock.getUTCMinutes()),
    ss: twoDigits(clock.getUTCSeconds()),
    M: String(clock.getUTCMonth() + 1),
    d: String(clock.getUTCDate()),
    H: String(clock.getUTCHours()),
  }
  return pattern.replace(/yyyy|MM|dd|HH|mm|ss|M|d|H/g, part => parts[part] ?? part)
}

/** Milliseconds since the epoch as "2026-03-07 09:05"; "--" when there is no time. */
export const formatMoment = (time: number): string =>
  time >= 1 ? formatDate(new Date(time), 'yyyy-MM-dd HH:mm') : dash

/** A date as the server writes it: seconds as text, or a date with "-" or "/". Other texts stay as they are. */
export function formatDateText(value: string, pattern: string): string {
  const isDate = /[-/]/.test(value)
  const time = isDate ? readTime(value.replaceAll('/', '-')) : readTime(wholeNumber(value))
  return time ? formatDate(time, pattern) : value
}

export function formatNumberOrDash(value: unknown, decimals = 2): string {
  return number(value)?.toFixed(decimals) ?? dash
}

import { minuteMs } from '../base/chinaTime'
import { number, wholeNumber } from '../base/readers'

/** What stands where a value is missing. */
export const dash = '--'

/** How far an angler has got. */
export const levelText = (level: number) => `Lv.${level}`

export const twoDigits = (value: number) => String(value).padStart(2, '0')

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

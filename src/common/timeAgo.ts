import { dayMs, hourMs, minuteMs } from '../base/chinaTime'
import { dash, formatDate, readTime } from './format'
import { runningTime } from './minuteClock'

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

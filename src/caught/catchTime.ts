import { isDay, midnightText } from '../base/chinaTime'
import { moment, number, type Reader, text } from '../base/readers'
import { readTime } from '../common/format'
import { formatRelativeTime } from '../common/timeAgo'

/** Answers about catches and comments have seconds, milliseconds or a date as text. */
export const catchTime: Reader<Date> = value => {
  const time = number(value)
  if (time === undefined) return readTime(wholeDay(value))
  return moment(time >= 1e10 ? time / 1000 : time)
}

/** A date without a time of day, by China's calendar. */
const wholeDay = (value: unknown) => {
  const day = text(value)?.replaceAll('/', '-')
  return day && isDay(day) ? midnightText(day) : day
}

/** The same, or how long ago it was in the server's own words. */
export const toldTime: Reader<Date | string> = value =>
  catchTime(value) ?? (number(value) === undefined ? text(value) : undefined)

/** "刚刚", "3小时前" … */
export const timeAgo = (time: Date | string) =>
  typeof time === 'string' ? time : formatRelativeTime(time.getTime() / 1000)

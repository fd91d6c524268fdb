import { isDay, midnightText } from '../base/chinaTime'
import { moment, number, type Reader, text } from '../base/values'
import { formatRelativeTime, readTime } from '../common/format'

/** Answers about catches and comments have seconds, milliseconds or a date as text. */
export const catchTime: Reader<Date> = value => {
  const time = number(value)
  if (time === undefined) return readTime(wholeDay(value))
  return moment(time >= 1e10 ? time / 1000 : time)
}

/** A mere date is a day of China. */
const wholeDay = (value: unknown) => {
  const day = text(value)?.replaceAll('/', '-')
  return day && isDay(day) ? midnightText(day) : day
}

/** "刚刚", "3小时前" … */
export const timeAgo = (time: Date) => formatRelativeTime(time.getTime() / 1000)

import { map, number } from '../base/readers'
import { dash, twoDigits } from './format'

/** Hours of a day, both included; past midnight when the end comes first. */
export interface HourWindow {
  start?: number
  end?: number
}

/** A day ends at 24. */
export const hourOfDay = map(number, hour => (hour >= 0 && hour <= 24 ? hour : undefined))

/** For readers: a window with neither end says nothing. */
export const withAnEnd = <W extends HourWindow>(window: W): W | undefined =>
  window.start === undefined && window.end === undefined ? undefined : window

/** @param hour may lie between two full ones */
export function isInWindow(hour: number, { start, end }: HourWindow): boolean {
  if (start === undefined || end === undefined || start === end) return false
  if (![start, end].every(each => each >= 0 && each < 24)) return false
  return start < end ? hour >= start && hour <= end : hour >= start || hour <= end
}

/** A window that goes past midnight is never over on its own day. */
export const isOver = ({ start = 0, end }: HourWindow, hour?: number): boolean =>
  hour !== undefined && end !== undefined && start <= end && end <= hour

/** Stands at such a window, so that nobody takes it for tomorrow's. */
export const overText = '已过'

/** "05:42" of hours with their fraction. */
export function hourText(hour: number | undefined): string {
  if (hour === undefined) return `${dash}:00`
  const minutes = Math.round(hour * 60)
  return `${twoDigits(Math.floor(minutes / 60))}:${twoDigits(minutes % 60)}`
}

/** "05:00-07:00" */
export const windowText = ({ start, end }: HourWindow, joint = '-') => hourText(start) + joint + hourText(end)

import { isInWindow } from '../../common/charts/hourCurve'
import type { GoldenWindow, HourlyIndex } from './fishIndexData'

/** As the curve takes them. */
export const hoursOf = ({ startHour, endHour }: GoldenWindow) => ({ start: startHour, end: endHour })

export const isGoldenHour = (windows: readonly GoldenWindow[], hour: number) =>
  windows.some(window => isInWindow(hour, hoursOf(window)))

/** To the minute: a window ends at its last full hour, not after it. */
export const isNowInWindow = (window: GoldenWindow, now: Date) =>
  isInWindow(now.getHours() + now.getMinutes() / 60, hoursOf(window))

/** The entry of the clock's hour, or the nearest there is. */
export function currentHourIndex(hourly: readonly HourlyIndex[], now: Date): number {
  const away = hourly.map(({ hour }) => Math.abs(hour - now.getHours()))
  return Math.max(0, away.indexOf(Math.min(...away)))
}

/** The first of the best hours. */
export function bestHour(hourly: readonly HourlyIndex[]): HourlyIndex | undefined {
  const scored = hourly.filter(({ score }) => score !== undefined)
  return scored.reduce<HourlyIndex | undefined>(
    (best, each) => (best && best.score! >= each.score! ? best : each),
    undefined,
  )
}

/** The best score within a window, or what the server gives for all of it. */
export function windowPeakScore(window: GoldenWindow, hourly: readonly HourlyIndex[]): number | undefined {
  const { startHour, endHour } = window
  const inside = ({ hour }: HourlyIndex) =>
    hour === startHour || isInWindow(hour, { start: startHour, end: endHour })
  return bestHour(hourly.filter(inside))?.score ?? window.avgScore
}

const clock = (hour: number) => `${String(hour).padStart(2, '0')}:00`

/** "05:00 - 08:00" */
export const windowText = ({ startHour, endHour }: GoldenWindow) => `${clock(startHour)} - ${clock(endHour)}`

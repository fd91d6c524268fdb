import { hourOf } from '../../base/chinaTime'
import { nearestIndex } from '../../base/numbers'
import { type HourWindow, isInWindow } from '../../common/hourWindow'
import type { GoldenWindow, HourlyIndex } from './fishIndexData'

export const isGoldenHour = (windows: readonly HourWindow[], hour: number) =>
  windows.some(window => isInWindow(hour, window))

/** To the minute: a window ends at its last full hour, not after it. */
export const isNowInWindow = (window: HourWindow, now: Date) => isInWindow(hourOf(now), window)

/** The entry of the clock's hour, or the nearest there is. */
export function currentHourIndex(hourly: readonly HourlyIndex[], now: Date): number {
  return nearestIndex(
    hourly.map(({ hour }) => hour),
    Math.floor(hourOf(now)),
  )
}

/** The first of the best hours. */
export function bestHour(hourly: readonly HourlyIndex[]): HourlyIndex | undefined {
  const best = Math.max(...hourly.flatMap(({ score }) => score ?? []))
  return hourly.find(({ score }) => score === best)
}

/** The best score within a window, or what the server gives for all of it. */
export function windowPeakScore(window: GoldenWindow, hourly: readonly HourlyIndex[]): number | undefined {
  const inside = ({ hour }: HourlyIndex) => hour === window.start || isInWindow(hour, window)
  return bestHour(hourly.filter(inside))?.score ?? window.avgScore
}

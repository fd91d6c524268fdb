import { minuteMs } from '../../base/chinaTime'
import { clamp } from '../../base/numbers'
import { presentTime } from '../../common/days'
import type { DayRange } from './weatherSnapshot'

/** Where a value stands between the day's lowest and highest, 0..1. */
export function positionInRange(value: number | undefined, { min, max }: DayRange): number | undefined {
  if (value === undefined || min === undefined || max === undefined) return undefined
  const span = max - min
  return Math.abs(span) < 0.000001 ? 0.5 : clamp((value - min) / span, 0, 1)
}

/** The share of today's daylight that has passed. */
export function daylightProgress(sunrise?: Date, sunset?: Date): number | undefined {
  if (!sunrise || !sunset) return undefined
  const minutes = (from: Date, to: Date) => Math.trunc((to.getTime() - from.getTime()) / minuteMs)
  const span = minutes(sunrise, sunset)
  return span <= 0 ? undefined : clamp(minutes(sunrise, presentTime()) / span, 0, 1)
}

import { getMoonPosition } from 'suncalc'
import { dayMs, hourMs } from '../base/chinaTime'
import { dateOnly } from '../common/days'
import { lunarDayOf } from './lunarCalendar'

export type TideRange = '大潮' | '中潮' | '小潮' | '--'

/**
 * Whether a day of China has wide tides. Most follow new and full moon; where the water rises and falls once a day,
 * they follow the moon's way to the north and south.
 */
export function tideRangeOn(day: Date, hasOneTideADay: boolean): TideRange {
  return hasOneTideADay ? rangeByDeclination(day) : rangeByPhase(lunarDayOf(day))
}

function rangeByPhase(lunarDay: number | undefined): TideRange {
  if (lunarDay === undefined) return '--'
  if ([1, 2, 3, 15, 16, 17].includes(lunarDay)) return '大潮'
  return [8, 9, 10, 22, 23].includes(lunarDay) ? '小潮' : '中潮'
}

/** Milliseconds by which the water follows the moon. */
const delay = 2 * dayMs

/** Milliseconds from the moon's farthest north to the equator, from there to its farthest south, and so on. */
const quarterOfWay = (27.32 / 4) * dayMs

function rangeByDeclination(day: Date): TideRange {
  const moment = dateOnly(day).getTime() + 12 * hourMs - delay
  const [now, afterQuarter] = [fromEquator(moment), fromEquator(moment + quarterOfWay)] as const
  if (now > 3 * afterQuarter) return '大潮'
  return afterQuarter > 3 * now ? '小潮' : '中潮'
}

/** Degrees that the moon stands north or south of the equator: as high it stands at the poles. */
const fromEquator = (time: number) => Math.abs(getMoonPosition(new Date(time), 90, 0).altitude)

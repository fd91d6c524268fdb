import { getMoonIllumination, getMoonPosition, type MoonTimes } from 'suncalc'
import { minuteMs } from '../../base/chinaTime'
import type { Position } from '../../base/coordinates'
import { addDays, dateOnly, isSameDay } from '../../common/days'
import { moonAgeOf, moonQuartersUntil } from '../lunarCalendar'
import { compassPointName, moonTimes } from './moonEphemeris'

/** What the moon page says of one day. Without a place, everything that depends on it is missing. */
export interface MoonDay {
  fraction: number
  phaseName: string
  /** Days since the first of the lunar month. */
  age: number
  /** Degrees above the horizon. */
  altitude?: number
  /** Degrees from north, clockwise. */
  azimuth?: number
  direction?: string
  distanceKm?: number
  rise?: Date
  set?: Date
  /** Half way between a rise and the set that follows it; once a month that is after midnight. */
  upperTransit?: Date
  lowerTransit?: Date
  riseOnPreviousDay: boolean
  setOnNextDay: boolean
}

/** From one transit to the next on the other side of the earth. */
const halfLunarDay = (12 * 60 + 25) * minuteMs

export function moonDayOf(date: Date, position?: Position, moment = date): MoonDay {
  const { fraction } = getMoonIllumination(date)
  const always = { fraction, phaseName: moonPhaseName(date), age: moonAgeOf(date) }
  if (!position) return { ...always, riseOnPreviousDay: false, setOnNextDay: false }
  const { altitude, azimuth, distance } = getMoonPosition(moment, position.lat, position.lng)
  return {
    ...always,
    altitude,
    azimuth,
    direction: compassPointName(azimuth),
    distanceKm: distance,
    ...riseAndSet(date, day => moonTimes(day, position)),
  }
}

function riseAndSet(date: Date, timesOf: (day: Date) => MoonTimes) {
  const days = [-1, 0, 1].map(later => timesOf(addDays(date, later)))
  const [before, today, after] = days as [MoonTimes, MoonTimes, MoonTimes]
  const rise = today.rise ?? (today.set && before.rise)
  const set = today.set ?? (today.rise && after.set)
  return {
    rise,
    set,
    ...transits(date, days),
    riseOnPreviousDay: !today.rise && rise !== undefined,
    setOnNextDay: !today.set && set !== undefined,
  }
}

/** Those of the shown day, though the moon may have risen the evening before. */
function transits(date: Date, days: MoonTimes[]) {
  const uppers = days.flatMap(({ rise }) => {
    const set = rise && days.find(day => day.set && day.set > rise)?.set
    return set ? new Date(Math.trunc((rise.getTime() + set.getTime()) / 2)) : []
  })
  const upperTransit = uppers.find(upper => isSameDay(upper, date)) ?? uppers.at(-1)
  return upperTransit && { upperTransit, lowerTransit: new Date(upperTransit.getTime() + halfLunarDay) }
}

const quarters = ['新月', '上弦月', '满月', '下弦月'] as const
const between = ['眉月', '盈凸月', '亏凸月', '残月'] as const

/**
 * New moon, full moon and the quarters belong to the day in China on which they fall. The eye sees a new or a full
 * moon on the days before and after it, too.
 */
export function moonPhaseName(day: Date): string {
  const midnight = dateOnly(day)
  const [before, after] = [midnight, addDays(midnight, 1)].map(moonQuartersUntil) as [number, number]
  if (after > before) return quarters[modulo4(after)]!
  const { fraction } = getMoonIllumination(midnight)
  if (fraction <= 0.01) return '新月'
  return fraction >= 0.99 ? '满月' : between[modulo4(before)]!
}

const modulo4 = (count: number) => ((count % 4) + 4) % 4

const fullMoonTip = '满月期间月亮极亮，鱼群销声匿迹，"十五十六不打鱼"，建议暂缓出钓。'
const lastTip = '残月临近新月，鱼群再次活跃，可把握夜钓窗口提升命中率。'
const tips: Record<string, string> = {
  新月: '新月期间月亮隐于暗，鱼群活动最积极，是夜钓的黄金时机。',
  眉月: '新月后初升眉月，月光微弱，鱼群警觉性低，夜间作钓效果佳。',
  上弦月: '上弦月夜晚鱼群上半夜活动较多，建议日落后至午夜前出钓。',
  盈凸月: '月光渐盛，鱼群开始游向深水区，推荐清晨或黄昏作钓。',
  满月: fullMoonTip,
  亏凸月: fullMoonTip,
  下弦月: '下弦月鱼群多在下半夜活动，午夜后至日出前是最佳窗口期。',
}

export function moonPhaseTip(phaseName: string): string {
  return tips[phaseName] ?? lastTip
}

import { getMoonIllumination, getMoonPosition, type MoonTimes } from 'suncalc'
import { minuteMs } from '../../base/chinaTime'
import type { Position } from '../../base/coordinates'
import { addDays, dateOnly, isSameDay } from '../../common/days'
import { moonAgeOf } from '../lunarCalendar'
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
  const [before, after] = [midnight, addDays(midnight, 1)].map(quarterOf) as [number, number]
  if (after !== before) return quarters[after]!
  const { fraction } = getMoonIllumination(midnight)
  if (fraction <= 0.01) return '新月'
  return fraction >= 0.99 ? '满月' : between[before]!
}

/** Which of the four has passed last. */
const quarterOf = (moment: Date) => Math.floor(getMoonIllumination(moment).phase * 4) % 4

/** What the moon does. Whether to go hangs on more than that, and is told by the index. */
const lastTip = '残月黎明前才升起，夜里大多没有月光。'
const tips: Record<string, string> = {
  新月: '新月前后整夜没有月光，怕光的鱼夜里更敢靠岸；这几天潮差也大。',
  眉月: '眉月光弱，入夜不久就落下，后面整夜都暗。',
  上弦月: '上弦月照亮上半夜，午夜前后落下；这几天潮差小。',
  盈凸月: '月光渐盛，大半夜都有月亮，怕光的鱼会待在深一些的水里。',
  满月: '满月整夜都亮，怕光的鱼会躲到深处和暗处；这几天潮差也大。',
  亏凸月: '月亮入夜后才升起，后半夜很亮，怕光的鱼会待在深一些的水里。',
  下弦月: '下弦月午夜前后升起，照亮下半夜；这几天潮差小。',
}

export function moonPhaseTip(phaseName: string): string {
  return tips[phaseName] ?? lastTip
}

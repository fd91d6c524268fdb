import { getMoonTimes, type MoonTimes } from 'suncalc'
import type { Position } from '../../base/coordinates'
import { normalizeHeading360 } from '../../base/numbers'
import { addDays, dateOnly } from '../../common/days'

/**
 * The moon's rise and set on a day in China, which lies in two days of UTC. Either is missing when the moon does not
 * cross the horizon so on that day.
 */
export function moonTimes(date: Date, { lat, lng }: Position): MoonTimes {
  const [from, to] = [dateOnly(date), addDays(date, 1)]
  const around = [from, to].map(time => getMoonTimes(time, lat, lng))
  const withinDay = (time?: Date) => (time && time >= from && time < to ? time : undefined)
  return {
    rise: withinDay(around[0]?.rise) ?? withinDay(around[1]?.rise),
    set: withinDay(around[0]?.set) ?? withinDay(around[1]?.set),
  }
}

const compass = [
  [22, '北'],
  [67, '东北'],
  [112, '东'],
  [157, '东南'],
  [202, '南'],
  [247, '西南'],
  [292, '西'],
  [337, '西北'],
] as const

/** @param azimuth degrees from north, clockwise */
export function compassPointName(azimuth: number): string {
  const wrapped = normalizeHeading360(azimuth)
  return compass.find(([below]) => wrapped < below)?.[1] ?? '北'
}

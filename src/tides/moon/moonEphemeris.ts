import SunCalc from 'suncalc'
import { normalizeHeading360 } from '../../base/numbers'
import { addDays, dateOnly } from '../../common/days'

interface MoonIllumination {
  /** Lit share of the disc, 0 to 1. */
  fraction: number
  /** 0 new moon, 0.25 first quarter, 0.5 full moon, 0.75 last quarter. */
  phase: number
}

interface MoonPosition {
  /** Degrees from north, clockwise. */
  azimuth: number
  /** Degrees above the horizon, as the air bends it. */
  altitude: number
  distanceKm: number
}

/** Missing where the moon does not cross the horizon on that day. */
export interface MoonTimes {
  rise?: Date
  set?: Date
}

export function moonIllumination(moment: Date): MoonIllumination {
  const { fraction, phase } = SunCalc.getMoonIllumination(moment)
  return { fraction, phase }
}

export function moonPosition(moment: Date, latitude: number, longitude: number): MoonPosition {
  const { azimuth, altitude, distance } = SunCalc.getMoonPosition(moment, latitude, longitude)
  return { azimuth: (degrees(azimuth) + 180) % 360, altitude: degrees(altitude), distanceKm: distance }
}

/** Of the moment's day in China, which takes its parts from two days of UTC. */
export function moonTimes(date: Date, latitude: number, longitude: number): MoonTimes {
  const [from, to] = [dateOnly(date), addDays(date, 1)]
  const around = [from, to].map(time => SunCalc.getMoonTimes(time, latitude, longitude, true))
  const withinDay = (time?: Date | null) => (time && time >= from && time < to ? time : undefined)
  return {
    rise: withinDay(around[0]?.rise) ?? withinDay(around[1]?.rise),
    set: withinDay(around[0]?.set) ?? withinDay(around[1]?.set),
  }
}

function degrees(radians: number): number {
  return (radians * 180) / Math.PI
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

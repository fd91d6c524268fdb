import { hourOf } from '../../base/chinaTime'
import { windGradeOf } from './words'

/** Less than so many km of sight is fog. */
export const fogSight = 1.5

/** mm/h */
export const heavyRain = 2.9

/** What to tell people at the water, the worst first. A time can stand before each. */
export const dangerTexts = {
  thunder: '有雷阵雨，打雷立即收竿离开水边',
  storm: '风大浪急，不要靠近水边',
  heavyRain: '有大雨，小心涨水和路滑',
  heavySnow: '有大雪，路滑难行',
  fog: '能见度差，不要下滩和出船',
}
export type Danger = keyof typeof dangerTexts

const dangers = Object.keys(dangerTexts) as Danger[]

interface Air {
  /** A sky code. */
  skycon?: string
  /** km/h */
  gust?: number
  /** mm/h */
  precipitation?: number
  /** km */
  visibility?: number
}

/** All advice goes by this: none may send people to the water at an hour for which another warns them. */
export function dangerOf({
  skycon = '',
  gust = 0,
  precipitation = 0,
  visibility = fogSight,
}: Air): Danger | undefined {
  if (skycon === 'THUNDER_SHOWER') return 'thunder'
  if (windGradeOf(gust) >= 7) return 'storm'
  if (precipitation >= heavyRain) return skycon.includes('SNOW') ? 'heavySnow' : 'heavyRain'
  return skycon === 'FOG' || visibility < fogSight ? 'fog' : undefined
}

export const worstDanger = (hours: readonly { danger?: Danger }[]): Danger | undefined =>
  dangers.find(danger => hours.some(hour => hour.danger === danger))

/** "15点前后有雷阵雨，打雷立即收竿离开水边": the worst of a day's hours, and when it begins. */
export function dangerAhead(hours: readonly { time: Date; danger?: Danger }[]): string | undefined {
  const danger = worstDanger(hours)
  const start = hours.find(hour => hour.danger === danger)
  return danger && start && `${hourOf(start.time)}点前后${dangerTexts[danger]}`
}

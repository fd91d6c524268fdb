import { km } from '../unitFactors'
import type { Air } from './air'
import { windGradeOf } from './words'

/** Less sight than this is fog. */
export const fogSight = 1.5 * km

/** mm/h */
export const heavyRain = 2.9

/** Metres of waves that wash people off a reef, and off any shore. They come far ahead of a typhoon, without wind. */
const highWaves = 2
const hugeWaves = 4

/** What to tell people at the water, the worst first. A time can stand before each. */
export const dangerTexts = {
  thunder: '有雷阵雨，打雷立即收竿离开水边',
  storm: '风大浪急，不要靠近水边',
  flood: '水情危险，不要靠近水边',
  fog: '能见度差，不要靠近水边和出船',
  surf: '阵风可达6级，不要上礁和出船',
  swell: '浪高2米以上，不要上礁和出船',
  heavyRain: '有大雨，小心涨水和路滑',
  heavySnow: '有大雪，路滑难行',
}
export type Danger = keyof typeof dangerTexts

/** Without the advice. */
export const briefly = (danger: Danger) => dangerTexts[danger].split('，')[0]!

/** What the ground of a place adds to its weather. */
export interface Ground {
  /** Waves wash over it before any other shore. */
  isReef?: boolean
  /** While a river is in flood: when its level is read next. Nobody knows it after that. */
  floodUntil?: Date
}

/** A full hour at some place. */
export type PlaceHour = { time: Date; waves?: number } & Pick<
  Air,
  'skycon' | 'gust' | 'precipitation' | 'visibility'
>

/** Why nobody should be there in this hour; missing where a figure is that might tell of a danger. */
export function dangersIn(hour: PlaceHour, { isReef, floodUntil }: Ground = {}): Danger[] | undefined {
  const found: Danger[] = []
  const ofAir = worstOfAir(hour, isReef)
  if (ofAir) found.push(ofAir)
  if (floodUntil && hour.time <= floodUntil) found.push('flood')
  if (found.length > 0) return found
  const { skycon, gust, precipitation, visibility } = hour
  const isKnown = ![skycon, gust, precipitation, visibility].includes(undefined) && !floodUntil
  return isKnown ? found : undefined
}

function worstOfAir(
  { skycon = '', gust = 0, waves = 0, precipitation = 0, visibility = fogSight }: PlaceHour,
  isReef = false,
): Danger | undefined {
  const grade = windGradeOf(gust)
  if (skycon === 'THUNDER_SHOWER') return 'thunder'
  if (grade >= 7 || waves >= hugeWaves) return 'storm'
  // In fog nobody should be at the water at all, in heavy rain one may.
  if (skycon === 'FOG' || visibility < fogSight) return 'fog'
  if (isReef && grade >= 6) return 'surf'
  if (isReef && waves >= highWaves) return 'swell'
  if (precipitation < heavyRain) return undefined
  return skycon.includes('SNOW') ? 'heavySnow' : 'heavyRain'
}

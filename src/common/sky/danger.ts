import { hourOf } from '../../base/chinaTime'
import { km } from '../units'
import type { Air } from './air'
import { endOf, leastPause } from './pauses'
import { windGradeOf } from './words'

/** Less sight than this is fog. */
export const fogSight = 1.5 * km

/** mm/h */
export const heavyRain = 2.9

/** What to tell people at the water, the worst first. A time can stand before each. */
export const dangerTexts = {
  thunder: '有雷阵雨，打雷立即收竿离开水边',
  storm: '风大浪急，不要靠近水边',
  flood: '水情危险，不要靠近水边',
  fog: '能见度差，不要靠近水边和出船',
  surf: '阵风可达6级，不要上礁和出船',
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
export type PlaceHour = { time: Date } & Pick<Air, 'skycon' | 'gust' | 'precipitation' | 'visibility'>

/** Why nobody should be there in this hour; missing where a figure is that might tell of a danger. */
export function dangersIn(hour: PlaceHour, { isReef, floodUntil }: Ground): Danger[] | undefined {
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
  { skycon = '', gust = 0, precipitation = 0, visibility = fogSight }: Omit<PlaceHour, 'time'>,
  isReef = false,
): Danger | undefined {
  const grade = windGradeOf(gust)
  if (skycon === 'THUNDER_SHOWER') return 'thunder'
  if (grade >= 7) return 'storm'
  // In fog nobody should be at the water at all, in heavy rain one may.
  if (skycon === 'FOG' || visibility < fogSight) return 'fog'
  if (isReef && grade >= 6) return 'surf'
  if (precipitation < heavyRain) return undefined
  return skycon.includes('SNOW') ? 'heavySnow' : 'heavyRain'
}

/** All advice goes by this: none may send people to the water at an hour for which another warns them. */
export const dangerOf = (air: Omit<PlaceHour, 'time'>) => worstOfAir(air)

const dangers = Object.keys(dangerTexts) as Danger[]

export const worstDanger = (hours: readonly { danger?: Danger }[]): Danger | undefined =>
  dangers.find(danger => hours.some(hour => hour.danger === danger))

/** Whether nobody should be out in the hour that begins then: it is dangerous, becomes so before its end, or only pauses. */
export function isDangerousFrom(hours: readonly { danger?: Danger }[], index: number): boolean {
  const isWithin = (from: number, length: number) =>
    hours.slice(from, from + length).some(({ danger }) => danger)
  return isWithin(index, 2) || (hours[index - 1]?.danger !== undefined && isWithin(index, leastPause))
}

/**
 * "15点前后有雷阵雨，打雷立即收竿离开水边，预计持续到20点前后". Whoever plans his evening must hear that it lasts:
 * of dangers that follow each other each is named once, and then when all of them are over.
 * @param hours from the one that has begun: a danger that was to last until a full hour isn't called over before
 * @param present the full hour whose weather holds now: of its danger it says "现在"
 * @param told dangers whose advice was given already
 */
export function dangerSentences<Hour extends { time: Date; danger?: Danger }>(
  hours: readonly Hour[],
  clock: (hour: Hour) => string,
  present?: Date,
  told: readonly Danger[] = [],
): string[] {
  const isThere = ({ danger }: Hour) => danger !== undefined
  const start = hours.findIndex(isThere)
  if (start === -1) return []
  const end = endOf(hours, start, isThere)
  const stretch = hours.slice(start, end === -1 ? undefined : end).filter(isThere)
  const kinds = [...new Set(stretch.map(({ danger }) => danger!))]

  const isNow = ({ time }: Hour) => present !== undefined && time <= present
  const sentences = kinds.map(kind => {
    const hour = stretch.find(({ danger }) => danger === kind)!
    const text = told.includes(kind) ? `又${briefly(kind)}` : dangerTexts[kind]
    return (isNow(hour) ? '现在' : clock(hour)) + text
  })
  const last = stretch.at(-1)!
  if (kinds.length > 1)
    sentences.push(end === -1 ? `至少到${clock(last)}都不安全` : `预计${clock(hours[end]!)}才安全`)
  else if (stretch.length > 1 || (end !== -1 && isNow(last)))
    sentences[0] += end === -1 ? `，至少持续到${clock(last)}` : `，预计持续到${clock(hours[end]!)}`
  if (end === -1) return sentences
  return [...sentences, ...dangerSentences(hours.slice(end), clock, present, [...told, ...kinds])]
}

/** The dangers of a day's hours in words. */
export const dangerAhead = (hours: readonly { time: Date; danger?: Danger }[], present?: Date): string =>
  dangerSentences(hours, ({ time }) => `${hourOf(time)}点前后`, present).join('；')

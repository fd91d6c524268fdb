import { hourOf } from '../../base/chinaTime'
import { km } from '../units'
import type { Air } from './air'
import { windGradeOf } from './words'

/** Less sight than this is fog. */
export const fogSight = 1.5 * km

/** mm/h */
export const heavyRain = 2.9

/** What to tell people at the water, the worst first. A time can stand before each. */
export const dangerTexts = {
  thunder: '有雷阵雨，打雷立即收竿离开水边',
  storm: '风大浪急，不要靠近水边',
  fog: '能见度差，不要靠近水边和出船',
  heavyRain: '有大雨，小心涨水和路滑',
  heavySnow: '有大雪，路滑难行',
}
export type Danger = keyof typeof dangerTexts

/** Without the advice. */
export const briefly = (danger: Danger) => dangerTexts[danger].split('，')[0]!

const dangers = Object.keys(dangerTexts) as Danger[]

/** All advice goes by this: none may send people to the water at an hour for which another warns them. */
export function dangerOf({
  skycon = '',
  gust = 0,
  precipitation = 0,
  visibility = fogSight,
}: Pick<Air, 'skycon' | 'gust' | 'precipitation' | 'visibility'>): Danger | undefined {
  if (skycon === 'THUNDER_SHOWER') return 'thunder'
  if (windGradeOf(gust) >= 7) return 'storm'
  // In fog nobody should be at the water at all, in heavy rain one may.
  if (skycon === 'FOG' || visibility < fogSight) return 'fog'
  if (precipitation < heavyRain) return undefined
  return skycon.includes('SNOW') ? 'heavySnow' : 'heavyRain'
}

export const worstDanger = (hours: readonly { danger?: Danger }[]): Danger | undefined =>
  dangers.find(danger => hours.some(hour => hour.danger === danger))

/** What pauses for less than so many hours isn't over. */
export const dangerPause = 3

/** The hour from which what is there at the start is over; -1 when the hours don't tell. */
export const endOf = <Hour>(hours: readonly Hour[], start: number, isThere: (hour: Hour) => boolean) =>
  hours.findIndex((_, i) => {
    const next = hours.slice(i, i + dangerPause)
    return i > start && next.length === dangerPause && !next.some(isThere)
  })

/** Whether nobody should be out in the hour that begins then: it is dangerous, becomes so before its end, or only pauses. */
export function isDangerousFrom(hours: readonly { danger?: Danger }[], index: number): boolean {
  const isWithin = (from: number, length: number) =>
    hours.slice(from, from + length).some(({ danger }) => danger)
  return isWithin(index, 2) || (hours[index - 1]?.danger !== undefined && isWithin(index, dangerPause))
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

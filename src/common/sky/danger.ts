import { hourOf } from '../../base/chinaTime'
import { rounded } from '../../base/numbers'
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
  fog: '能见度差，不要靠近水边和出船',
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

/** The same for what pages have read: speeds in m/s, sight in metres. */
export function dangerIn({ gust, visibility, ...air }: Air): Danger | undefined {
  return dangerOf({
    ...air,
    gust: gust === undefined ? undefined : rounded(gust * 3.6, 1),
    visibility: visibility === undefined ? undefined : visibility / 1000,
  })
}

export const worstDanger = (hours: readonly { danger?: Danger }[]): Danger | undefined =>
  dangers.find(danger => hours.some(hour => hour.danger === danger))

/** The worst of some hours, and the first that comes when it is another: tomorrow's thunder hides no fog of tonight. */
export const dangersToTell = (hours: readonly { danger?: Danger }[]): Danger[] => [
  ...new Set(
    [worstDanger(hours), hours.find(({ danger }) => danger)?.danger].filter(danger => danger !== undefined),
  ),
]

/** What pauses for less than so many hours isn't over. */
export const dangerPause = 3

/** Whether nobody should be out in the hour that begins then: it is dangerous, becomes so before its end, or only pauses. */
export function isDangerousFrom(hours: readonly { danger?: Danger }[], index: number): boolean {
  const isWithin = (from: number, length: number) =>
    hours.slice(from, from + length).some(({ danger }) => danger)
  return isWithin(index, 2) || (hours[index - 1]?.danger !== undefined && isWithin(index, dangerPause))
}

/**
 * "15点前后有雷阵雨，打雷立即收竿离开水边，预计持续到20点前后". Whoever plans his evening must hear that it lasts.
 * @param present the full hour whose weather holds now: of its dangers it says "现在"
 */
export function dangerSentence<Hour extends { time: Date; danger?: Danger }>(
  danger: Danger,
  hours: readonly Hour[],
  clock: (hour: Hour) => string,
  present?: Date,
): string {
  const isThere = (hour: Hour) => hour.danger === danger
  const start = hours.findIndex(isThere)
  const isNow = hours[start]!.time.getTime() === present?.getTime()
  const end = hours.findIndex((_, i) => {
    const next = hours.slice(i, i + dangerPause)
    return i > start && next.length === dangerPause && !next.some(isThere)
  })
  const lasts = end > start + (isNow ? 0 : 1)
  return `${isNow ? '现在' : clock(hours[start]!)}${dangerTexts[danger]}${lasts ? `，预计持续到${clock(hours[end]!)}` : ''}`
}

/** The dangers of a day's hours, each in words. */
export const dangerAhead = (hours: readonly { time: Date; danger?: Danger }[], present?: Date): string =>
  dangersToTell(hours)
    .map(danger => dangerSentence(danger, hours, ({ time }) => `${hourOf(time)}点前后`, present))
    .join('；')

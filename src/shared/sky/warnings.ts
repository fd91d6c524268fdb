import { dayMs, dayOf, hourMs, hourOf, midnightOf, nearestHour } from '../../base/chinaTime'
import { againText, closes, type Danger, dangerText, isUnknown } from './danger'
import { type Spell, type Stretch, stretchesBetween } from './judgement'

/** What is spoken of: from now on, or a whole day. */
export interface Period {
  from: Date
  until: Date
  /** The times of other days need a word before them, which depends on the day from which one speaks. */
  isNow: boolean
}

/** Hours ahead that concern whoever is at the water, also across midnight. */
const soon = 3

/** A day of China, or what is left of it. */
export function restOf(day: string, now?: Date): Period {
  const midnight = midnightOf(day)
  const end = midnight + dayMs
  return now
    ? { from: now, until: new Date(Math.max(end, now.getTime() + soon * hourMs)), isNow: true }
    : { from: new Date(midnight), until: new Date(end), isNow: false }
}

/** Of today, as it is at this moment; an answer may have been kept for hours. */
export const warningToday = (dangers: readonly Stretch[], now: Date): string =>
  warningsOf(dangers, restOf(dayOf(now), now)).join('；')

/** From now until the same hour tomorrow. */
export const nextDay = (now: Date): Period => ({
  from: now,
  until: new Date(now.getTime() + dayMs),
  isNow: true,
})

/** Days from the one that is spoken of. */
const laterDays = { today: ['', '明天', '后天'], otherDay: ['', '次日'] }

/** "18点前后", "明天凌晨3点前后" */
export const clockFrom = ({ from, isNow }: Pick<Period, 'from' | 'isNow'>) => {
  const names = isNow ? laterDays.today : laterDays.otherDay
  return (time: Date, about = '前后') => {
    const later = (midnightOf(dayOf(time)) - midnightOf(dayOf(from))) / dayMs
    const day = names[later] ?? `${Number(dayOf(time).slice(8))}日`
    const hour = hourOf(time)
    // At night "明天1点" reads as the afternoon.
    return `${day}${hour < 6 ? '凌晨' : ''}${hour}点${about}`
  }
}

/** mm/h from which rain is a cloudburst. */
const cloudburst = 10

const textOf = ({ danger, rain = 0 }: Spell) =>
  rain < cloudburst ? dangerText(danger) : dangerText(danger).replace('大雨', `暴雨，每小时${rain}毫米`)

/** What closes the shore, too, is told by the shore's own stretch. */
function ownDangers({ dangers }: Stretch) {
  const seaward = dangers.filter(({ danger }) => !closes(danger, 'shore'))
  return seaward.length > 0 ? seaward : dangers
}

/**
 * "15点前后有雷阵雨，打雷立即收竿离开水边，预计持续到20点前后". Whoever plans his evening must hear that it lasts:
 * of dangers that follow each other each is named once, and then when all of them are over.
 */
export function warningsOf(stretches: readonly Stretch[], period: Period): string[] {
  const clock = clockFrom(period)
  const present = period.isNow ? nearestHour(period.from) : undefined
  const isNow = ({ from }: Spell | Stretch) => present !== undefined && from <= present
  const isAhead = (spell: Spell) => spell.until > period.from && spell.from < period.until
  const told = new Set<Danger>()
  // What is there already comes first.
  const concerned = stretchesBetween(stretches, period.from, period.until).toSorted(
    (a, b) => Number(isNow(b)) - Number(isNow(a)),
  )
  const sentences = concerned.flatMap(stretch => {
    const { until } = stretch
    const known = ownDangers(stretch).filter(({ danger }) => !isUnknown(danger))
    const ahead = known.filter(isAhead)
    if (ahead.length === 0) return []
    const firsts = ahead.filter(({ danger }, i) => ahead.findIndex(each => each.danger === danger) === i)
    const sentences = firsts.map(spell => {
      const text = told.has(spell.danger) ? againText(spell.danger) : textOf(spell)
      const from = new Date(Math.max(spell.from.getTime(), period.from.getTime()))
      return (isNow(spell) ? '现在' : clock(from)) + text
    })
    for (const { danger } of firsts) told.add(danger)
    // Also those after the period: nobody should take the pause between two days for the end.
    const lastHour = new Date(Math.max(...known.map(spell => spell.until.getTime())) - hourMs)
    if (firsts.length > 1)
      return [...sentences, until ? `预计${clock(until, '以后')}才安全` : `至少到${clock(lastHour)}都不安全`]
    const isLonger = lastHour > firsts[0]!.from
    const end = until ? `，预计持续到${clock(until)}` : isLonger ? `，至少持续到${clock(lastHour)}` : ''
    return [sentences[0] + end]
  })
  const isSeaUnknown = concerned.some(({ dangers }) =>
    dangers.some(spell => spell.danger === 'unknownWaves' && isAhead(spell)),
  )
  return isSeaUnknown ? [...sentences, dangerText('unknownWaves')] : sentences
}

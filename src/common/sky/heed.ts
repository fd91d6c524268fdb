import { dayMs, dayOf, hourMs, midnightOf } from '../../base/chinaTime'
import { closes, type Ground, grounds, isUnknown } from '../../shared/sky/danger'
import {
  isDangerous,
  isOpen,
  type Judged,
  type Stretch,
  scoreIn,
  seenFrom,
  stretchesBetween,
} from '../../shared/sky/judgement'
import type { HourWindow } from '../hourWindow'

/**
 * What pages do with what was recommended before its hours were judged anew. They have their dangers as whoever stands
 * there sees them: "shore" is the place itself.
 */

type Dangers = readonly Stretch[]

/** Whether nobody should be there at this moment; not knowing the weather forbids nothing. */
export const isDangerousAt = (dangers: Dangers, now: Date) =>
  stretchesBetween(dangers, now, now).some(
    stretch => stretch.closes.includes('shore') && isDangerous(stretch),
  )

/** Whether the waves are over the rock on which whoever reads this may stand. */
export const isCutOff = (dangers: Dangers, now: Date) =>
  stretchesBetween(dangers, now, now).some(
    ({ closes: closed, dangers }) =>
      closed.includes('shore') &&
      dangers.some(({ danger }) => !isUnknown(danger) && !closes(danger, 'shore')),
  )

/** Of an hour that began at this moment. */
export const scoreAt = (dangers: Dangers, time: number, score: number) =>
  scoreIn(isOpen(dangers, 'shore', new Date(time), new Date(time + hourMs)), score)

/**
 * What is left of a day's windows.
 * @param day "yyyy-MM-dd"
 */
export function openParts<W extends HourWindow>(
  dangers: Dangers,
  day: string,
  windows: readonly W[],
  ground: Ground = 'shore',
): W[] {
  const midnight = midnightOf(day)
  const at = (hour: number) => new Date(midnight + hour * hourMs)
  return windows.flatMap(window => {
    const { start = 0, end = 24 } = window
    const last = end < start ? end + 24 : end
    if (isOpen(dangers, ground, at(start), at(last))) return [window]
    const parts: [start: number, end: number][] = []
    for (let from = start, until = from; from < last; from = until) {
      until = Math.min(Math.floor(from) + 1, last)
      if (!isOpen(dangers, ground, at(from), at(until))) continue
      const part = parts.at(-1)
      if (part?.[1] === from) part[1] = until
      else parts.push([from, until])
    }
    return parts.map(([start, end]) => ({ ...window, start: start % 24, end: end > 24 ? end - 24 : end }))
  })
}

/** Whether any hour has gone from these windows. */
export const areCut = (windows: readonly HourWindow[], left: readonly HourWindow[]) =>
  windows.some((window, i) => left[i] !== window)

/** "首选18:00-20:00，其次06:00-09:00。" */
const namedHours = /(\d\d):00-(\d\d):00/g

/** Whether a text speaks of hours, today's or those of the day after, that were open somewhere and aren't by now. */
function namesClosedHours(text: string, before: Dangers, dangers: Dangers, now: Date): boolean {
  const today = midnightOf(dayOf(now))
  return text.split('。').some(sentence => {
    const midnight = sentence.startsWith('明天') ? today + dayMs : today
    return [...sentence.matchAll(namedHours)].some(([, ...hours]) => {
      const [from, until] = hours.map(hour => new Date(midnight + Number(hour) * hourMs)) as [Date, Date]
      const isClosedSince = (ground: Ground) =>
        isOpen(before, ground, from, until) && !isOpen(dangers, ground, from, until)
      return until > now && grounds.some(isClosedSince)
    })
  })
}

/**
 * What the server says of today beside its warnings, which lead the page; it gives way once hours that it names have
 * closed, on whichever ground: it may send people onto reefs.
 */
export const stillTrue = (words: string, told: Partial<Judged>, dangers: Dangers, now: Date) =>
  namesClosedHours(words, seenFrom(told.ground, told.dangers ?? []), dangers, now) ? '' : words

import { dayMs, dayOf, hourMs, midnightOf } from '../../base/chinaTime'
import { isDangerous, isOpen, type Stretch, scoreIn, stretchesBetween } from '../../shared/sky/judgement'
import type { HourWindow } from '../hourWindow'

/** What pages do with what was recommended before its hours were judged anew. */

type Dangers = readonly Stretch[]

/** Whether nobody should be there at this moment; not knowing the weather forbids nothing. */
export const isDangerousAt = (dangers: Dangers, now: Date) =>
  stretchesBetween(dangers, now, now).some(stretch => stretch.isForEverybody && isDangerous(stretch))

/** Of an hour that began at this moment. */
export const scoreAt = (dangers: Dangers, time: number, score: number) =>
  scoreIn(isOpen(dangers, new Date(time), new Date(time + hourMs)), score)

/**
 * What is left of a day's windows.
 * @param day "yyyy-MM-dd"
 */
export function openParts<W extends HourWindow>(dangers: Dangers, day: string, windows: readonly W[]): W[] {
  const midnight = midnightOf(day)
  const at = (hour: number) => new Date(midnight + hour * hourMs)
  return windows.flatMap(window => {
    const { start = 0, end = 24 } = window
    const last = end < start ? end + 24 : end
    if (isOpen(dangers, at(start), at(last))) return [window]
    const parts: [start: number, end: number][] = []
    for (let from = start, until = from; from < last; from = until) {
      until = Math.min(Math.floor(from) + 1, last)
      if (!isOpen(dangers, at(from), at(until))) continue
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

/** For flats, which the sea comes over as it does over reefs. */
export const onFlats = (dangers: Dangers) => dangers.map(stretch => ({ ...stretch, isForEverybody: true }))

/** "首选18:00-20:00，其次06:00-09:00。" */
const namedHours = /(\d\d):00-(\d\d):00/g

/** Whether a text sends somebody out for hours of today, or of the day after, that are closed by now. */
function namesClosedHours(text: string, dangers: Dangers, now: Date): boolean {
  const today = midnightOf(dayOf(now))
  return text.split('。').some(sentence => {
    const midnight = sentence.startsWith('明天') ? today + dayMs : today
    return [...sentence.matchAll(namedHours)].some(([, ...hours]) => {
      const [from, until] = hours.map(hour => new Date(midnight + Number(hour) * hourMs))
      return until! > now && !isOpen(dangers, from!, until!)
    })
  })
}

/** What the server says of today beside its warnings, which lead the page; it gives way where it names closed hours. */
export const stillTrue = (outlook: string, dangers: Dangers, now: Date) =>
  namesClosedHours(outlook, dangers, now) ? '' : outlook

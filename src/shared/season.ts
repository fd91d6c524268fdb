import { dayMs, dayOf, midnightOf } from '../base/chinaTime'

/** First and last day on which fishing is forbidden each year, as "02-01/08-31"; it may run over the turn of the year. */
export type Season = string

export const allYear: Season = '01-01/12-31'

export const isSeason = (text: string): text is Season => /^\d\d-\d\d\/\d\d-\d\d$/.test(text)

/** @param day of China, yyyy-MM-dd */
export function isInSeason(season: Season, day: string): boolean {
  const [from = '', to = ''] = season.split('/')
  const date = day.slice('2026-'.length)
  return from <= to ? date >= from && date <= to : date >= from || date <= to
}

const daysAhead = (day: string, days: number) => dayOf(midnightOf(day) + days * dayMs)

/** "2月1日" */
const inWords = (day: string) => `${Number(day.slice(5, 7))}月${Number(day.slice(8))}日`

/** Days of China, yyyy-MM-dd, both included. */
export interface Period {
  from: string
  until: string
}

export const isWithin = ({ from, until }: Period, day: string) => from <= day && day <= until

/** "9月1日至9月30日" */
export const periodInWords = ({ from, until }: Period) => `${inWords(from)}至${inWords(until)}`

/** For how many days it is announced that a water closes. */
const noticeDays = 14

export interface SeasonNotes {
  /** "至8月31日" while it lasts; missing where a place never opens. */
  until?: string
  /** "2月1日起禁钓" when it begins soon. */
  from?: string
}

/** What to say on a day of the seasons that hold at a place. */
export function seasonNotes(seasons: readonly Season[], day: string): SeasonNotes {
  const isClosedOn = (date: string) => seasons.some(season => isInSeason(season, date))
  const isClosed = isClosedOn(day)
  const days = Array.from({ length: isClosed ? 366 : noticeDays }, (_, i) => i + 1)
  const change = days.find(ahead => isClosedOn(daysAhead(day, ahead)) !== isClosed)
  if (change === undefined) return {}
  return isClosed
    ? { until: `至${inWords(daysAhead(day, change - 1))}` }
    : { from: `${inWords(daysAhead(day, change))}起禁钓` }
}

/** What the tags of a place say where nobody may fish now. */
export const closedTag = '禁钓'

/** Instead of advice. */
export const closedText = ({ until = '' }: SeasonNotes) => `此处禁钓${until}，请到附近开放的水域垂钓`

/*
 * Reads how many fish of each species were caught on each day, with defaults for missing fields,
 * and adds the species up into the points of a chart.
 */
import {
  eachOnce,
  listOf,
  named,
  number,
  optional,
  orElse,
  type RecordOf,
  record,
  text,
} from '../../base/readers'
import { formatDateText } from '../../common/format'
import type { CountPoint } from './countChartOption'

const day = { date: text, count: orElse(number, 0) }

const speciesTrend = {
  fishName: orElse(text, '未知鱼种'),
  total: orElse(number, 0),
  bestDate: optional(text),
  days: named('dataList', orElse(listOf(record(day)), [])),
}

/** How much of one species was caught on each day. */
export type SpeciesTrend = RecordOf<typeof speciesTrend>
/**
 * The name is the key, so entries without one share the key '未知鱼种'.
 */
export const readSpeciesTrends = eachOnce(listOf(record(speciesTrend)), ({ fishName }) => fishName)

export const totalOf = (trend: readonly SpeciesTrend[]) => trend.reduce((sum, { total }) => sum + total, 0)

/** Of all these species together, oldest day first. */
export function dailyCatches(trend: readonly SpeciesTrend[]): CountPoint[] {
  const counts = new Map<string, number>()
  for (const { date, count } of trend.flatMap(({ days }) => days)) {
    counts.set(date, (counts.get(date) ?? 0) + count)
  }
  // Compared as text, dates such as 2026-03-07 sort by time because they are padded with zeros.
  // The labels come after the sort, as "3/10" would stand before "3/9".
  return [...counts]
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .map(([date, count]) => ({ label: dayLabel(date), count }))
}

/** "3/7" */
export const dayLabel = (date: string) => formatDateText(date, 'M/d')

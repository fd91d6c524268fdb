import { meanOf } from '../../base/numbers'
import { number } from '../../base/readers'
import { decimalsOf, type IndicatorKey, noValue, type WaterQualityHistoryRecord } from './waterQuality'

/** Missing where the station had no value, or none that is a number. */
export interface Reading {
  time: Date
  value?: number
}

export const indicatorReadings = (records: WaterQualityHistoryRecord[], key: IndicatorKey): Reading[] =>
  records.map(({ detectionTime: time, ...values }) => ({ time, value: number(values[key]) }))

/** Without zeros at the end. */
const formatStatNumber = (value: number) => String(Number(value.toFixed(decimalsOf(value))))

export function indicatorStats(readings: Reading[]) {
  const values = measuredValues(readings)
  if (values.length === 0) return { lowest: noValue, mean: noValue, highest: noValue }
  return {
    lowest: formatStatNumber(Math.min(...values)),
    mean: formatStatNumber(meanOf(values)),
    highest: formatStatNumber(Math.max(...values)),
  }
}

/** How far the last value lies above the mean of all, in per cent. */
export function indicatorChangePercent(readings: Reading[]): number | undefined {
  const values = measuredValues(readings)
  const last = values.at(-1)
  if (last === undefined) return undefined
  const mean = meanOf(values)
  return ((last - mean) / mean) * 100
}

export function trendWord(change: number): string {
  if (change > 10) return '明显上升'
  if (change > 3) return '小幅上升'
  if (change < -10) return '明显下降'
  return change < -3 ? '小幅下降' : '保持稳定'
}

export const changePercentText = (change: number) => `${change > 0 ? '+' : ''}${change.toFixed(1)}%`

const measuredValues = (readings: Reading[]) =>
  readings.flatMap(({ value = 0 }) => (value > 0 ? [value] : []))

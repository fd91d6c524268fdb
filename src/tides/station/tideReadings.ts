import { clockText } from '../../common/days'
import { type HourWindow, windowText } from '../../common/hourWindow'
import { nearestIndex } from '../../common/numbers'
import type { TideDetail, TideHour, TideTurningPoint } from './tideDetail'

export interface TideExtremeRow {
  /** "05:42" */
  time: string
  /** Metres with two decimals. */
  heightText: string
  isHigh: boolean
}

export const clockOf = (seconds: number | undefined) =>
  clockText(seconds === undefined ? undefined : new Date(seconds * 1000))

/** Of the hour whose time is nearest to a moment; the earlier of two that are equally near. */
export function nearestHour(hours: TideHour[], moment: Date): number {
  return nearestIndex(
    hours.map(({ dateTime = 0 }) => dateTime),
    moment.getTime() / 1000,
  )
}

export function heightMetres(hour: TideHour | undefined): number | undefined {
  return hour?.height === undefined ? undefined : hour.height / 100
}

/** Metres that the water rose since the hour before; missing for the day's first hour. */
export function heightChange(hours: TideHour[], index: number): number | undefined {
  const [before, now] = [hours[index - 1]?.height, hours[index]?.height]
  return before === undefined || now === undefined ? undefined : (now - before) / 100
}

/** The day's first hour is judged by the one that follows it. */
export function isRising(hours: TideHour[], index: number): boolean | undefined {
  const change = heightChange(hours, index) ?? heightChange(hours, index + 1)
  return change === undefined ? undefined : change >= 0
}

/** Metres */
export function heightRange(hours: TideHour[]): { highest: number; lowest: number } | undefined {
  const heights = hours.flatMap(hour => heightMetres(hour) ?? [])
  return heights.length === 0 ? undefined : { highest: Math.max(...heights), lowest: Math.min(...heights) }
}

/** High and low waters, told apart by their neighbours; where these don't tell, by the day's mean. */
export function extremeRows({ turningPoints, hours }: TideDetail): TideExtremeRow[] {
  const complete = turningPoints.filter(isComplete)
  const mean = meanHeight(hours) ?? meanHeight(turningPoints) ?? 0
  return complete.map(({ dateTime, height }, i) => {
    const neighbours = [complete[i - 1], complete[i + 1]].filter(each => each !== undefined)
    const higher = neighbours.filter(each => height > each.height).length
    const told = neighbours.length > 0 && (higher === 0 || higher === neighbours.length)
    return {
      time: clockOf(dateTime),
      heightText: (height / 100).toFixed(2),
      isHigh: told ? higher > 0 : height > mean,
    }
  })
}

const isComplete = (point: TideTurningPoint): point is Required<TideTurningPoint> =>
  point.dateTime !== undefined && point.height !== undefined

function meanHeight(points: { height?: number }[]): number | undefined {
  const heights = points.flatMap(({ height }) => height ?? [])
  return heights.length === 0 ? undefined : heights.reduce((sum, height) => sum + height) / heights.length
}

/** "05:00-07:00"; windows without both ends are left out. */
export function windowTexts(windows: HourWindow[]): string[] {
  return windows
    .filter(({ start, end }) => start !== undefined && end !== undefined)
    .map(window => windowText(window))
}

/** @param nowIndex the present hour; missing when the detail is of another day */
export function spotAssessmentText(detail: TideDetail | undefined, nowIndex?: number): string {
  if (!detail) return '请参考满潮/干潮时间安排垂钓活动。'
  const sentences = [
    nowIndex === undefined ? undefined : tideNowText(detail.hours, nowIndex),
    windowsText('最佳垂钓时段', detail.fishingWindows),
    windowsText('赶海推荐', detail.foragingWindows),
  ]
  return sentences.filter(Boolean).join('') || '建议在满潮/干潮转换前后1小时内作钓，鱼情最佳。'
}

function tideNowText(hours: TideHour[], index: number): string | undefined {
  const rising = isRising(hours, index)
  if (rising === undefined) return undefined
  const height = heightMetres(hours[index])
  const heightText = height === undefined ? '' : `，当前潮高 ${height.toFixed(1)}m`
  return `目前正值${rising ? '涨' : '退'}潮期${heightText}。`
}

function windowsText(title: string, windows: HourWindow[]): string | undefined {
  if (windows.length === 0) return undefined
  return `${title}：${windows.map(window => windowText(window, '–')).join('、')}。`
}

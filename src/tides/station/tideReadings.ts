import { type HourWindow, isOver, windowText } from '../../common/hourWindow'
import { type Units, waterHeights } from '../../common/units'
import type { TideDetail } from './tideDetail'

/** "05:00-07:00"; windows without both ends are left out. */
export function windowTexts(windows: HourWindow[]): string[] {
  return windows
    .filter(({ start, end }) => start !== undefined && end !== undefined)
    .map(window => windowText(window))
}

/** The tide now. All of it is missing on other days than today. */
interface Present {
  /** Since the day began. */
  hour?: number
  rising?: boolean
  /** Metres. */
  height?: number
}

export function spotAssessmentText(
  detail: TideDetail | undefined,
  present: Present,
  unit: Units['lengthUnit'],
): string {
  if (!detail) return '请参考满潮/干潮时间安排垂钓活动。'
  // Hours that are over are no longer recommended.
  const isAhead = (window: HourWindow) => !isOver(window, present.hour)
  const fishing = detail.fishingWindows.filter(isAhead)
  const foraging = detail.foragingWindows.filter(isAhead)
  const allOver = fishing.length + foraging.length === 0 && detail.fishingWindows.length > 0
  const sentences = [
    tideNowText(present, unit),
    windowsText('最佳垂钓时段', fishing),
    windowsText('赶海推荐', foraging),
    allOver && '今天的好时段已过。',
  ]
  return sentences.filter(Boolean).join('') || '建议在满潮/干潮转换前后1小时内作钓，鱼情最佳。'
}

function tideNowText({ rising, height }: Present, unit: Units['lengthUnit']): string | undefined {
  if (rising === undefined) return undefined
  const heightText = height === undefined ? '' : `，当前潮高 ${waterHeights.text(height, unit)}`
  return `目前正值${rising ? '涨' : '退'}潮期${heightText}。`
}

function windowsText(title: string, windows: HourWindow[]): string | undefined {
  if (windows.length === 0) return undefined
  return `${title}：${windows.map(window => windowText(window, '–')).join('、')}。`
}

import { type HourWindow, isOver, overText, windowText } from '../../common/hourWindow'
import { type Units, waterHeights } from '../../common/units'
import type { TideDetail } from './tideDetail'

/** "05:00-07:00"; windows without both ends are left out, and those that are over by this hour say so. */
export function windowTexts(windows: HourWindow[], hour?: number): string[] {
  return windows
    .filter(({ start, end }) => start !== undefined && end !== undefined)
    .map(window => windowText(window) + (isOver(window, hour) ? ` ${overText}` : ''))
}

/** Nobody should set out for the flats when the water comes back within an hour. */
export const foragingAhead = ({ foragingWindows }: Pick<TideDetail, 'foragingWindows'>, hour = 0) =>
  foragingWindows.filter(({ start = 0, end = 24 }) => end < start || end - hour >= 1)

/** The tide now. All of it is missing on other days than today. */
interface Present {
  /** Since the day began. */
  hour?: number
  rising?: boolean
  /** Metres. */
  height?: number
  /** Whether the flats may still lie bare. */
  isLowWaterAhead?: boolean
}

export function spotAssessmentText(
  detail: TideDetail | undefined,
  present: Present,
  unit: Units['lengthUnit'],
  /** What the day's hours warn of. */
  warnings: readonly string[] = [],
): string {
  if (!detail) return '请参考满潮/干潮时间安排垂钓活动。'
  // Hours that are over are no longer recommended.
  const fishing = detail.fishingWindows.filter(window => !isOver(window, present.hour))
  const foraging = foragingAhead(detail, present.hour)
  const { fishingWindows, foragingWindows, noForaging, closedShores } = detail
  const anyAhead = fishing.length + foraging.length > 0
  const areOver = (windows: HourWindow[]) =>
    windows.length > 0 && windows.every(window => isOver(window, present.hour))
  const foragingIsOver = areOver(foragingWindows)
  const foragingEndsSoon = foragingWindows.length > 0 && foraging.length === 0 && !foragingIsOver
  const sentences = [
    tideNowText(present, unit),
    ...warnings.map(warning => `${warning}。`),
    windowsText(`${detail.fishName ?? ''}最佳垂钓时段`, fishing),
    windowsText('赶海推荐', foraging),
    noForaging && present.isLowWaterAhead !== false && `不宜赶海：${noForaging}。`,
    foragingEndsSoon && '现在不宜再下滩。',
    anyAhead && foragingIsOver && '今天的赶海时段已过。',
    areOver([...fishingWindows, ...foragingWindows]) && '今天的好时段已过。',
    anyAhead && closedShores.length > 0 && `沿岸禁止垂钓和采捕：${closedShores.join('、')}。`,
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

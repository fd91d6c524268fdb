import { type HourWindow, isOver, overText, windowText } from '../../common/hourWindow'
import { dangerAhead, dangerOf } from '../../common/sky/danger'
import { type Units, waterHeights } from '../../common/units'
import type { TideDetail, TideHour } from './tideDetail'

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
}

export function spotAssessmentText(
  detail: TideDetail | undefined,
  present: Present,
  unit: Units['lengthUnit'],
): string {
  if (!detail) return '请参考满潮/干潮时间安排垂钓活动。'
  // Hours that are over are no longer recommended.
  const fishing = detail.fishingWindows.filter(window => !isOver(window, present.hour))
  const foraging = foragingAhead(detail, present.hour)
  const { fishingWindows, foragingWindows, noForaging, closedShores } = detail
  const danger = dangerBetween(detail.hours, present.hour)
  const anyAhead = fishing.length + foraging.length > 0
  const areOver = (windows: HourWindow[]) =>
    windows.length > 0 && windows.every(window => isOver(window, present.hour))
  const foragingIsOver = areOver(foragingWindows)
  const foragingEndsSoon = foragingWindows.length > 0 && foraging.length === 0 && !foragingIsOver
  const sentences = [
    tideNowText(present, unit),
    danger && `${danger}。`,
    windowsText(`${detail.fishName ?? ''}最佳垂钓时段`, fishing),
    windowsText('赶海推荐', foraging),
    noForaging && `不宜赶海：${noForaging}。`,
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

/**
 * What the hours of a day warn of, in words; empty when it is safe. The hour that has begun still counts.
 * @param now hour of the day; missing on other days than today
 * @param to 24 is the midnight at its end
 */
export function dangerBetween(hours: TideHour[], now?: number, to = 23): string {
  const ahead = hours.flatMap(({ time, weather }, hour) =>
    time && weather && hour >= Math.floor(now ?? 0) && hour <= to
      ? { hour, time, danger: dangerOf(weather) }
      : [],
  )
  // In the second half of an hour the weather of the next one holds.
  const present = now === undefined ? undefined : ahead.findLast(({ hour }) => hour < now + 0.5)
  return dangerAhead(ahead, present?.time)
}

function windowsText(title: string, windows: HourWindow[]): string | undefined {
  if (windows.length === 0) return undefined
  return `${title}：${windows.map(window => windowText(window, '–')).join('、')}。`
}

/*
 * Puts a day's fishing and foraging windows, its warnings and the present tide into one text of
 * advice. Windows that are over are sifted out first; then each possible sentence is either made
 * or left empty, and those that remain are joined. General advice on the turn of the tide comes
 * last, for when there is nothing else to say.
 */
import { type HourWindow, isOver, windowText } from '../../common/hourWindow'
import { type Units, waterHeights } from '../../common/units'
import { foragingText, phaseOf } from './foraging'
import type { TideDetail } from './tideDetail'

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
  // Without a told hour the reason against foraging holds until 24, thus all day.
  const { fishingWindows, foragingWindows, noForaging, noForagingUntil = 24, closedShores } = detail
  // Hours that are over are no longer recommended.
  const fishing = fishingWindows.filter(window => !isOver(window, present.hour))
  // Foraging goes by phase and not by isOver, since people may still be out on the flats shortly
  // after the end and must read that they should return.
  const foraging = foragingWindows.filter(window => phaseOf(window, present.hour) !== 'over')
  const isAny = fishingWindows.length + foragingWindows.length > 0
  const isAnyAhead = fishing.length + foraging.length > 0
  // The order here is the order in the text. Entries that don't apply are false, undefined or
  // empty, and the filter below drops them.
  const sentences = [
    tideNowText(present, unit),
    windowsText(`${detail.fishName ?? ''}最佳垂钓时段`, fishing),
    foragingText(foraging, present.hour),
    noForaging && (present.hour ?? 0) < noForagingUntil && `不宜赶海：${noForaging}。`,
    isAnyAhead && foragingWindows.length > 0 && foraging.length === 0 && '今天的赶海时段已过。',
    isAny && !isAnyAhead && '今天的好时段已过。',
    isAnyAhead && closedShores.length > 0 && `附近以下区域禁止垂钓和采捕：${closedShores.join('、')}。`,
    !isAny && !isForetold(detail) && '还没有天气预报，垂钓和赶海时段未知。',
  ]
  const told = sentences.filter(Boolean).join('')
  // Where a danger closes the shore the empty text is returned as it is; the general advice would
  // otherwise send people fishing there.
  if (told || detail.dangers?.some(({ closes }) => closes.includes('shore'))) return told
  return '建议在满潮/干潮转换前后1小时内作钓，鱼情最佳。'
}

/** Without the weather nobody knows good hours, and a day without any may have some. */
export const isForetold = ({ hours }: Pick<TideDetail, 'hours'>) => hours.some(({ weather }) => weather)

function tideNowText({ rising, height }: Present, unit: Units['lengthUnit']): string | undefined {
  // A height alone gives no sentence; the direction of the tide must be known.
  if (rising === undefined) return undefined
  const heightText = height === undefined ? '' : `，当前潮高 ${waterHeights.text(height, unit)}`
  return `目前正值${rising ? '涨' : '退'}潮期${heightText}。`
}

function windowsText(title: string, windows: HourWindow[]): string | undefined {
  if (windows.length === 0) return undefined
  return `${title}：${windows.map(window => windowText(window, '–')).join('、')}。`
}

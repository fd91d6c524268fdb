import { dayOf, hourOf } from '../../../src/base/chinaTime'
import { type Danger, dangerPause, dangerSentence, dangersToTell } from '../../../src/common/sky/danger'
import { skyShortName } from '../../../src/common/sky/words'
import type { SkyDay, SkyHour } from './sky'

type Hour = Pick<SkyHour, 'time' | 'skycon' | 'precipitation' | 'gust' | 'danger'>
type Day = Pick<SkyDay, 'day' | 'mean'>

const isWet = (hour: Hour) => hour.precipitation > 0

type Clock = (hour: Hour) => string

/** "今天18点前后", "明天6点前后" */
const clockFrom =
  (today: string): Clock =>
  ({ time }) =>
    `${dayOf(time) === today ? '今天' : '明天'}${hourOf(time)}点前后`

/** Nothing when the rain begins with what was told already. */
function rainSentence([first, ...later]: Hour[], clock: Clock, told?: Danger): string | undefined {
  if (first && isWet(first)) {
    const end = later.find(hour => !isWet(hour))
    const fall = first.skycon.includes('SNOW') ? '这场雪' : '这场雨'
    return end ? `${fall}预计${clock(end)}停` : `${fall}还会持续一天以上`
  }
  const start = later.find(isWet)
  if (!start) return '未来24小时没有雨'
  if (start.danger && start.danger === told) return undefined
  return `${clock(start)}有${skyShortName(start.skycon) ?? '雨'}，出门记得带伞`
}

function changeSentence([today, tomorrow]: Day[]): string {
  const change = tomorrow!.mean - today!.mean
  if (Math.abs(change) < 1.5) return '明天气温变化不大'
  return change > 0 ? '明天比今天暖和' : '明天比今天冷，注意添衣'
}

/**
 * The forecast in one sentence, without numbers that would have to follow the user's units. The worst
 * danger that is there or coming stands first, also before lighter rain: a rod draws lightning.
 * @param days from today on
 */
export function forecastSentence(hours: Hour[], days: Day[]): string {
  const ahead = hours.slice(0, 24)
  // So far the end of what comes within a day can be seen.
  const around = hours.slice(0, ahead.length + dangerPause)
  const clock = clockFrom(days[0]!.day)
  const dangers = dangersToTell(ahead)
  const isWindy = ahead.slice(0, 12).some(hour => hour.gust > 40)
  return [
    ...dangers.map(danger => dangerSentence(danger, around, clock, ahead[0]?.time)),
    // Two warnings are enough to read.
    dangers.length < 2 && rainSentence(ahead, clock, dangers[0]),
    dangers.length === 0 && (isWindy ? '阵风较强，岸边作钓注意安全' : changeSentence(days)),
  ]
    .filter(Boolean)
    .join('；')
}

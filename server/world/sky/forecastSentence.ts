import { dayMs, dayOf, hourOf, midnightOf } from '../../../src/base/chinaTime'
import { dangerPause, dangerSentences, dangerTexts, endOf } from '../../../src/common/sky/danger'
import { skyShortName, windGradeOf } from '../../../src/common/sky/words'
import type { SkyDay, SkyHour } from './sky'

type Hour = Pick<SkyHour, 'time' | 'skycon' | 'precipitation' | 'gust' | 'danger'>
type Day = Pick<SkyDay, 'day' | 'mean'>

const isWet = (hour: Hour) => hour.precipitation > 0

type Clock = (hour: Hour) => string

/** "今天18点前后", "明天6点前后" */
const clockFrom =
  (today: string): Clock =>
  ({ time }) => {
    const later = (midnightOf(dayOf(time)) - midnightOf(today)) / dayMs
    return `${['今天', '明天', '后天'][later]}${hourOf(time)}点前后`
  }

/** Nothing when the rain begins with a danger that names it. */
function rainSentence(hours: Hour[], clock: Clock): string | undefined {
  const first = hours.findIndex(isWet)
  const start = hours[first]
  if (!start) return '未来24小时没有雨'
  if (first === 0) {
    const end = hours[endOf(hours, 0, isWet)]
    const fall = start.skycon.includes('SNOW') ? '这场雪' : '这场雨'
    return end ? `${fall}预计${clock(end)}停` : `${fall}还会持续一天以上`
  }
  if (start.danger && /雨|雪/.test(dangerTexts[start.danger])) return undefined
  return `${clock(start)}有${skyShortName(start.skycon) ?? '雨'}，出门记得带伞`
}

function changeSentence([today, tomorrow]: Day[]): string {
  const change = tomorrow!.mean - today!.mean
  if (Math.abs(change) < 1.5) return '明天气温变化不大'
  return change > 0 ? '明天比今天暖和' : '明天比今天冷，注意添衣'
}

/**
 * The forecast in one sentence, without numbers that would have to follow the user's units. The
 * dangers that are there or coming stand first, also before lighter rain: a rod draws lightning.
 * @param days from today on
 * @param ending what `endingHour` gives
 */
export function forecastSentence(hours: Hour[], days: Day[], ending: Hour[] = []): string {
  // So far the end of what comes within a day can be seen.
  const ahead = hours.slice(0, 24 + dangerPause)
  const clock = clockFrom(days[0]!.day)
  const dangers = dangerSentences([...ending, ...ahead], clock, ahead[0]?.time)
  const isWindy = ahead.slice(0, 12).some(({ gust }) => windGradeOf(gust) >= 6)
  return [
    ...dangers,
    // Two warnings are enough to read.
    dangers.length < 2 && rainSentence(ahead, clock),
    dangers.length === 0 && (isWindy ? '阵风较强，岸边作钓注意安全' : changeSentence(days)),
  ]
    .filter(Boolean)
    .join('；')
}

import { dayOf, hourOf } from '../../../src/base/chinaTime'
import { skyShortName } from '../../../src/common/sky/words'
import type { SkyDay, SkyHour } from './sky'

const wet = (hour: SkyHour) => hour.precipitation > 0
const isStorm = (hour: SkyHour) => hour.skycon === 'THUNDER_SHOWER'
const nameOf = (hour: SkyHour) => skyShortName(hour.skycon) ?? '雨'

/** "今天18点", "明天6点" */
function clockOf(hour: SkyHour, first: SkyHour): string {
  const day = dayOf(hour.time) === dayOf(first.time) ? '今天' : '明天'
  return `${day}${Math.floor(hourOf(hour.time))}点`
}

function rainSentence(hours: SkyHour[]): string {
  const [first, ...later] = hours.slice(0, 24) as [SkyHour, ...SkyHour[]]
  const coming = (hour: SkyHour) => `${clockOf(hour, first)}前后有${nameOf(hour)}`
  // A storm is named even when lighter rain comes before it: a rod draws lightning.
  if (wet(first)) {
    const end = later.findIndex(hour => !wet(hour))
    const fall = first.skycon.includes('SNOW') ? '这场雪' : '这场雨'
    if (end < 0) return `${fall}还会持续一天以上`
    const storm = later.slice(end).find(isStorm)
    return `${fall}预计${clockOf(later[end]!, first)}前后停${storm ? `，${coming(storm)}` : ''}`
  }
  const start = later.find(wet)
  if (!start) return '未来24小时没有雨'
  const showers = new Set([start, later.find(isStorm) ?? start])
  return `${[...showers].map(coming).join('，')}，出门记得带伞`
}

function changeSentence([today, tomorrow]: SkyDay[]): string {
  const change = tomorrow!.mean - today!.mean
  if (Math.abs(change) < 1.5) return '明天气温变化不大'
  return change > 0 ? '明天比今天暖和' : '明天比今天冷，注意添衣'
}

/** The forecast in one sentence, without numbers that would have to follow the user's units. */
export function forecastSentence(hours: SkyHour[], days: SkyDay[]): string {
  const windy = hours.slice(0, 12).some(hour => hour.gust > 40)
  return [rainSentence(hours), windy ? '阵风较强，岸边作钓注意安全' : changeSentence(days)].join('；')
}

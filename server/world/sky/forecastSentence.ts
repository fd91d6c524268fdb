import { dayMs, dayOf, hourMs } from '../../../src/base/chinaTime'
import { closes, dangersIn, dangerText, isUnknown } from '../../../src/shared/sky/danger'
import { isDangerous, type Stretch, stretchesBetween } from '../../../src/shared/sky/judgement'
import { endOf } from '../../../src/shared/sky/pauses'
import { clockFrom, nextDay, type Period, warningsOf } from '../../../src/shared/sky/warnings'
import { skyShortName } from '../../../src/shared/sky/words'
import type { Sky, SkyHour } from './Sky'

const isWet = ({ precipitation }: SkyHour) => precipitation > 0

/** Also of rain that comes late in the evening the end can be seen. */
const hoursFrom = (sky: Sky, from: Date) =>
  Array.from({ length: 72 }, (_, i) => sky.at(from.getTime() + i * hourMs) ?? []).flat()

/** Of the rain or snow that falls first in a period, and until when; empty when there is none. */
export function rainInWords(sky: Sky, period: Period): string {
  const hours = hoursFrom(sky, period.from)
  const first = hours.findIndex(isWet)
  const start = hours[first]
  if (!start || start.time >= period.until) return ''
  const clock = clockFrom(period)
  const last = endOf(hours, first, isWet)
  const end = hours[last]
  if (first === 0 && period.isNow) {
    const fall = start.skycon.includes('SNOW') ? '这场雪' : '这场雨'
    return end ? `${fall}预计${clock(end.time)}停` : `${fall}还会持续一天以上`
  }
  // Where it turns into a danger, its end would stand against that of the warning.
  const isMild = !hours.slice(first, last).some(isNamedByWarning)
  const isLong = end && isMild && end.time.getTime() - start.time.getTime() > hourMs
  return `${clock(start.time)}有${skyShortName(start.skycon)}${isLong ? `，预计${clock(end.time)}停` : ''}`
}

function changeSentence(sky: Sky, now: Date): string {
  const [today, tomorrow] = [0, dayMs].map(later => sky.day(dayOf(now.getTime() + later)))
  if (!today || !tomorrow) return ''
  const change = tomorrow.mean - today.mean
  if (Math.abs(change) < 1.5) return '明天气温变化不大'
  const isSummery = tomorrow.mean > 22
  if (change > 0) return isSummery ? '明天比今天热' : '明天比今天暖和'
  return isSummery ? '明天比今天凉快' : '明天比今天冷，注意添衣'
}

/** Whether a warning speaks of the next rain, or all of it falls while nobody should be out. */
function isToldByWarnings(sky: Sky, { from, until }: Period): boolean {
  const hours = hoursFrom(sky, from)
  const rain = hours.slice(hours.findIndex(isWet))
  const first = rain[0]
  if (!first || first.time >= until) return false
  const end = rain.findIndex(hour => !isWet(hour))
  return isNamedByWarning(first) || rain.slice(0, end).every(isClosed)
}

const isClosed = (hour: SkyHour) => dangersIn(hour).some(danger => closes(danger, 'shore'))

const isNamedByWarning = (hour: SkyHour) => dangersIn(hour).some(danger => /雨|雪/.test(dangerText(danger)))

const isBadWeather = ({ closes, dangers }: Stretch) =>
  closes.includes('shore') && dangers.some(({ danger }) => danger !== 'flood' && !isUnknown(danger))

/** Metres from which people ask how high the waves are, though nothing is closed yet. */
const notable = 1.5

/** "浪1.7米，还在涨"; nothing in a calm, and where no waves of the sea come. */
export function wavesInWords(sky: Sky, time: Date): string {
  const waves = sky.at(time)?.waves
  if (!sky.knowsWaves || waves === undefined || waves < notable) return ''
  const later = Math.max(...[3, 6, 9, 12].map(hours => sky.at(time.getTime() + hours * hourMs)?.waves ?? 0))
  return `浪${waves.toFixed(1)}米${later >= waves + 0.2 ? '，还在涨' : ''}`
}

/** From this chance on pages call rain possible. */
const possible = 0.3

/** Of a day on which none is forecast for any hour. */
function chanceInWords(sky: Sky, now: Date): string {
  const hours = hoursFrom(sky, now).slice(0, 24)
  const isLikely = hours.some(({ chanceOfRain = 0 }) => chanceOfRain >= possible)
  const isFrost = hours.length > 0 && hours.every(({ temperature }) => temperature < 0)
  return `未来24小时${isLikely ? '可能有' : '没有'}${isFrost ? '雪' : '雨'}`
}

/** The forecast in one sentence beside its warnings, without numbers that would have to follow the user's units. */
export function forecastSentence(sky: Sky, now: Date): string {
  const period = nextDay(now)
  const dangers = sky.dangersOn(dayOf(now))
  // Whoever waits for the end of bad weather needs no other one.
  const isRainTold = stretchesBetween(dangers, now, now).some(isBadWeather) || isToldByWarnings(sky, period)
  return [
    !isRainTold && (rainInWords(sky, period) || chanceInWords(sky, now)),
    wavesInWords(sky, now),
    warningsOf(dangers.filter(isDangerous), period).length === 0 && changeSentence(sky, now),
  ]
    .filter(Boolean)
    .join('；')
}

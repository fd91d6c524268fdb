import { clockOf, dayMs, hourMs, midnightOf } from '../../../src/base/chinaTime'
import { concernsEverybody } from '../../../src/shared/sky/danger'
import { isDangerous, stretchesBetween } from '../../../src/shared/sky/judgement'
import { restOf, warningsOf } from '../../../src/shared/sky/warnings'
import { skyShortName, windDirectionName, windGradeOf } from '../../../src/shared/sky/words'
import { hPa } from '../../../src/shared/unitFactors'
import type { BySeason, Species } from '../fish/species'
import { waterAt } from '../geography/waterAt'
import { rainInWords } from '../sky/forecastSentence'
import type { Ice } from '../sky/ice'
import { tideStationFor } from '../tides/tideStations'
import { appetiteIn, dayIndex } from './biteIndex'
import { type BiteSituation, isSafeNow, type Outing, presentHour } from './biteSituation'
import { type GoldenWindow, goldenWindows } from './goldenWindows'

/**
 * What an experienced friend would say: whether, when, where and with what. Phones put the warnings before this.
 */
export function fishingAdvice(situation: BiteSituation): string {
  const { windows, ahead } = situation
  const warned = sentence(riverWarning(situation))
  const when = timing(situation) + tomorrowInWords(situation)
  if (windows.length === 0) return warned + when
  // In a thunderstorm, or just before it, nobody hears where to stand.
  if (!isSafeNow(situation)) return warned + when + sentence(iceInWords(situation))
  // In the evening nobody is sent out for the hours of the morning.
  const outlook = ahead.length > 0 ? verdict(situation) + conditions(situation) : ''
  return warned + outlook + when + tactics(situation)
}

/** Whether a day has no recommended hours because of dangers, and not since nobody knows its weather. */
export function isDangerousDay({ sky, day, now }: Outing): boolean {
  const { from, until } = restOf(day, now)
  return stretchesBetween(sky.dangersOn(day), from, until).some(
    each => each.isForEverybody && isDangerous(each),
  )
}

/** Of a day without any hour for which somebody could be sent out. */
const unfit = (situation: BiteSituation) =>
  isDangerousDay({ ...situation, now: undefined }) ? '全天不宜出钓。' : '天气情况不明，暂不推荐时段。'

/** When to go tomorrow, once today's best hours are over; and that a ban begins then, however early it is. */
export function tomorrowInWords(situation: BiteSituation): string {
  const { ahead, hours, closesTomorrow } = situation
  if (closesTomorrow) return '明天起此处禁钓。'
  if (ahead.length > 0) return ''
  const tomorrow = situation.tomorrow()
  if (!tomorrow) return ''
  const [best] = tomorrow.windows
  const [rest] = goldenWindows(hours, presentHour(situation) + 1)
  // Nobody is sent home to wait for a day that is worse than what is left of this one.
  const isBetter = rest && rest.avgScore > Math.max(worthwhile, best?.avgScore ?? 0)
  if (!best && !isDangerousDay(tomorrow)) return ''
  return (
    (isBetter ? `${windowText(rest)}仍好过明天。` : '') +
    (best ? `明天${choiceOf(tomorrow)}。${sentence(warningOfTomorrow(situation))}` : '明天不宜出钓。')
  )
}

/** Whoever goes in the morning is still out at noon. What begins today or soon after is told with today's warnings. */
function warningOfTomorrow({ sky, day, now = new Date(midnightOf(day)) }: BiteSituation): string {
  const told = restOf(day, now).until
  const later = sky.dangersOn(day).filter(({ from }) => from >= told)
  const until = new Date(midnightOf(day) + 2 * dayMs)
  return warningsOf(later, { from: now, until, isNow: true }).join('；')
}

function choiceOf({ windows }: BiteSituation): string {
  const [first, second] = windows.map(windowText)
  return second ? `首选${first}，其次${second}` : `首选${first}`
}

/** Nobody is asked to stay for less; hours around a danger have less, too. */
const worthwhile = 25

export function verdict(situation: BiteSituation): string {
  const { sky, species, hours, windows } = situation
  if (windows.length === 0) return unfit(situation)
  const index = dayIndex(hours)
  const noon = hours[12]!.sky
  const water = noon.waterTemperature
  if (appetiteIn(sky, noon, species) < 0.35) {
    const reason = water < species.warmth[1] ? '偏低' : '偏高'
    return `水温对${species.name}${reason}，口很轻，不值得专程跑一趟。`
  }
  if (index >= 72) return `${species.name}活跃，值得出钓。`
  if (index >= 58) return `${species.name}口不错，卡准时段就有收获。`
  return index >= 42 ? `${species.name}口一般，守住好时段。` : `${species.name}口偏差，出钓要有耐心。`
}

export function conditions(situation: BiteSituation): string {
  const { hours, windows, ahead } = situation
  // Within a window nobody wants to hear how it began.
  const hour = Math.max(presentHour(situation), (ahead[0] ?? windows[0])?.startHour ?? 12)
  const { sky } = hours[hour]!
  const change = hours[18]!.sky.pressure - hours[6]!.sky.pressure
  const pressure = change > 2 * hPa ? '气压回升' : change < -2 * hPa ? '气压走低' : '气压平稳'
  const wind = `${windDirectionName(sky.windDirection)}${windGradeOf(sky.windSpeed)}级`
  const air = `${clock(hour)}前后${skyShortName(sky.skycon)}，${wind}，${pressure}，水温${sky.waterTemperature.toFixed(0)}°C。`
  return air + tideInWords(situation)
}

/** The high waters for which one can still go, and safely: not one in a thunderstorm. Empty where none are known. */
export function tideInWords({ highWaters, sky, now = new Date(0) }: BiteSituation): string {
  const around = (high: Date, hours: number) => new Date(high.getTime() + hours * hourMs)
  const isWorthIt = (high: Date) => high > now && sky.isSafe(around(high, -1), around(high, 1))
  const times = highWaters.filter(isWorthIt).map(clockOf).join('、')
  if (!times) return ''
  const { name, accuracy } = tideStationFor(sky.place)!
  return `${name}${accuracy === 'measured' ? '' : '估算'}满潮${times}，涨尾退头口最好。`
}

const clock = (hour: number) => `${String(hour).padStart(2, '0')}:00`
export const windowText = ({ startHour, endHour }: GoldenWindow) => `${clock(startHour)}-${clock(endHour)}`

function timing(situation: BiteSituation): string {
  const { windows, ahead } = situation
  if (windows.length === 0) return unfit(situation)
  const [first, ...others] = ahead.map(windowText)
  if (!first) return '今天的好时段已过。'
  return others.length > 0 ? `首选${first}，其次${others.join('、')}。` : `首选${first}。`
}

function inSeason({ species, hours, day }: BiteSituation, texts: BySeason): string {
  // While the water grows warmer, fish come to the shallows long before it is as warm as in the autumn.
  const isRising = ['02', '03', '04', '05', '06', '07'].includes(day.slice(5, 7))
  return inWater(species, hours[12]!.sky.waterTemperature, texts, isRising)
}

/** The first of the pair while the water is cool for the species, the second while it is warm. */
export function inWater<T>(
  { warmth: [, goodFrom, goodTo] }: Species,
  water: number,
  pair: readonly [T, T],
  isRising = false,
): T {
  return pair[water < goodFrom + (isRising ? 0 : (goodTo - goodFrom) * 0.45) ? 0 : 1]
}

function adviceFor({ species, method }: BiteSituation) {
  const chosen = { t: species.float, l: species.lure, h: species.sea }[method]
  return chosen ?? species.float ?? species.lure ?? species.sea
}

export function whereToFish(situation: BiteSituation): string {
  // Most sea fish are sought on reefs or from boats.
  if (situation.species.sea && isRoughFor(situation)) return '避风的内湾和港池'
  const spot = adviceFor(situation)?.spot
  return spot ? inSeason(situation, spot) : ''
}

export function baitToUse(situation: BiteSituation): string {
  const bait = adviceFor(situation)?.bait ?? ''
  return typeof bait === 'string' ? bait : inSeason(situation, bait)
}

/** Nobody can know from afar whether ice carries, so no word calls it safe. */
const iceTexts: Record<Ice, string> = {
  none: '',
  thin: '水边可能结了薄冰，不要踩上冰面',
  thick: '上冰前先探冰，避开冰缝和有水流的地方',
  rotting: '冰已化酥，看着厚也不要踩上去',
  unknown: '上冰前先探冰',
}

const iceInWords = ({ species, sky, day }: BiteSituation) => (species.sea ? '' : iceTexts[sky.iceOn(day)])

const carriesNobody: Ice[] = ['thin', 'rotting']

/** Dangers of the water itself, which no list of the sky's dangers has. */
export const waterWarning = (situation: BiteSituation) =>
  [
    riverWarning(situation),
    carriesNobody.includes(situation.sky.iceOn(situation.day)) && iceInWords(situation),
  ]
    .filter(Boolean)
    .join('；')

/** Sea fishing has no gear on the page, so its bait is named here. */
function tactics(situation: BiteSituation): string {
  // Nobody is told where to stand on a lake that freezes over.
  const ice = iceInWords(situation)
  if (ice) return sentence(ice)
  const bait = situation.method === 'h' ? `，用${baitToUse(situation)}` : ''
  return `钓位选${whereToFish(situation)}${bait}。`
}

export const sentence = (text: string) => text && `${text}。`

/** The dangers that are still to come that day. */
export const warning = ({ sky, day, now }: Outing) =>
  warningsOf(sky.dangersOn(day), restOf(day, now)).join('；')

/** Millimetres within a day after which rivers come up before anybody has read a gauge, if there is one at all. */
const raisesRivers = 20

export function riverWarning({ sky, day, now }: BiteSituation): string {
  const isFloodTold = sky
    .dangersOn(day)
    .some(({ dangers }) => dangers.some(({ danger }) => danger === 'flood'))
  if (!now || isFloodTold) return ''
  const fallen = Array.from({ length: 24 }, (_, i) => {
    const { precipitation = 0, skycon = '' } = sky.at(now.getTime() - i * hourMs) ?? {}
    return skycon.includes('SNOW') ? 0 : precipitation
  })
  if (fallen.reduce((sum, each) => sum + each) < raisesRivers) return ''
  const water = waterAt(sky.place)
  return water && !('rings' in water) ? '一天内雨大，江河可能涨水，先看水势再下竿' : ''
}

const airAhead = (situation: BiteSituation) =>
  situation.hours.slice(Math.max(0, presentHour(situation))).map(({ sky }) => sky)

/** Whether boats and reefs are closed at some time, or nobody knows. */
function isRoughFor({ sky, day, now }: BiteSituation): boolean {
  const { from, until } = restOf(day, now)
  return stretchesBetween(sky.dangersOn(day), from, until).some(({ dangers }) =>
    dangers.some(({ danger }) => !concernsEverybody(danger)),
  )
}

/** What the day is like for whoever goes fishing, apart from its dangers: the weather, and how the fish bite. */
export function dayInWords(situation: BiteSituation): string {
  const { sky, day, now, ahead } = situation
  const warmest = Math.max(...airAhead(situation).map(({ temperature }) => temperature))
  const air =
    rainInWords(sky, restOf(day, now)) ||
    (warmest > 33 && '天热，避开正午，多带水') ||
    (warmest < 8 && '天冷，注意保暖') ||
    ''
  return (
    sentence(iceInWords(situation)) +
    sentence(air) +
    (ahead.length > 0 ? verdict(situation) : timing(situation))
  )
}

/** For the page's gear card. */
export function gearAdvice(situation: BiteSituation) {
  const { float, lure } = situation.species
  return {
    taidiao: float && {
      bait_type: inSeason(situation, float.bait),
      line_group: float.line,
      hook_selection: float.hook,
      target_fish: float.alsoCatches,
    },
    lure: lure && {
      lure_recommendation: inSeason(situation, lure.bait),
      line_selection: lure.line,
      spot: inSeason(situation, lure.spot),
      rod_reel: lure.rod,
    },
  }
}

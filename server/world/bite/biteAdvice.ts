import { clockOf, dayMs, dayOf, hourMs, midnightOf, nearestHour } from '../../../src/base/chinaTime'
import { briefly, isUnknown } from '../../../src/shared/sky/danger'
import { isDangerous, isOpen, type Stretch, stretchesBetween } from '../../../src/shared/sky/judgement'
import { restOf, warningsOf } from '../../../src/shared/sky/warnings'
import { skyShortName, windDirectionName, windGradeOf } from '../../../src/shared/sky/words'
import { hPa } from '../../../src/shared/unitFactors'
import type { BySeason, Species } from '../fish/species'
import { rainInWords, wavesInWords } from '../sky/forecastSentence'
import type { Ice } from '../sky/ice'
import { floodsBanks, raisesRivers, type Sky } from '../sky/Sky'
import { tideStationFor } from '../tides/tideStations'
import { appetiteIn, dayIndex } from './biteIndex'
import { type BiteSituation, isSafeNow, type Outing, presentHour } from './biteSituation'
import { type GoldenWindow, goldenWindows } from './goldenWindows'

/**
 * What an experienced friend would say: whether, when, where and with what. Phones put the warnings before this.
 */
export function fishingAdvice(situation: BiteSituation): string {
  const { windows, ahead } = situation
  const warned = [riverInWords, bankInWords].map(tell => sentence(tell(situation))).join('')
  const when = timing(situation) + tomorrowInWords(situation)
  if (windows.length === 0) return warned + when
  // In a thunderstorm, or just before it, nobody hears where to stand.
  if (!isSafeNow(situation)) return warned + when + sentence(iceInWords(situation))
  // In the evening nobody is sent out for the hours of the morning.
  const outlook = ahead.length > 0 ? verdict(situation) + conditions(situation) : ''
  return warned + outlook + when + tactics(situation)
}

/** What closes a day, or what is left of it, where people would fish. */
function closingDangers({ sky, day, now }: Outing) {
  const { from, until } = restOf(day, now)
  return stretchesBetween(sky.dangersOn(day), from, until).filter(
    each => each.closes.includes(sky.ground) && isDangerous(each),
  )
}

/** Whether a day has no recommended hours because of dangers, and not since nobody knows its weather. */
export const isDangerousDay = (outing: Outing) => closingDangers(outing).length > 0

/** "风大浪急、有大雨" */
const reasonsOf = (outing: Outing) =>
  [
    ...new Set(
      closingDangers(outing).flatMap(({ dangers }) =>
        dangers.flatMap(({ danger }) => (isUnknown(danger) ? [] : briefly(danger))),
      ),
    ),
  ].join('、')

/** Of a day without any hour for which somebody could be sent out. */
const unfit = (situation: BiteSituation) =>
  isDangerousDay({ ...situation, now: undefined }) ? '全天不宜出钓。' : '天气情况不明，暂不推荐时段。'

/** What is left of today and worth more than tomorrow: nobody is sent home to wait for a worse day. */
function betterRest({ hours, now }: BiteSituation, tomorrow?: BiteSituation): GoldenWindow | undefined {
  const [rest] = goldenWindows(hours, presentHour({ now }) + 1)
  return rest && rest.avgScore > Math.max(worthwhile, tomorrow?.windows[0]?.avgScore ?? 0) ? rest : undefined
}

/** When to go tomorrow, once today's best hours are over; and that a ban begins then, however early it is. */
export function tomorrowInWords(situation: BiteSituation): string {
  const { ahead, closesTomorrow } = situation
  if (closesTomorrow) return '明天起此处禁钓。'
  if (ahead.length > 0) return ''
  const tomorrow = situation.tomorrow()
  if (!tomorrow) return ''
  const isAny = tomorrow.windows.length > 0
  if (!isAny && !isDangerousDay(tomorrow)) return ''
  const rest = betterRest(situation, tomorrow)
  return (
    (rest ? `今天${windowText(rest)}口差些，但仍比明天好。` : '') +
    (isAny
      ? `明天${choiceOf(tomorrow)}。${sentence(warningOfTomorrow(situation, tomorrow))}`
      : `明天不宜出钓：${reasonsOf(tomorrow)}。`)
  )
}

/** Whoever goes in the morning is still out at noon. What is over by then is told with today's warnings alone. */
function warningOfTomorrow(
  { sky, day, now = new Date(midnightOf(day)) }: BiteSituation,
  next: BiteSituation,
) {
  const midnight = midnightOf(next.day)
  const first = Math.min(...next.windows.slice(0, 2).map(({ startHour }) => startHour))
  const until = new Date(midnight + dayMs)
  const told = restOf(day, now).until
  const isUntold = ({ from, until }: Stretch) =>
    from >= told || until === undefined || until.getTime() > midnight + first * hourMs
  const untold = sky.dangersHere(day).filter(isUntold)
  return warningsOf(untold, { from: now, until, isNow: true }).join('；')
}

function choiceOf({ windows }: BiteSituation): string {
  const [first, second] = windows.map(windowText)
  return second ? `首选${first}，其次${second}` : `首选${first}`
}

/** The hours for which the advice sends somebody out. */
function namedHours(situation: BiteSituation): { from: Date; until: Date }[] {
  const { ahead, day } = situation
  const hoursOn = (day: string) => (window: GoldenWindow) => ({
    from: new Date(midnightOf(day) + window.startHour * hourMs),
    until: new Date(midnightOf(day) + window.endHour * hourMs),
  })
  if (ahead.length > 0) return ahead.map(hoursOn(day))
  const tomorrow = situation.closesTomorrow ? undefined : situation.tomorrow()
  const rest = betterRest(situation, tomorrow)
  return [
    ...(rest ? [hoursOn(day)(rest)] : []),
    ...(tomorrow ? tomorrow.windows.slice(0, 2).map(hoursOn(tomorrow.day)) : []),
  ]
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
    return `水温对${species.name}来说${reason}，口很轻，不值得专程跑一趟。`
  }
  if (index >= 72) return `${species.name}活跃，值得出钓。`
  if (index >= 58) return `${species.name}开口不错，卡准时段就有收获。`
  return index >= 42 ? `${species.name}开口一般，守住好时段。` : `${species.name}开口较差，要有耐心。`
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
  const waves = situation.species.sea ? sentence(wavesInWords(situation.sky, sky.time)) : ''
  return air + waves + tideInWords(situation)
}

/** The high waters for which one can still go, and safely: not one in a thunderstorm. */
export function tideInWords({ highWaters, sky, species, now = new Date(0) }: BiteSituation): string {
  if (!species.sea) return ''
  const port = tideStationFor(sky.place)
  if (!port) return '附近没有潮汐站，潮时未知。'
  const around = (high: Date, hours: number) => new Date(high.getTime() + hours * hourMs)
  const isWorthIt = (high: Date) => high > now && sky.isSafe(around(high, -1), around(high, 1))
  const times = highWaters.filter(isWorthIt).map(clockOf).join('、')
  if (!times) return ''
  return `${port.name}${port.accuracy === 'measured' ? '' : '估算'}满潮${times}，涨尾退头口最好。`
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

/** Where to stand in exactly the hours that the advice names: most sea fish are sought on reefs or from boats. */
export function whereToFish(situation: BiteSituation, advice = adviceFor(situation)): string {
  const { sky, species } = situation
  const hours = namedHours(situation)
  if (!advice || hours.length === 0) return ''
  if (riverInWords(situation)) return '鱼塘和水库的岸边'
  const isCalm = hours.every(({ from, until }) => {
    const dangers = sky.dangersOn(dayOf(from))
    return isOpen(dangers, 'reef', from, until) && isOpen(dangers, 'boat', from, until)
  })
  return species.sea && !isCalm ? '避风的内湾和港池' : inSeason(situation, advice.spot)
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
  rotting: '冰已经酥了，看着厚也不要上冰',
  unknown: '上冰前先探冰',
}

export const iceAt = (sky: Sky, day: string): string => iceTexts[sky.iceOn(day)]
const iceInWords = ({ species, sky, day }: BiteSituation) => (species.sea ? '' : iceAt(sky, day))

const carriesNobody: Ice[] = ['thin', 'rotting']

/** The most millimetres of rain that are on their way down a river at any hour until tomorrow evening. */
function rainAhead({ sky, day, now }: Outing): number {
  const first = nearestHour(now ?? midnightOf(day)).getTime()
  const hours = Array.from({ length: 36 }, (_, i) => new Date(first + i * hourMs))
  return Math.max(...hours.map(time => sky.rainUntil(time)))
}

/** For whoever is away from any water: which way he must not go. */
function riverInWords(outing: Outing): string {
  const { riverNearby: river } = outing
  if (!river || !(river.isInFlood || rainAhead(outing) >= raisesRivers)) return ''
  return `附近${river.name}${river.isInFlood ? '水情危险' : '可能涨水'}，不要去江河边，改去鱼塘和水库`
}

/** Of a river at which somebody means to stand. */
export function bankInWords(outing: Outing): string {
  const { river } = outing.sky
  const rain = river ? rainAhead(outing) : 0
  if (rain < raisesRivers) return ''
  const rise = rain >= floodsBanks ? '三天雨量超过100毫米，可能漫滩' : '雨量大，江河可能涨水'
  return river?.readAt ? rise : `${rise}，附近没有水位站`
}

/** Of ice that carries nobody; the rest of the winter needs no warning. */
export const iceWarning = (situation: BiteSituation) =>
  carriesNobody.includes(situation.sky.iceOn(situation.day)) ? iceInWords(situation) : ''

/** Sea fishing has no gear on the page, so its bait is named here. */
function tactics(situation: BiteSituation): string {
  // Nobody is told where to stand on a lake that freezes over.
  const ice = iceInWords(situation)
  if (ice) return sentence(ice)
  const bait = situation.method === 'h' ? `，用${baitToUse(situation)}` : ''
  const where = whereToFish(situation)
  return where && `钓位选${where}${bait}。`
}

export const sentence = (text: string) => text && `${text}。`

/** The dangers that are still to come that day. */
export const warning = ({ sky, day, now }: Outing) =>
  warningsOf(sky.dangersHere(day), restOf(day, now)).join('；')

const airAhead = (situation: BiteSituation) =>
  situation.hours.slice(Math.max(0, presentHour(situation))).map(({ sky }) => sky)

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
      spot: whereToFish(situation, lure),
      rod_reel: lure.rod,
    },
  }
}

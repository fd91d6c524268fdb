import { clockOf, dayMs, dayOf, hourOf, midnightOf } from '../../../src/base/chinaTime'
import type { Position } from '../../../src/base/coordinates'
import { meanOf } from '../../../src/base/numbers'
import { briefly, dangerAhead, dangerPause, isDangerousFrom } from '../../../src/common/sky/danger'
import { skyShortName, windDirectionName, windGradeOf } from '../../../src/common/sky/words'
import { hPa } from '../../../src/common/units'
import type { BySeason, FishingMethod, Species } from '../fish/species'
import { isClosed } from '../geography/banZones'
import { tideStationFor } from '../tides/tideStations'
import { appetiteAt, type BiteHour, biteDay, dayIndex, highWaters } from './biteIndex'
import { type GoldenWindow, goldenWindows, isAhead } from './goldenWindows'

interface Outing {
  place: Position
  /** Of China, yyyy-MM-dd. */
  day: string
  species: Species
  method: FishingMethod
}

export interface BiteSituation extends Outing {
  /** 24 of them, from 00:00. */
  hours: readonly BiteHour[]
  /** Nobody may fish there from the next day on. */
  closesTomorrow: boolean
  /** The hour that it is on this day; -1 before it begins. */
  now: number
  /** Of the whole day, best first. */
  windows: readonly GoldenWindow[]
  /** Those that are still to come. */
  ahead: readonly GoldenWindow[]
  /** For sea fish alone. */
  highWaters: readonly Date[]
}

/**
 * How one species bites at one place on one day. Spots, tide stations, reports and the fishing index all take their
 * hours from here, so that none of them contradicts another. Where fishing is forbidden that day there is nothing to tell.
 * @param now hour of the day; without it the whole day is still to come
 */
export function biteSituation(outing: Outing, now = -1): BiteSituation | undefined {
  const { place, day, species } = outing
  if (isClosed(place, day)) return undefined
  const hours = biteDay(place, day, species)
  const windows = goldenWindows(hours)
  const ahead = windows.filter(window => isAhead(window, now))
  return {
    ...outing,
    hours,
    closesTomorrow: isClosed(place, dayAfter(day)),
    now,
    windows,
    ahead,
    highWaters: species.sea ? highWaters(place, day) : [],
  }
}

const dayAfter = (day: string) => dayOf(midnightOf(day) + dayMs)

/** What an experienced friend would say: whether, when, where and with what. */
export function fishingAdvice(situation: BiteSituation, present?: Date): string {
  const { windows, ahead, hours, now } = situation
  const when = timing(situation) + tomorrowInWords(situation)
  const skies = hours.map(({ sky }) => sky)
  const isDangerous = now >= 0 && isDangerousFrom(skies, now)
  // In a thunderstorm, or just before it, nobody hears where to stand.
  if (windows.length === 0 || isDangerous) return warning(situation, present) + when
  // In the evening nobody is sent out for the hours of the morning.
  const outlook = ahead.length > 0 ? verdict(situation) + conditions(situation) : ''
  return warning(situation, present) + outlook + when + tactics(situation)
}

/** Of a day that is dangerous from hour to hour. */
const unfit = '全天不宜出钓。'

/** When to go tomorrow, once today's best hours are over; and that a ban begins then, however early it is. */
export function tomorrowInWords({ ahead, hours, closesTomorrow, now, ...outing }: BiteSituation): string {
  if (closesTomorrow) return '明天起此处禁钓。'
  if (ahead.length > 0) return ''
  const tomorrow = biteSituation({ ...outing, day: dayAfter(outing.day) })
  const best = tomorrow?.windows[0]
  const [rest] = goldenWindows(hours, now + 1)
  // Nobody is sent home to wait for a day that is worse than what is left of this one.
  const isBetter = rest && rest.avgScore > Math.max(worthwhile, best?.avgScore ?? 0)
  return (
    (isBetter ? `${windowText(rest)}仍好过明天。` : '') +
    (best ? `明天首选${windowText(best)}${threatsAround(best, tomorrow!.hours)}。` : '明天不宜出钓。')
  )
}

/** Dangers on the way there and back. */
function threatsAround({ startHour, endHour }: GoldenWindow, hours: readonly BiteHour[]): string {
  const around = hours.slice(Math.max(0, startHour - dangerPause), endHour + dangerPause)
  const threats = new Set(around.flatMap(({ sky }) => sky.danger ?? []))
  return threats.size > 0 ? `，但前后${[...threats].map(briefly).join('、')}` : ''
}

/** Nobody is asked to stay for less; hours around a danger have less, too. */
const worthwhile = 25

export function verdict({ species, hours, windows }: BiteSituation): string {
  if (windows.length === 0) return unfit
  const index = dayIndex(hours)
  const water = hours[12]!.sky.waterTemperature
  if (appetiteAt(water, species) < 0.35) {
    const reason = water < species.warmth[1] ? '偏低' : '偏高'
    return `水温对${species.name}${reason}，口很轻，不值得专程跑一趟。`
  }
  if (index >= 72) return `${species.name}活跃，值得出钓。`
  if (index >= 58) return `${species.name}口不错，卡准时段就有收获。`
  return index >= 42 ? `${species.name}口一般，守住好时段。` : `${species.name}口偏差，出钓要有耐心。`
}

export function conditions(situation: BiteSituation): string {
  const { hours, now, windows, ahead } = situation
  // Within a window nobody wants to hear how it began.
  const hour = Math.max(now, (ahead[0] ?? windows[0])?.startHour ?? 12)
  const { sky } = hours[hour]!
  const change = hours[18]!.sky.pressure - hours[6]!.sky.pressure
  const pressure = change > 2 * hPa ? '气压回升' : change < -2 * hPa ? '气压走低' : '气压平稳'
  const wind = `${windDirectionName(sky.windDirection)}${windGradeOf(sky.windSpeed)}级`
  const air = `${clock(hour)}前后${skyShortName(sky.skycon)}，${wind}，${pressure}，水温${sky.waterTemperature.toFixed(0)}°C。`
  return air + tideInWords(situation)
}

/** The high waters for which one can still go, and safely: not one in a thunderstorm. Empty where none are known. */
export function tideInWords({ place, highWaters, hours, now }: BiteSituation): string {
  const isWorthIt = (high: Date) => {
    const hour = Math.floor(hourOf(high))
    return hour >= now && !hours.slice(Math.max(0, hour - 1), hour + 2).some(({ sky }) => sky.danger)
  }
  const times = highWaters.filter(isWorthIt).map(clockOf).join('、')
  return times && `${tideStationFor(place)!.name}满潮${times}，涨尾退头口最好。`
}

const clock = (hour: number) => `${String(hour).padStart(2, '0')}:00`
export const windowText = ({ startHour, endHour }: GoldenWindow) => `${clock(startHour)}-${clock(endHour)}`

function timing({ windows, ahead }: BiteSituation): string {
  if (windows.length === 0) return unfit
  const [first, ...others] = ahead.map(windowText)
  if (!first) return '今天的黄金时段已过。'
  return others.length > 0 ? `首选${first}，其次${others.join('、')}。` : `首选${first}。`
}

const inSeason = ({ species, hours }: BiteSituation, texts: BySeason) =>
  inWater(species, hours[12]!.sky.waterTemperature, texts)

/** The first text of the pair while the water is cool for the species, the second while it is warm. */
export function inWater({ warmth: [, goodFrom, goodTo] }: Species, water: number, texts: BySeason): string {
  return texts[water < goodFrom + (goodTo - goodFrom) * 0.45 ? 0 : 1]
}

function adviceFor({ species, method }: BiteSituation) {
  const chosen = { t: species.float, l: species.lure, h: species.sea }[method]
  return chosen ?? species.float ?? species.lure ?? species.sea
}

export function whereToFish(situation: BiteSituation): string {
  const spot = adviceFor(situation)?.spot
  return spot ? inSeason(situation, spot) : ''
}

export function baitToUse(situation: BiteSituation): string {
  const bait = adviceFor(situation)?.bait ?? ''
  return typeof bait === 'string' ? bait : inSeason(situation, bait)
}

/** Nobody is told where to stand on a lake that freezes over. */
const mayFreeze = ({ species, hours }: BiteSituation) =>
  !species.sea && hours[12]!.sky.waterTemperature < 4 && meanOf(hours.map(({ sky }) => sky.temperature)) < 0

/** Sea fishing has no gear on the page, so its bait is named here. */
function tactics(situation: BiteSituation): string {
  if (mayFreeze(situation)) return '水边可能结了薄冰，不要踩上冰面。'
  const bait = situation.method === 'h' ? `，用${baitToUse(situation)}` : ''
  return `钓位选${whereToFish(situation)}${bait}。`
}

/**
 * Of what is still to come.
 * @param present the full hour whose weather holds now
 */
export function warning({ method, hours, now }: BiteSituation, present?: Date): string {
  const skies = hours.slice(Math.max(0, now)).map(({ sky }) => sky)
  const danger = dangerAhead(skies, present)
  if (danger) return `${danger}。`
  const gust = windGradeOf(Math.max(...skies.map(sky => sky.gust)))
  return method === 'h' && gust >= 6 ? `阵风可达${gust}级，不要上礁和出船。` : ''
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

import { clockOf, dayMs, dayOf, midnightOf, minuteMs } from '../../../src/base/chinaTime'
import { dangerText } from '../../../src/shared/sky/danger'
import { type Stretch, stretchesBetween } from '../../../src/shared/sky/judgement'
import type { SunTimes } from '../../../src/shared/sky/sun'
import { type Ebb, ebbsOf, type Level, levelsBetween, type TurningPoint } from './tidePredictions'
import { flatsOf, type TideStation } from './tideStations'

/** A time on the flats, at whose end people turn back. Both are milliseconds since 1970, as are all moments here. */
interface Outing {
  from: number
  until: number
}

interface Foraging {
  outings: Outing[]
  /** Why there are none, until nobody asks any more: the last low water is over, and no bare ground to be seen. */
  whyNot?: { text: string; until: number }
}

interface ShoreDay {
  /** yyyy-MM-dd */
  day: string
  sun: SunTimes
  dangers: readonly Stretch[]
}

interface BareEbb extends Ebb {
  /** When the ground lies bare, and will until everybody is back. */
  bare: number[]
  /** Those of them by daylight. */
  light: number[]
}

/** From one moment that is looked at to the next. */
const step = 5 * minuteMs

/** Of bare ground, daylight and safe weather, that much is left to whoever turns back. */
const wayBack = 30 * minuteMs

/** The tide may come so much earlier than the estimate for a port without a gauge. */
const marginOfEstimates = 30 * minuteMs

/** Nobody walks out for less, and in its last half hour phones send nobody out any more. */
const leastStay = 45 * minuteMs

/**
 * Families go by these hours. Each outing lies between a high water and the low one after it, as the sea then comes in
 * behind whoever is still out there.
 */
export function foragingOn(station: TideStation, shore: ShoreDay): Foraging {
  if (station.accuracy === 'rough') {
    const text = '潮时只有粗略估算，算不准返回时间，请查当地潮汐表'
    return { outings: [], whyNot: { text, until: midnightOf(shore.day) + dayMs } }
  }
  const ebbs = ebbsOf(station, shore.day).map((ebb): BareEbb => {
    const bare = bareMoments(station, ebb)
    return { ...ebb, bare, light: bare.filter(time => isLight(shore.sun, time)) }
  })
  const isSafe = (time: number) => dangersWithin(shore, { from: time, until: time }).length === 0
  const outings = ebbs.flatMap(({ light }) => outingsWithin(light.filter(isSafe)))
  return outings.length > 0 ? { outings } : { outings, whyNot: whyNobodyGoes(station, shore, ebbs) }
}

function bareMoments(station: TideStation, { high, low }: Ebb): number[] {
  const ground = flatsOf(station)
  if (low.height > ground) return []
  const margin = station.accuracy === 'measured' ? 0 : marginOfEstimates
  const levels = levelsBetween(station, high.time, new Date(low.time.getTime() + wayBack), step)
  const isBare = (i: number) => (levels[i]?.height ?? ground) <= ground
  return levels.flatMap(({ time }, i) =>
    time.getTime() + margin <= low.time.getTime() && isBare(i) && isBare(i + (margin + wayBack) / step)
      ? time.getTime()
      : [],
  )
}

const isLight = ({ sunrise, sunset }: SunTimes, time: number) =>
  sunrise !== undefined &&
  sunset !== undefined &&
  time >= sunrise.getTime() &&
  time + wayBack <= sunset.getTime()

const dangersWithin = ({ dangers }: ShoreDay, { from, until }: Outing) =>
  stretchesBetween(dangers, new Date(from), new Date(until + wayBack)).filter(({ closes }) =>
    closes.includes('flats'),
  )

function outingsWithin(moments: number[]): Outing[] {
  const outings: Outing[] = []
  for (const time of moments) {
    const last = outings.at(-1)
    if (last?.until === time - step) last.until = time
    else outings.push({ from: time, until: time })
  }
  return outings.filter(({ from, until }) => until - from >= leastStay)
}

function whyNobodyGoes(station: TideStation, shore: ShoreDay, all: BareEbb[]): Foraging['whyNot'] {
  const { day, sun } = shore
  // Of a low water after midnight people ask when the ground lies bare before, or when the day has no other.
  const isOfDay = ({ low, bare }: BareEbb) => [low.time, ...bare].some(time => dayOf(time) === day)
  const ebbs = all.some(isOfDay) ? all.filter(isOfDay) : all
  const lastOf = (some: Ebb[]) => Math.max(...some.map(({ low }) => low.time.getTime()))

  const forbidden = ebbs.filter(({ light }) => outingsWithin(light).length > 0)
  if (forbidden.length > 0)
    return { text: forbidden.map(ebb => dangerIn(shore, ebb)).join('；'), until: lastOf(forbidden) }

  const ground = flatsOf(station)
  const daylight = sun.sunrise && sun.sunset ? levelsBetween(station, sun.sunrise, sun.sunset, step) : []
  const covered = daylight.findLast(({ height }) => height <= ground)?.time.getTime() ?? 0
  const text = covered > 0 ? whyTooBriefly(daylight, ground) : whyNeverBare(day, ebbs)
  return { text, until: Math.max(lastOf(ebbs), covered) }
}

/** "09:52干潮前后有雷阵雨，打雷立即收竿离开水边" */
function dangerIn(shore: ShoreDay, { low, light }: BareEbb): string {
  const [stretch] = dangersWithin(shore, { from: light[0]!, until: light.at(-1)! })
  const latest = stretch!.dangers.findLast(({ from }) => from <= low.time) ?? stretch!.dangers[0]!
  return `${clockFrom(shore.day, low)}干潮前后${dangerText(latest.danger)}`
}

/** @param daylight from sunrise to sunset, with bare ground at some time */
function whyTooBriefly(daylight: Level[], ground: number): string {
  const [first, second] = daylight
  const [last, before] = daylight.toReversed()
  if (first!.height <= ground)
    return second!.height > first!.height ? '天亮后滩涂露出时正在涨潮' : '天亮后不久就开始涨潮'
  if (last!.height <= ground && before!.height > last!.height) return '滩涂露出时天快黑了'
  return '滩涂只露出片刻'
}

function whyNeverBare(day: string, ebbs: BareEbb[]): string {
  const timesOf = (some: Ebb[]) => some.map(({ low }) => clockFrom(day, low)).join('、')
  const inTheDark = ebbs.filter(({ bare }) => bare.length > 0)
  if (inTheDark.length > 0) return `${timesOf(inTheDark)}干潮，滩涂只在夜里露出`
  const isOfDay = ebbs.some(({ low }) => dayOf(low.time) === day)
  return `${isOfDay ? '' : timesOf(ebbs)}干潮时水位仍高，滩涂不露出`
}

/** "07:05"; phones ask for tomorrow's tides, too, so other days have a date. */
const clockFrom = (day: string, { time }: TurningPoint) =>
  (dayOf(time) === day ? '' : `${Number(dayOf(time).slice(8))}日`) + clockOf(time)

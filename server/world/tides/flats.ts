import { clockOf, dayOf, minuteMs } from '../../../src/base/chinaTime'
import { dangerTexts } from '../../../src/common/sky/danger'
import { type Stretch, stretchesBetween } from '../../../src/common/sky/judgement'
import type { SunTimes } from '../../../src/common/sky/sun'
import { type Ebb, ebbsOf, type Level, levelsBetween, type TurningPoint } from './tidePredictions'
import { flatsOf, type TideStation } from './tideStations'

/** A time on the flats, at whose end people turn back. Both are milliseconds since 1970, as are all moments here. */
export interface Outing {
  from: number
  until: number
}

export interface Foraging {
  outings: Outing[]
  /** Why there are none. */
  whyNot?: string
}

interface ShoreDay {
  /** yyyy-MM-dd */
  day: string
  sun: SunTimes
  /** When nobody should be there. */
  dangers: readonly Stretch[]
}

/** From one moment that is looked at to the next. */
const step = 5 * minuteMs

/** Of bare ground, daylight and safe weather, that much is left to whoever turns back. */
const wayBack = 30 * minuteMs

/** Nobody walks out for less. */
const leastStay = 30 * minuteMs

/**
 * Families go by these hours. Each outing lies between a high water and the low one after it, as the sea then comes in
 * behind whoever is still out there.
 */
export function foragingOn(station: TideStation, { day, sun, dangers }: ShoreDay): Foraging {
  const dangersBetween = (from: number, until: number) =>
    stretchesBetween(dangers, new Date(from), new Date(until + wayBack))
  const ebbs = ebbsOf(station, day).map(ebb => {
    const bare = bareMoments(station, ebb)
    return { ...ebb, bare, light: bare.filter(time => isLight(sun, time)) }
  })
  const outings = ebbs.flatMap(({ light }) =>
    outingsWithin(light.filter(time => dangersBetween(time, time).length === 0)),
  )
  if (outings.length > 0) return { outings }

  const forbidden = ebbs.flatMap(({ low, light }) =>
    outingsWithin(light).map(({ from, until }) => {
      const [stretch] = dangersBetween(from, until)
      const latest = stretch?.dangers.findLast(spell => spell.from <= low.time) ?? stretch?.dangers[0]
      return `${clockFrom(day, low)}干潮前后${latest ? dangerTexts[latest.danger] : '天气未知'}`
    }),
  )
  return { outings, whyNot: forbidden.join('；') || whyNeverBare(station, day, sun, ebbs) }
}

/** When the ground lies bare while the water falls, and will until everybody is back. */
function bareMoments(station: TideStation, { high, low }: Ebb): number[] {
  const ground = flatsOf(station)
  if (low.height > ground) return []
  const levels = levelsBetween(station, high.time, new Date(low.time.getTime() + wayBack), step)
  const isBare = (i: number) => (levels[i]?.height ?? ground) <= ground
  return levels.flatMap(({ time }, i) =>
    time <= low.time && isBare(i) && isBare(i + wayBack / step) ? time.getTime() : [],
  )
}

const isLight = ({ sunrise, sunset }: SunTimes, time: number) =>
  sunrise !== undefined &&
  sunset !== undefined &&
  time >= sunrise.getTime() &&
  time + wayBack <= sunset.getTime()

function outingsWithin(moments: number[]): Outing[] {
  const outings: Outing[] = []
  for (const time of moments) {
    const last = outings.at(-1)
    if (last?.until === time - step) last.until = time
    else outings.push({ from: time, until: time })
  }
  return outings.filter(({ from, until }) => until - from >= leastStay)
}

/** Of a day whose weather keeps nobody away. */
function whyNeverBare(
  station: TideStation,
  day: string,
  { sunrise, sunset }: SunTimes,
  ebbs: (Ebb & { bare: number[] })[],
): string {
  const ground = flatsOf(station)
  const isBare = (level?: Level) => level !== undefined && level.height <= ground
  const daylight = sunrise && sunset ? levelsBetween(station, sunrise, sunset, step) : []
  if (isBare(daylight[0])) return '天亮后滩涂露出时正在涨潮'
  if (isBare(daylight.at(-1))) return '滩涂露出时天快黑了'
  if (daylight.some(isBare)) return '滩涂只露出片刻'

  const timesOf = (some: Ebb[]) => some.map(({ low }) => clockFrom(day, low)).join('、')
  const inTheDark = ebbs.filter(({ bare }) => bare.some(time => dayOf(time) === day))
  if (inTheDark.length > 0) return `${timesOf(inTheDark)}干潮，滩涂只在天黑时露出`
  const hasLowWater = ebbs.some(({ low }) => dayOf(low.time) === day)
  return hasLowWater ? '干潮时水位仍高，滩涂不露出' : `${timesOf(ebbs)}才干潮，此前滩涂不露出`
}

/** "07:05"; phones ask for tomorrow's tides, too, so other days have a date. */
const clockFrom = (day: string, { time }: TurningPoint) =>
  (dayOf(time) === day ? '' : `${Number(dayOf(time).slice(8))}日`) + clockOf(time)

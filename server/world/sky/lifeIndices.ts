import { midnightText } from '../../../src/base/chinaTime'
import { greatest } from '../../../src/base/numbers'
import type { SkyDay } from './Sky'

/** Texts from the lowest bound upwards. */
type Levels = [from: number, desc: string][]

const dressing: Levels = [
  [Number.NEGATIVE_INFINITY, '寒冷'],
  [5, '冷'],
  [12, '较冷'],
  [18, '凉爽'],
  [22, '舒适'],
  [27, '热'],
  [32, '炎热'],
]
const ultraviolet: Levels = [
  [0, '最弱'],
  [2, '弱'],
  [4, '中等'],
  [6, '强'],
  [9, '很强'],
]
const coldRisk: Levels = [
  [0, '少发'],
  [7, '较易发'],
  [10, '易发'],
  [13, '极易发'],
]
const carWashing: Levels = [
  [0, '适宜'],
  [0.2, '较适宜'],
  [0.4, '较不适宜'],
  [0.6, '不适宜'],
]
const comfort: Levels = [
  [Number.NEGATIVE_INFINITY, '很冷'],
  [5, '冷'],
  [13, '凉爽'],
  [18, '舒适'],
  [27, '热'],
  [33, '闷热'],
]

/** The index is a share of the scale, which the app draws as a bar. */
function level(levels: Levels, value: number | undefined) {
  if (value === undefined) return {}
  const place = levels.findLastIndex(([from]) => value >= from)
  return { index: ((place + 1) / levels.length).toFixed(2), desc: levels[place]![1] }
}

/** How the air feels to somebody who sits in it for hours; the rank runs from 1, bad, to 5, good. */
export function comfortAt(apparentTemperature: number) {
  const place = comfort.findLastIndex(([from]) => apparentTemperature >= from)
  return { desc: comfort[place]![1], rank: [1, 2, 4, 5, 3, 1][place]! }
}

const warmest = (day: SkyDay) => Math.max(...day.hours.map(hour => hour.apparentTemperature))

/** °C; a front makes the air swing as the course of a clear day does, and frost chills as much. */
const chill = (day: SkyDay) => Math.max(day.highest - day.lowest, -day.mean)

/** Rain today or tomorrow spoils a washed car, and frost shuts its doors. */
const carTrouble = (days: SkyDay[], i: number) =>
  days[i]!.highest < 2 ? 1 : greatest(days.slice(i, i + 2).map(day => day.chanceOfRain))

export function lifeIndices(days: SkyDay[]) {
  const series = (levels: Levels, value: (day: SkyDay, i: number) => number | undefined) =>
    days.map((day, i) => ({ date: midnightText(day.day), ...level(levels, value(day, i)) }))
  return {
    dressing: series(dressing, day => day.mean),
    ultraviolet: series(ultraviolet, day => greatest(day.hours.map(hour => hour.uv))),
    coldRisk: series(coldRisk, chill),
    carWashing: series(carWashing, (_, i) => carTrouble(days, i)),
    comfort: series(comfort, warmest),
  }
}

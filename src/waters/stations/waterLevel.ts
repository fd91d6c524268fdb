import { readGcj02 } from '../../base/coordinates'
import {
  eachOnce,
  flat,
  isTrue,
  listOf,
  listOrNone,
  moment,
  number,
  optional,
  orElse,
  type RecordOf,
  record,
  tagTexts,
  text,
  textOrEmpty,
  wholeRecord,
} from '../../base/readers'
import { dash } from '../../common/format'
import { fastRise, isFlood } from '../../shared/sky/flood'
import { judged } from '../../shared/sky/judgement'
import type { Reading } from './indicatorStatistics'

const levelReading = { z: optional(number), rz: optional(number), tm: moment }

const levelDetail = {
  source: optional(text),
  name: optional(text),
  /** Its district, and the river with all that flows into it. */
  addv: optional(text),
  hnnm: optional(text),
  tags: orElse(tagTexts, []),
  position: optional(flat(readGcj02)),
  /** Metres, as are all that follow. */
  currentHigh: optional(number),
  /** Since the day before. */
  currentDiffHigh: optional(number),
  avgHigh: optional(number),
  maxHigh: optional(number),
  minHigh: optional(number),
  tm: optional(moment),
  /** Much rain has fallen since. */
  mayHaveRisen: isTrue,
  /** What to know before stepping onto it; empty while there is none. */
  ice: textOrEmpty,
  typeCode: optional(number),
  ...judged,
  recordList: orElse(listOf(record(levelReading), wholeRecord), []),
}
export type WaterLevelDetail = RecordOf<typeof levelDetail>
export const readLevelDetail = record(levelDetail)

const basinStation = { code: text, name: optional(text) }
export type BasinStation = RecordOf<typeof basinStation>
export const readBasinStations = eachOnce(listOrNone(record(basinStation)), ({ code }) => code)

/** Rivers tell their level as "z", reservoirs as "rz". */
export const levelReadings = ({ typeCode, recordList }: WaterLevelDetail): Reading[] =>
  recordList.map(({ tm: time, z, rz }) => ({ time, value: typeCode === 1 ? (z ?? rz) : (rz ?? z) }))

export const formatLevel = (metres?: number) => metres?.toFixed(2) ?? dash

export function levelRange({ maxHigh, minHigh }: WaterLevelDetail): string {
  return formatLevel(maxHigh === undefined || minHigh === undefined ? undefined : maxHigh - minHigh)
}

interface Trend {
  label: string
  colour?: string
  way: 'up' | 'down' | 'level'
}

/** Whatever the last reading says. */
export const risenSince: Trend = { label: '可能已上涨', colour: '#f97316', way: 'up' }

/** @param change in metres since the day before */
export function waterLevelTrend(change?: number): Trend {
  if (change === undefined) return { label: dash, way: 'level' }
  if (change > fastRise) return { label: '快速上涨', colour: '#ef4444', way: 'up' }
  if (change > 0.1) return { label: '缓慢上涨', colour: '#f97316', way: 'up' }
  if (change < -0.5) return { label: '快速下降', colour: '#3b82f6', way: 'down' }
  if (change < -0.1) return { label: '缓慢下降', colour: '#06b6d4', way: 'down' }
  return { label: '基本稳定', colour: '#10b981', way: 'level' }
}

export function waterLevelAlert(change = 0) {
  if (change > fastRise)
    return {
      title: '水位快速上涨',
      message: '近期可能有降雨，水位上涨较快，请注意安全。',
      text: '#dc2626',
      background: '#fee2e2',
    }
  if (change < -0.5)
    return {
      title: '水位快速下降',
      message: '水位下降较快，水域面积可能缩小。',
      text: '#2563eb',
      background: '#deebff',
    }
  return undefined
}

const floodWords = { title: '水情危险，不宜垂钓', hint: '水流急，浅滩随时会被淹没，请远离岸边' }

/** Where the server hasn't judged the river, the phone looks at its levels. */
export function floodWarning(level: WaterLevelDetail): typeof floodWords | undefined {
  const { dangers, currentDiffHigh: change, typeCode } = level
  if (dangers) return undefined
  const levels = levelReadings(level).flatMap(({ value }) => value ?? [])
  return isFlood({ levels, change, isRiver: typeCode === 1 }) ? floodWords : undefined
}

const risen = { title: '水位可能已经上涨', hint: '读数以后雨大，先不要去水边' }
const rising = { title: '水在涨，不宜垂钓', hint: '不要下河滩，等水位稳定了再去' }

/** Why nobody is told where to stand, though no danger is told. */
export function whyNoAdvice({ mayHaveRisen, ice, currentDiffHigh = 0, typeCode }: WaterLevelDetail) {
  if (mayHaveRisen) return risen
  if (ice) return { title: '水面可能有冰', hint: ice }
  return typeCode === 1 && currentDiffHigh > fastForRivers ? rising : undefined
}

/** Metres within a day by which lakes flood their shallows, and rivers their banks. */
const fastForRivers = 0.3

export function fishingAdviceFor(change: number) {
  if (change > fastForRivers)
    return {
      spots: '新淹没的浅滩、草丛、灌木区',
      method: '使用浮钓或半水钓法，钓边、钓浅',
      bait: '使用香味浓的饵料，鱼类觅食积极',
    }
  if (change < -0.3)
    return {
      spots: '深水区、水库大坝、河道主航道',
      method: '使用底钓，钓远、钓深',
      bait: '使用味道清淡的饵料',
    }
  return { spots: '常规钓点、老钓位', method: '根据鱼情选择钓法', bait: '使用常规饵料即可' }
}

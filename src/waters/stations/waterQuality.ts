import {
  listOrNone,
  moment,
  number,
  optional,
  type Reader,
  type RecordOf,
  record,
  text,
  wholeRecord,
} from '../../base/readers'
import { dash } from '../../common/format'

export const indicators = {
  temperature: { label: '水温', unit: '°C' },
  ph: { label: 'pH值', unit: '无量纲' },
  oxygen: { label: '溶解氧', unit: 'mg/L' },
  conductivity: { label: '电导率', unit: 'μS/cm' },
  turbid: { label: '浊度', unit: 'NTU' },
  permanganate: { label: '高锰酸盐指数', unit: 'mg/L' },
  ammoniaNitrogen: { label: '氨氮', unit: 'mg/L' },
  phosphorus: { label: '总磷', unit: 'mg/L' },
  nitrogen: { label: '总氮', unit: 'mg/L' },
  chlorophyll: { label: '叶绿素a', unit: 'mg/L' },
  algaeDensity: { label: '蓝藻密度', unit: 'cells/L' },
}
export type IndicatorKey = keyof typeof indicators

export const indicatorSections: { title: string; keys: IndicatorKey[] }[] = [
  { title: '基本指标', keys: ['temperature', 'ph', 'oxygen', 'conductivity'] },
  { title: '水质指标', keys: ['turbid', 'permanganate', 'ammoniaNitrogen', 'phosphorus'] },
  { title: '营养指标', keys: ['nitrogen', 'chlorophyll', 'algaeDensity'] },
]

/** A number, or the station's own words: "7.50", "--" for no value, "*" for one that is not judged. */
type Measured = number | string
const measured: Reader<Measured> = value => (typeof value === 'number' ? number(value) : text(value))

const indicatorValues = {
  temperature: optional(measured),
  ph: optional(measured),
  oxygen: optional(measured),
  conductivity: optional(measured),
  turbid: optional(measured),
  permanganate: optional(measured),
  ammoniaNitrogen: optional(measured),
  phosphorus: optional(measured),
  nitrogen: optional(measured),
  chlorophyll: optional(measured),
  algaeDensity: optional(measured),
} satisfies Record<IndicatorKey, Reader<Measured>>

const qualityRecord = {
  ...indicatorValues,
  detectionTime: optional(moment),
  quality: optional(text),
  siteStatus: optional(text),
}
/** What a station measured last. */
type WaterQualityRecord = RecordOf<typeof qualityRecord>

const qualityStation = {
  source: optional(text),
  name: optional(text),
  province: optional(text),
  basin: optional(text),
  waterQualityRecord: optional(record(qualityRecord)),
}
export type WaterQualityStation = RecordOf<typeof qualityStation>
export const readQualityStation = record(qualityStation)

/** Without a time there is no place for it on a curve. */
const historyRecord = { ...indicatorValues, detectionTime: moment }
export type WaterQualityHistoryRecord = RecordOf<typeof historyRecord>
export const readQualityHistory = listOrNone(record(historyRecord), wholeRecord)

/** Stands where a station gives no value. */
export const noValue = '*'

export function formatIndicatorValue(value?: Measured): string {
  if (value === undefined || value === dash) return noValue
  return typeof value === 'number' ? value.toFixed(decimalsOf(value)) : value
}

interface QualityClass {
  name: string
  colour: string
}

const qualityClasses: QualityClass[] = [
  { name: 'Ⅰ', colour: '#10b981' },
  { name: 'Ⅱ', colour: '#3b82f6' },
  { name: 'Ⅲ', colour: '#eab308' },
  { name: 'Ⅳ', colour: '#f97316' },
  { name: 'Ⅴ', colour: '#ef4444' },
  { name: '劣Ⅴ', colour: '#9333ea' },
]

/** @param quality the class by number or name; one that the app does not know is shown as the server writes it */
export function qualityClass(quality?: string): { label: string; colour?: string } {
  if (quality === undefined) return { label: dash }
  const known = qualityClasses.find(({ name }, i) => quality === name || quality === String(i + 1))
  return { label: `${known?.name ?? quality}类`, colour: (known ?? qualityClasses[2])?.colour }
}

const stateColours: Record<string, string> = { 维护: '#6b7280', 异常: '#ef4444' }

export function stationState(latest?: WaterQualityRecord): { label: string; colour?: string } {
  if (!latest) return { label: dash }
  const label = latest.siteStatus ?? '正常'
  return { label, colour: stateColours[label] ?? '#10b981' }
}

/** Behind the point: two digits of what is less than a tenth say something, too. */
export const decimalsOf = (value: number) =>
  value > 0 && value < 0.1 ? 1 - Math.floor(Math.log10(value)) : 2

import { normalizeHeading360 } from '../../base/numbers'
import { kmh, valueIn } from '../unitFactors'

const skyNames = {
  CLEAR_DAY: ['晴', '晴天'],
  CLEAR_NIGHT: ['晴', '晴夜'],
  PARTLY_CLOUDY_DAY: ['多云', '多云'],
  PARTLY_CLOUDY_NIGHT: ['多云', '多云'],
  CLOUDY: ['阴', '阴天'],
  LIGHT_HAZE: ['轻度雾霾', '轻雾'],
  MODERATE_HAZE: ['重度雾霾', '中雾'],
  HEAVY_HAZE: ['重度雾霾', '重雾'],
  LIGHT_RAIN: ['小雨', '小雨'],
  MODERATE_RAIN: ['中雨', '中雨'],
  HEAVY_RAIN: ['大雨', '大雨'],
  STORM_RAIN: ['暴雨', '暴雨'],
  FOG: ['雾', '雾'],
  LIGHT_SNOW: ['小雪', '小雪'],
  MODERATE_SNOW: ['中雪', '中雪'],
  HEAVY_SNOW: ['大雪', '大雪'],
  STORM_SNOW: ['暴雪', '暴雪'],
  DUST: ['浮尘', '浮尘'],
  SAND: ['沙尘', '沙尘'],
  WIND: ['大风', '大风'],
  THUNDER_SHOWER: ['雷阵雨', '雷阵雨'],
  HAIL: ['冰雹', '冰雹'],
  SLEET: ['雨夹雪', '雨夹雪'],
} as const

/** A sky condition, by the code that the server sends and the pictures are named after. */
export type Skycon = keyof typeof skyNames

export function isSkycon(code: string): code is Skycon {
  return Object.hasOwn(skyNames, code)
}

/** The name of a sky; undefined for a code that isn't known. */
export function skyShortName(code: string): string | undefined {
  return isSkycon(code) ? skyNames[code][0] : undefined
}

/** The name as catch records write it ("晴天" rather than "晴"). */
export function skyLongName(code: string): string | undefined {
  return isSkycon(code) ? skyNames[code][1] : undefined
}

/** Rain of any strength; odd spellings count, too. */
export function isRainSkycon(code: string): boolean {
  const sky = code.toUpperCase()
  return sky.includes('RAIN') || sky === 'THUNDER_SHOWER' || sky === 'SLEET'
}

type WindGrade = [upTo: number, description: string, grade: number]

/** Speeds in km/h. A calm counts as grade 1, too. */
const windGrades: WindGrade[] = [
  [2, '风平浪静', 1],
  [6, '微风徐徐', 1],
  [12, '微风拂面', 2],
  [19, '树叶摇摆', 3],
  [30, '树枝摇动', 4],
  [40, '风力强劲', 5],
  [51, '撑伞困难', 6],
  [62, '撑伞困难', 7],
  [75, '行走困难', 8],
  [87, '强度极烈', 9],
  [103, '暴风毁树', 10],
  [117, '暴风毁树', 11],
  [132, '飓风', 12],
  [149, '台风', 13],
  [166, '强台风', 14],
  [183, '强台风', 15],
  [201, '超强台风', 16],
  [220, '超强台风', 17],
]
const strongestWind: WindGrade = [Number.POSITIVE_INFINITY, '极强台风', 18]

function windGradeRow(speed: number): WindGrade {
  const told = valueIn(kmh, speed)
  return windGrades.find(([upTo]) => told <= upTo) ?? strongestWind
}

/** @param speed in m/s */
export function windGradeOf(speed: number): number {
  return windGradeRow(speed)[2]
}

/**
 * What a wind does, in four characters: "树叶摇摆".
 * @param speed in m/s
 */
export function windGradeDescription(speed: number): string {
  return windGradeRow(speed)[1]
}

/** Each name reaches up to its angle, the angle included. */
const windDirections: [upTo: number, name: string][] = [
  [22.5, '北'],
  [67.5, '东北'],
  [112.5, '东'],
  [157.5, '东南'],
  [202.5, '南'],
  [247.5, '西南'],
  [292.5, '西'],
  [337.5, '西北'],
]

/** Where the wind comes from, without the "风" behind it. */
export function windDirectionShortName(degrees: number): string {
  const angle = normalizeHeading360(degrees)
  return windDirections.find(([upTo]) => angle <= upTo)?.[1] ?? '北'
}

export function windDirectionName(degrees: number): string {
  return `${windDirectionShortName(degrees)}风`
}

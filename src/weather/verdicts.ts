import { dash } from '../common/format'
import { precipitationIntensityText } from '../common/sky/airTexts'

/** Each text holds for values below its bound; the last has none. */
type Verdicts = [below: number, text: string][]

const judge = (value: number | undefined, verdicts: Verdicts) =>
  value === undefined ? dash : (verdicts.find(([below]) => value < below)?.[1] ?? dash)

/** As the percentage is shown. */
const judgePercent = (fraction: number | undefined, verdicts: Verdicts) =>
  judge(fraction === undefined ? undefined : Math.round(fraction * 100), verdicts)

const rest = Number.POSITIVE_INFINITY

export const pressureComment = (pascals: number | undefined) =>
  judge(pascals, [
    [100500, '气压偏低不稳定'],
    [101800, '气压平稳'],
    [rest, '气压偏高稳定'],
  ])

export const temperatureComment = (celsius: number | undefined) =>
  judge(celsius, [
    [0, '寒冷结冰风险'],
    [10, '偏冷注意保暖'],
    [24, '体感较舒适'],
    [30, '偏暖注意补水'],
    [rest, '炎热注意防晒'],
  ])

/** Without a chance (0..1), the present strength decides. */
export function precipitationComment(millimetresPerHour: number | undefined, chance: number | undefined) {
  if (chance === undefined) {
    return millimetresPerHour === undefined ? dash : `强度 ${precipitationIntensityText(millimetresPerHour)}`
  }
  return judgePercent(chance, [
    [10, '几乎不降水'],
    [30, '降水可能性低'],
    [60, '有降水可能'],
    [80, '较大可能降水'],
    [rest, '极可能降水'],
  ])
}

export const cloudCoverText = (fraction: number | undefined) =>
  judge(fraction, [
    [0.1, '晴空万里'],
    [0.3, '少云'],
    [0.7, '多云'],
    [0.87, '大部多云'],
    [rest, '阴天'],
  ])

/** Damp air is only close while it is warm. */
export const humidityComment = (fraction: number | undefined, celsius = 20) =>
  judgePercent(fraction, [
    [30, '空气偏干燥'],
    [60, '湿度较舒适'],
    [80, '空气偏潮湿'],
    [rest, celsius < 20 ? '空气很潮湿' : '闷湿体感明显'],
  ])

export const visibilityComment = (metres: number | undefined) =>
  judge(metres, [
    [2000, '能见较差'],
    [5000, '略有遮挡'],
    [10_000, '能见较好'],
    [rest, '视野清晰'],
  ])

/** The first advice whose words occur in a level's description. */
function adviceFor(desc: string, advices: [words: string[], advice: string][], otherwise: string): string {
  return advices.find(([words]) => words.some(word => desc.includes(word)))?.[1] ?? otherwise
}

export const noCarWash = '暂缓洗车'

/** What to do about a life index, from its level in words. */
export function lifeIndexAdvice(key: string, desc: string): string {
  switch (key) {
    case 'dressing':
      return adviceFor(
        desc,
        [
          [['寒'], '建议羽绒服'],
          [['冷', '凉'], '建议长袖'],
          [['热'], '注意防晒'],
        ],
        '舒适穿搭',
      )
    case 'ultraviolet':
      return adviceFor(
        desc,
        [
          [['强'], '加强防晒'],
          [['弱'], '放心出行'],
        ],
        '注意防晒',
      )
    case 'coldRisk':
      return adviceFor(desc, [[['易', '高'], '注意保暖']], '注意通风')
    case 'carWashing':
      return adviceFor(
        desc,
        [
          [['不适宜', '不宜', '较差'], noCarWash],
          [['适宜', '好'], '建议洗车'],
          [['差'], noCarWash],
        ],
        '择时洗车',
      )
    default:
      return '体感良好'
  }
}

/** At most three characters: "较适宜" becomes "适宜". */
export function lifeIndexLevelText(desc: string, index: string): string {
  const bare = desc.replace(/[最较偏度]/g, '').trim()
  return bare.slice(0, 3) || (index ? `等级 ${index}` : dash)
}

/** What a day's weather means for fishing, unless the server has a word of its own. */
export function dayWeatherAdvice(day: {
  suggestion?: string
  temperature?: { min?: number; max?: number }
}): string {
  if (day.suggestion) return day.suggestion
  const { min, max } = day.temperature ?? {}
  const [low, high] = [min ?? max, max ?? min]
  const mean = low === undefined || high === undefined ? undefined : (low + high) / 2
  if (mean !== undefined && mean > 30) return '天气炎热,建议清晨或傍晚作钓'
  if (mean !== undefined && mean < 10) return '天气寒冷,注意保暖'
  return '天气适宜,适合作钓'
}

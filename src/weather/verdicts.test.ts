/*
 * Pins the Chinese texts that judge weather figures, mostly with values at or just beside the
 * bounds where one text gives way to the next. Tables feed several functions through the same
 * assertions, and missing values are checked along with them.
 */
import { expect, test } from 'vitest'
import {
  cloudCoverText,
  dayWeatherAdvice,
  humidityComment,
  lifeIndexAdvice,
  lifeIndexLevelText,
  precipitationComment,
  pressureComment,
  temperatureComment,
  visibilityComment,
} from './verdicts'

// A bound belongs to the text above it: 100500 is already calm. Humidity is rounded to a whole
// percent first, so 0.794 is 79 and 0.795 is 80; cloud cover is compared unrounded.
test.each([
  [
    '气压',
    pressureComment,
    [100499, 100500, 101799, 101800],
    ['气压偏低不稳定', '气压平稳', '气压平稳', '气压偏高稳定'],
  ],
  [
    '温度',
    temperatureComment,
    [-0.1, 9.9, 23.9, 24, 30],
    ['寒冷结冰风险', '偏冷注意保暖', '体感较舒适', '偏暖注意补水', '炎热注意防晒'],
  ],
  ['云量', cloudCoverText, [-1, 0.1, 0.869, 0.87, 1.3], ['晴空万里', '少云', '大部多云', '阴天', '阴天']],
  [
    '湿度',
    humidityComment,
    [0.29, 0.594, 0.794, 0.795],
    ['空气偏干燥', '湿度较舒适', '空气偏潮湿', '闷湿体感明显'],
  ],
  ['能见度', visibilityComment, [1999, 2000, 5000, 10_000], ['能见较差', '略有遮挡', '能见较好', '视野清晰']],
])('%s is judged at its borders', (_, comment, values, expected) => {
  // The wrapper matters: map would pass the index as a second argument, which humidityComment
  // would take for the temperature.
  expect(values.map(value => comment(value))).toEqual(expected)
  expect(comment(undefined)).toBe('--')
})

test('damp frost is not called close', () => expect(humidityComment(0.92, -20.8)).toBe('空气很潮湿'))

test('rain is judged by its chance, else by its strength', () => {
  // The strength of 5 has no say once a chance is given.
  const byChance = [0.09, 0.1, 0.59, 0.79, 0.8].map(chance => precipitationComment(5, chance))
  expect(byChance).toEqual(['几乎不降水', '降水可能性低', '有降水可能', '较大可能降水', '极可能降水'])
  expect(precipitationComment(0.4, undefined)).toBe('强度 0.4 mm/h')
  expect(precipitationComment(undefined, undefined)).toBe('--')
})

// "较度" consists wholly of characters that are stripped from a level, so the index is shown
// instead.
test.each([
  ['dressing', '寒冷', '建议羽绒服', '寒冷'],
  ['dressing', '较冷', '建议长袖', '冷'],
  ['dressing', '炎热', '注意防晒', '炎热'],
  ['ultraviolet', '很强', '加强防晒', '很强'],
  ['ultraviolet', '最弱', '放心出行', '弱'],
  ['coldRisk', '较易发', '注意保暖', '易发'],
  ['coldRisk', '少发', '注意通风', '少发'],
  ['carWashing', '较适宜', '建议洗车', '适宜'],
  ['carWashing', '不宜', '暂缓洗车', '不宜'],
  ['carWashing', '一般', '择时洗车', '一般'],
  ['carWashing', '差', '暂缓洗车', '差'],
  ['comfort', '较度', '体感良好', '等级 3'],
])('%s "%s": %s', (key, desc, advice, level) => {
  expect(lifeIndexAdvice(key, desc)).toBe(advice)
  expect(lifeIndexLevelText(desc, '3')).toBe(level)
})

// The bounds are exclusive: a mean of 30.5 is hot, exactly 30 is still mild, and 9.5 is cold.
test('a day’s advice follows the mean, and a day without temperatures warns of nothing', () => {
  const mild = '天气适宜,适合作钓'
  expect(dayWeatherAdvice({ temperature: { min: 28, max: 33 } })).toBe('天气炎热,建议清晨或傍晚作钓')
  expect(dayWeatherAdvice({ temperature: { min: 28, max: 32 } })).toBe(mild)
  expect(dayWeatherAdvice({ temperature: { min: 8, max: 11 } })).toBe('天气寒冷,注意保暖')
  expect(dayWeatherAdvice({})).toBe(mild)
  expect(dayWeatherAdvice({ suggestion: '早出早归', temperature: { min: -9, max: -5 } })).toBe('早出早归')
})

import { expect, test } from 'vitest'
import { dayOf, hourMs } from '../../../src/base/chinaTime'
import { dangerOf } from '../../../src/common/sky/danger'
import { km } from '../../../src/common/units'
import { forecastSentence } from './forecastSentence'
import { skyAt } from './sky'

const kinds = {
  '.': { skycon: 'CLOUDY', precipitation: 0, visibility: 20 * km },
  雨: { skycon: 'LIGHT_RAIN', precipitation: 0.5, visibility: 9 * km },
  暴: { skycon: 'STORM_RAIN', precipitation: 15, visibility: 4 * km },
  雷: { skycon: 'THUNDER_SHOWER', precipitation: 2, visibility: 6 * km },
  雾: { skycon: 'FOG', precipitation: 0, visibility: 0.8 * km },
  浓: { skycon: 'STORM_RAIN', precipitation: 15, visibility: 0.8 * km },
} as const

/** What is said at 14:00 of these hours; the rest of the two days is dry. */
function told(hours: string): string {
  const now = Date.parse('2026-07-20T14:00:00+08:00')
  const ahead = Array.from({ length: 48 }, (_, i) => {
    const air = { ...kinds[(hours[i] ?? '.') as keyof typeof kinds], gust: 10 }
    return { ...air, time: new Date(now + i * hourMs), danger: dangerOf(air) }
  })
  return forecastSentence(ahead, [
    { day: '2026-07-20', mean: 28 },
    { day: '2026-07-21', mean: 25 },
  ])
}

test.each([
  ['', '未来24小时没有雨；明天比今天冷，注意添衣'],
  ['雨雨', '这场雨预计今天16点前后停；明天比今天冷，注意添衣'],
  ['雨雨雷', '今天16点前后有雷阵雨，打雷立即收竿离开水边；这场雨预计今天17点前后停'],
  ['雨..........雷', '明天1点前后有雷阵雨，打雷立即收竿离开水边；这场雨预计今天15点前后停'],
  ['..雷', '今天16点前后有雷阵雨，打雷立即收竿离开水边'],
  ['..雷..雷', '今天16点前后有雷阵雨，打雷立即收竿离开水边，预计持续到今天20点前后'],
  ['.雨雨雷', '今天17点前后有雷阵雨，打雷立即收竿离开水边；今天15点前后有小雨，出门记得带伞'],
  ['雷雨雷雨', '现在有雷阵雨，打雷立即收竿离开水边，预计持续到今天17点前后；这场雨预计今天18点前后停'],
  [
    '雾雾.雷',
    '现在能见度差，不要靠近水边和出船；今天17点前后有雷阵雨，打雷立即收竿离开水边；预计今天18点前后才安全',
  ],
  ['......................雷雷', '明天12点前后有雷阵雨，打雷立即收竿离开水边，预计持续到明天14点前后'],
  ['.暴........雷', '今天15点前后有大雨，小心涨水和路滑；明天0点前后有雷阵雨，打雷立即收竿离开水边'],
  ['雨暴', '今天15点前后有大雨，小心涨水和路滑；这场雨预计今天16点前后停'],
  ['雨雨.雨雨', '这场雨预计今天19点前后停；明天比今天冷，注意添衣'],
])('dangers come first, whatever else falls: %j', (hours, sentence) => expect(told(hours)).toBe(sentence))

test.each([
  [
    '.暴暴暴暴雾雾',
    '今天15点前后有大雨，小心涨水和路滑；今天19点前后能见度差，不要靠近水边和出船；预计今天21点前后才安全',
  ],
  [
    '雾暴暴暴暴雾雾',
    '现在能见度差，不要靠近水边和出船；今天15点前后有大雨，小心涨水和路滑；预计今天21点前后才安全',
  ],
  [
    '.浓浓浓',
    '今天15点前后能见度差，不要靠近水边和出船，预计持续到今天18点前后；今天15点前后有暴雨，出门记得带伞',
  ],
  [
    '雾....雾雾',
    '现在能见度差，不要靠近水边和出船，预计持续到今天15点前后；今天19点前后又能见度差，预计持续到今天21点前后',
  ],
  ['雾'.repeat(48), '现在能见度差，不要靠近水边和出船，至少持续到明天16点前后；未来24小时没有雨'],
])('no danger is told to end while another goes on: %j', (hours, sentence) =>
  expect(told(hours)).toBe(sentence),
)

test('late in the evening, tomorrow is still tomorrow', () => {
  const now = Date.parse('2026-07-20T23:50:00+08:00')
  const hours = Array.from({ length: 48 }, (_, i) => ({
    ...skyAt({ lat: 24.48, lng: 118.09 }, new Date(now + i * hourMs)),
    precipitation: i < 3 ? 1 : 0,
  }))
  const days = [0, 24].map(later => ({ day: dayOf(now + later * hourMs), mean: 28 }))
  expect(forecastSentence(hours, days)).toContain('这场雨预计明天3点前后停')
})

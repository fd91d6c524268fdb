/*
 * Checks that readSpotDetail survives badly formed answers, and that the weather texts write a
 * dash for what is unknown. Both work on plain objects, so no network or page is needed.
 */
import { expect, test } from 'vitest'
import { amountText } from '../../common/units'
import { readSpotDetail } from './spotDetail'
import { dayTemperature, windText } from './weatherTexts'

// Blocks of the wrong kind vanish, while lists fall back to empty ones. Within a block each field
// stands alone: the score '81' is read as 81 although its neighbours null and 'high' are dropped.
// Wind arrives in km/h and is kept in m/s, so '36' becomes 10.
test('an odd answer still opens the spot, and what is missing is no number', () => {
  const nothing = { photos: [], tags: [], catches: [], nearbySpots: [] }
  expect(readSpotDetail({ dataAnalysis: null, aiAnalysis: 'none', feedbackList: [] })).toEqual(nothing)
  expect(
    readSpotDetail({
      name: '白城礁石',
      distance: null,
      rating: '4.5',
      layerDictType: '3',
      picList: ['', 'https://a.cn/1.png'],
      aiAnalysis: { score: '81', weatherScore: null, terrainScore: 'high' },
      dataAnalysis: {
        goldenWindowList: {},
        catchRecordDaysFish: [{ date: '2026-03-14', count: '2' }, { count: 1 }],
      },
      dayWeather: { temperature: 20, wind: 3, windDaily: { min: { speed: '36' } } },
      catchRecordList: ['?', { id: 5 }],
      feedbackList: { feedbackCount: '12' },
      nearWaterSpotList: [{ id: 7, distance: 'near' }, null],
    }),
  ).toEqual({
    name: '白城礁石',
    rating: 4.5,
    reviewType: 3,
    photos: ['https://a.cn/1.png'],
    tags: [],
    advice: { score: 81 },
    figures: { goldenWindows: [], catchDays: [{ date: '2026-03-14', count: 2 }] },
    weather: { windDaily: { min: 10 } },
    catches: [{ id: '5' }],
    feedback: { count: 12 },
    nearbySpots: [{ id: '7' }],
  })
})

// 12 °C is 12 × 1.8 + 32 = 53.6 °F, and 20.5 °C is 68.9 °F. Winds of 2 and 7 m/s are grades 2 and
// 4. A pair of zeros counts as unknown, just like an empty answer.
test('the day’s weather is written only where it is known', () => {
  expect(amountText(dayTemperature({ temperature: { min: 12, max: 20.5 } }, 'fahrenheit'))).toBe(
    '53.6~68.9°F',
  )
  expect(windText({ windDaily: { min: 2, max: 7 } })).toBe('2-4级')
  for (const unknown of [{}, { temperature: { min: 0, max: 0 }, windDaily: { min: 0, max: 0 } }]) {
    expect([amountText(dayTemperature(unknown, 'celsius')), windText(unknown)]).toEqual(['--', '--'])
  }
})

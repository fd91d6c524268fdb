import { expect, test } from 'vitest'
import { readTideDetail } from './tideDetail'
import {
  extremeRows,
  heightChange,
  heightRange,
  isRising,
  spotAssessmentText,
  windowTexts,
} from './tideReadings'
import { formatCurrentSpeed, formatHeightChange, formatPressureChange, formatTideHeight } from './tideUnits'

const detailOf = (fields: object) => readTideDetail(fields)!
const extremes = (heights: (number | null)[], fields: object = {}) =>
  extremeRows(detailOf({ tides: heights.map((height, i) => ({ dateTime: i * 20_000, height })), ...fields }))

test.each([
  ['ordinary tides', [300, 20, 310, 30], '高低高低'],
  ['unequal tides', [300, 190, 215, 20], '高低高低'],
  ['one tide a day', [40, 380], '低高'],
  ['a missing height', [300, null, 20], '高低'],
  ['heights in one row', [100, 200, 300], '低低高'],
])('high and low waters of %s', (_, heights, expected) => {
  expect(
    extremes(heights)
      .map(row => (row.isHigh ? '高' : '低'))
      .join(''),
  ).toBe(expected)
})

test('a single turning point is judged by the day’s curve', () => {
  const chartTides = [100, 250, 380, 200].map(height => ({ height }))
  expect(extremes([380], { chartTides })[0]).toMatchObject({ isHigh: true, heightText: '3.80' })
  expect(extremes([90], { chartTides })[0]?.isHigh).toBe(false)
})

test('rise and fall need two heights; the first hour looks ahead', () => {
  const { hours } = detailOf({ chartTides: [{ height: 120 }, { height: 150 }, {}, { height: 90 }] })
  expect([0, 1, 2, 3].map(i => heightChange(hours, i))).toEqual([undefined, 0.3, undefined, undefined])
  expect([0, 1, 2, 3].map(i => isRising(hours, i))).toEqual([true, true, undefined, undefined])
  expect(heightRange(hours)).toEqual({ highest: 1.5, lowest: 0.9 })
  expect(heightRange([])).toBeUndefined()
})

test('the assessment says what is known', () => {
  const windows = {
    fishingTimeList: [{ start: 5, end: 7 }, { end: 9 }],
    seaTimeList: [{ start: 22, end: 3 }],
  }
  const detail = detailOf({ chartTides: [{ height: 100 }, { height: 146 }], ...windows })
  expect(spotAssessmentText(detail, 1)).toBe(
    '目前正值涨潮期，当前潮高 1.5m。最佳垂钓时段：05:00–07:00、--:00–09:00。赶海推荐：22:00–03:00。',
  )
  expect(spotAssessmentText(detail)).toMatch(/^最佳垂钓时段/)
  expect(spotAssessmentText(detailOf({}), 0)).toMatch(/^建议在满潮/)
  expect(spotAssessmentText(undefined)).toMatch(/^请参考满潮/)
  expect(windowTexts(detail.fishingWindows)).toEqual(['05:00-07:00'])
})

test('values are written in the user’s units', () => {
  expect([formatTideHeight(1.5, 'meter'), formatTideHeight(1.5, 'feet')]).toEqual(['1.50 m', '4.92 ft'])
  expect([formatHeightChange(-0.3, 'feet'), formatHeightChange(-0.001, 'meter')]).toEqual([
    '-0.98ft',
    '+0.00m',
  ])
  const speeds = (['cms', 'ms', 'knot'] as const).map(unit => formatCurrentSpeed(51, unit))
  expect(speeds).toEqual(['51.0 cm/s', '0.51 m/s', '0.99 kn'])
  const changes = (['hpa', 'kpa', 'bar'] as const).map(unit => formatPressureChange(-120, unit))
  expect(changes).toEqual(['-1.2 hPa', '-0.12 kPa', '-0.0012 bar'])
  expect([formatTideHeight(undefined, 'feet'), formatPressureChange(0, 'hpa')]).toEqual(['--', '+0.0 hPa'])
})

test('one odd value of an answer costs only itself', () => {
  const detail = detailOf({
    stationNo: 7,
    chartTides: [
      { dateTime: '1798678800000', height: '123.7', weathers: { gust: 36, wind: { speed: 18 } } },
      5,
    ],
    tides: 'none',
    dayWeather: { skycon: [{ value: 'FOG' }, { date: '2026-06-01' }], astro: null },
  })
  expect(detail.hours).toEqual([
    { dateTime: 1_798_678_800, height: 124, weathers: { gust: 10, wind: { speed: 5 } } },
  ])
  expect([detail.turningPoints, detail.dayWeather]).toEqual([
    [],
    { skycon: [{ date: '2026-06-01' }], astro: [] },
  ])
})

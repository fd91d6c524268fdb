/*
 * Puts raw answers through the readers and checks what the formatters, statistics, chart options
 * and level warnings make of them, with no page or network involved. Inputs mix numbers, numbers
 * written as text and marks such as "--", because a missing value has to stay distinct from a
 * measured zero. The readings shared by the curve tests are built once and only read.
 */
import { describe, expect, test } from 'vitest'
import {
  changePercentText,
  indicatorChangePercent,
  indicatorReadings,
  indicatorStats,
  trendWord,
} from './indicatorStatistics'
import { axisLabelText, chartUnitScale, stationChartOption } from './stationCharts'
import {
  fishingAdviceFor,
  floodWarning,
  levelRange,
  levelReadings,
  readLevelDetail,
  waterLevelAlert,
  waterLevelTrend,
} from './waterLevel'
import {
  formatIndicatorValue,
  qualityClass,
  readQualityHistory,
  readQualityStation,
  stationState,
} from './waterQuality'

test('a station says what it measured, and makes nothing up', () => {
  // The blank name must come out as undefined, so that a page can fall back to its own title.
  const station = readQualityStation({
    name: ' ',
    waterQualityRecord: {
      detectionTime: 1767168000,
      quality: 2,
      ph: 7.1,
      oxygen: '9.29',
      turbid: '--',
      nitrogen: '',
    },
  })!
  const latest = station.waterQualityRecord!
  // Numbers and numeric text both get through, "--" and the empty string become "*", and the added
  // 0 shows that zero is still a value.
  const shown = [latest.ph, latest.oxygen, latest.turbid, latest.nitrogen, 0].map(formatIndicatorValue)
  expect([station.name, ...shown]).toEqual([undefined, '7.10', '9.29', '*', '*', '0.00'])
  expect([qualityClass(latest.quality), stationState(latest).label]).toEqual([
    { label: 'Ⅱ类', colour: '#3b82f6' },
    '正常',
  ])
  // The class may come as a number, a Roman numeral or a digit in text. One beyond the named
  // classes keeps its own digit.
  expect([qualityClass('Ⅱ'), qualityClass('6').label, qualityClass('7').label]).toEqual([
    { label: 'Ⅱ类', colour: '#3b82f6' },
    '劣Ⅴ类',
    '7类',
  ])
  // An array in place of the record counts as no record, and the station itself is still read.
  const without = readQualityStation({ waterQualityRecord: [] })!.waterQualityRecord
  expect([qualityClass(without?.quality), stationState(without)]).toEqual([{ label: '--' }, { label: '--' }])
})

describe('a curve', () => {
  // Only 9 and 7 enter the statistics, since those skip zero, while the curve still draws the 0
  // and leaves gaps for the two marks.
  const values = [9, '--', '7', '*', 0]
  const records = readQualityHistory(values.map((ph, i) => ({ detectionTime: 1000 + i, ph })))!
  const readings = indicatorReadings(records, 'ph')

  test('leaves a gap for what is missing, and counts only what was measured', () => {
    const { series } = stationChartOption({ readings, datePattern: 'M/dd', valueText: String }, 12)
    const [{ data }] = series as [{ data: [time: number, value: number | null][] }]
    expect(data.map(([, value]) => value)).toEqual([9, null, 7, null, 0])
    // By China's clock, wherever the phone is.
    expect(new Date(data[0]![0]).toISOString()).toBe('1970-01-01T08:16:40.000Z')
    // A record without a time has no place on the curve and is dropped.
    expect(readQualityHistory([{ ph: 7 }])).toEqual([])
    expect(indicatorStats(readings)).toEqual({ lowest: '7', mean: '8', highest: '9' })
    // The last measured value is 7, not the closing 0, and the mean is 8, so the change is (7 - 8)
    // / 8 = -12.5 %.
    const change = indicatorChangePercent(readings)!
    expect([trendWord(change), changePercentText(change)]).toEqual(['明显下降', '-12.5%'])
    expect([indicatorStats([]).mean, indicatorChangePercent([])]).toEqual(['*', undefined])
  })

  test('of a calm river and of a small flood shows all of the curve', () => {
    const { yAxis } = stationChartOption(
      { readings, datePattern: 'M/dd', valueText: String, leastSpan: 0.5 },
      12,
    )
    type End = (extent: object) => number
    const { min, max } = yAxis as { min: End; max: End }
    // Both spans, 0.49 and 0.01, are below the least span of 0.5; otherwise the ends would be
    // null. The first gives an axis from 2.0 to 2.6. The second checks that rounding also goes
    // outwards below zero.
    for (const extent of [
      { min: 2.04, max: 2.53 },
      { min: -0.31, max: -0.3 },
    ]) {
      expect(min(extent)).toBeLessThanOrEqual(extent.min)
      expect(max(extent)).toBeGreaterThanOrEqual(extent.max)
    }
  })

  test('has words and figures that fit its size', () => {
    const scaleOf = (value: number) => chartUnitScale([{ time: new Date(), value }])
    expect([999, 1000, 12_000, 123_456].map(value => scaleOf(value).label)).toEqual([
      '',
      '单位：千',
      '单位：万',
      '单位：十万',
    ])
    expect([0, 123.456, 5, 0.05, 0.001].map(axisLabelText)).toEqual(['0', '123.5', '5.00', '0.050', '0.0010'])
  })
})

test.each([
  ['that comes up by more than half a metre a day', 1, [3, 3, 3.6], true],
  ['that still runs high while it falls', 1, [3.6, 7.3, 6], true],
  ['that is back in its bed', 1, [4.5, 4.1, 3.9], false],
  ['behind a dam, which may be full for months', 2, [60, 61.4, 61.6], false],
])('nobody is advised where to stand at a water %s', (_, typeCode, levels, expected) => {
  // The last two levels give the change since the day before: 3.6 - 3 = 0.6 in the first row, and
  // 6 - 7.3 = -1.3 in the second, which must still warn.
  const [before = 0, currentHigh = 0] = levels.slice(-2)
  const recordList = levels.map((z, day) => ({ z, tm: 1_800_000_000 + day * 86_400 }))
  // Carries no dangers judged by the server, as floodWarning would then return before looking at
  // the levels.
  const answer = { typeCode, currentHigh, currentDiffHigh: currentHigh - before, recordList }
  expect(floodWarning(readLevelDetail(answer)!) !== undefined).toBe(expected)
})

test('words about a level change exactly at their bounds, and say nothing of a missing one', () => {
  // The bounds themselves belong to the calmer side: 0.5 is still a slow rise and 0.1 still
  // steady. A missing change gets "--" and no alert.
  const changes = [0.51, 0.5, 0.1, -0.1, -0.5, -0.51, undefined]
  expect(changes.map(change => waterLevelTrend(change).label)).toEqual([
    '快速上涨',
    '缓慢上涨',
    '基本稳定',
    '基本稳定',
    '缓慢下降',
    '快速下降',
    '--',
  ])
  expect(changes.map(change => waterLevelAlert(change)?.title)).toEqual([
    '水位快速上涨',
    ...Array(4).fill(undefined),
    '水位快速下降',
    undefined,
  ])
  expect([0.31, 0.3, -0.3, -0.31].map(change => fishingAdviceFor(change).bait.slice(0, 5))).toEqual([
    '使用香味浓',
    '使用常规饵',
    '使用常规饵',
    '使用味道清',
  ])
  // With type 2 the rz of 3.2 wins over the z of 1, and the second reading goes because it has no
  // time. A lowest level without a highest gives no range.
  const reservoir = readLevelDetail({
    minHigh: 3.2,
    typeCode: 2,
    recordList: [{ tm: 1000, rz: 3.2, z: 1 }, { rz: 4 }],
  })!
  expect([levelRange(reservoir), levelReadings(reservoir).map(({ value }) => value)]).toEqual(['--', [3.2]])
})

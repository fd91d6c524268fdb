/*
 * Checks the hour arithmetic behind the fishing index: a window that runs past midnight, the entry
 * that stands for the present hour, the best score, and how the reader treats odd entries. The
 * first three tests share one made-up day and one night window, so that curve, cards and clock are
 * held to the same hours. The last one sends raw server fields through readFishIndexData.
 */
import { expect, test } from 'vitest'
import { windowSpans } from '../../common/charts/curvePlot'
import { readFishIndexData } from './fishIndexData'
import { bestHour, currentHourIndex, isGoldenHour, isNowInWindow, windowPeakScore } from './indexHours'

/**
 * The offset is spelled out, so the moment is the same in whatever time zone the tests run.
 */
const at = (time: string) => new Date(`2026-07-20T${time}:00+08:00`)
const night = { start: 22, end: 2, avgScore: 50 }
/**
 * Hour 1 lies past midnight and alone has 90, so a peak of 90 shows that the morning part of the
 * window was searched, too.
 */
const hours = Array.from({ length: 24 }, (_, hour) => ({ hour, weather: '', score: hour === 1 ? 90 : 40 }))

test('a window from 22 to 2 marks the same hours on curve, cards and "now"', () => {
  const golden = [0, 1, 2, 22, 23]
  expect(hours.map(({ hour }) => hour).filter(hour => isGoldenHour([night], hour))).toEqual(golden)
  // The curve's axis runs from 0 to 23, so a window over midnight falls into two spans.
  expect(windowSpans(hours, [night])).toEqual([
    [0, 2],
    [22, 23],
  ])
  const clock = (hour: number) => at(`${String(hour).padStart(2, '0')}:00`)
  expect(hours.map(({ hour }) => hour).filter(hour => isNowInWindow(night, clock(hour)))).toEqual(golden)
  expect(isNowInWindow(night, at('23:59'))).toBe(true)
  // 2:00 still belongs to the window, but 2:01 does not.
  expect(isNowInWindow(night, at('02:01'))).toBe(false)
  expect(windowPeakScore(night, hours)).toBe(90)
})

test('the present hour, or the nearest that the server knows', () => {
  expect(currentHourIndex(hours, at('23:50'))).toBe(23)
  // The result is a place in the list, not an hour: the list starts at 6, which is nearest to 2,
  // at place 0.
  expect(currentHourIndex(hours.slice(6), at('02:10'))).toBe(0)
  expect(currentHourIndex([], at('02:10'))).toBe(0)
})

test('the first of equally good hours is the best; without hours a window keeps its own score', () => {
  expect(bestHour(hours.slice(2))?.hour).toBe(2)
  expect(bestHour([])).toBeUndefined()
  expect(windowPeakScore(night, [])).toBe(50)
})

test('an odd entry costs only itself, and what is missing stays missing', () => {
  // The text 'x' and the window without an end are dropped whole, while an empty gust costs just
  // that field. 74.9 is cut to 74, and a gust of 0 stays a real value.
  const index = readFishIndexData({
    hourly: [{ hours: '06', score: '75', gust: '' }, 'x', { hours: 7, score: 74.9, gust: 0 }],
    goldenWindowList: [{ startHour: 5, endHour: '7' }, { startHour: 8 }],
    aiAdvice: { fishingAdvice: null, gear_advice: { lure: { spot: '桥墩' } } },
  })
  expect(index).toEqual({
    hourly: [
      { hour: 6, score: 75, weather: '' },
      { hour: 7, score: 74, gust: 0, weather: '' },
    ],
    goldenWindowList: [{ start: 5, end: 7 }],
    aiAdvice: {
      fishingAdvice: '',
      gearAdvice: { lure: { lureRecommendation: '', lineSelection: '', spot: '桥墩', rodReel: '' } },
    },
  })
})

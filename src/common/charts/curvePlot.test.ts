/*
 * Checks the arithmetic behind the curves with small numbers: the ticks of an axis, the spans that
 * windows cut out of a day, and the way from a place to an hour and back.
 */
import { describe, expect, test } from 'vitest'
import { axisRange, axisTicks, CurveScale, type HourPoint, windowSpans } from './curvePlot'

const hours = (values: (number | undefined)[]): HourPoint[] => values.map((value, hour) => ({ hour, value }))
/**
 * The last hour is 23, so windows that reach midnight are expected to stop there.
 */
const day = hours(Array.from({ length: 24 }, (_, hour) => hour))

test.each([
  ['as a tide of 5.4 m needs', [0.3, 5.4], 0.04, [6, 4, 2, 0]],
  ['from a round figure on', [1.2, 3.8], 0.04, [4, 3, 2, 1]],
  ['with room for a narrow range', [40, 80], 0.42, [100, 66.7, 33.3, 0]],
  ['of a value that never changes', [60, 60], 0.42, [61, 60.3, 59.7, 59]],
])('the axis is %s', (_, values, margin, ticks) => {
  axisTicks(axisRange(values, margin, [0, 100])).forEach((tick, i) => {
    // One decimal place allows a difference of 0.05, so 66.7 can stand for two thirds of 100.
    expect(tick).toBeCloseTo(ticks[i]!, 1)
  })
})

describe('windows colour the hours', () => {
  test.each([
    ['to the minute', [{ start: 5.25, end: 5.75 }], [[5.25, 5.75]]],
    [
      'past midnight',
      [{ start: 22, end: 3 }],
      [
        [0, 3],
        [22, 23],
      ],
    ],
    ['up to the last that is drawn', [{ start: 20, end: 24 }], [[20, 23]]],
    ['of none that is open or empty', [{ start: 5 }, { start: 4, end: 4 }], []],
  ])('%s', (_, windows, spans) => {
    expect(windowSpans(day, windows)).toEqual(spans)
  })
})

test('a finger reads the hour below it, also beyond the ends', () => {
  // 230 units for 23 hours make 10 to the hour: 115 reads as 11.5, while -20 and 320 are held at
  // the ends.
  const scale = new CurveScale({ left: 0, top: 8, right: 230, bottom: 188, axis: 34 }, day)
  expect([-20, 0, 115, 230, 320].map(x => scale.hourAt(x))).toEqual([0, 0, 11.5, 23, 23])
  for (const { hour } of day) expect(scale.hourAt(scale.x(hour))).toBeCloseTo(hour)
})

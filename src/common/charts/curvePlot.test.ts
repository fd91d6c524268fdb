import { describe, expect, test } from 'vitest'
import { axisRange, axisTicks, CurveScale, type HourPoint, smoothPath, windowSpans } from './curvePlot'

const hours = (values: (number | undefined)[]): HourPoint[] => values.map((value, hour) => ({ hour, value }))
const day = hours(Array.from({ length: 24 }, (_, hour) => hour))

test.each([
  [[120, 380], 0.42, [600, 400, 200, 0]],
  [[40, 80], 0.42, [100, 66.7, 33.3, 0]],
  [[60, 60], 0.42, [61, 60.3, 59.7, 59]],
])('the axis of values %j', (values, margin, ticks) => {
  axisTicks(axisRange(values, margin)).forEach((tick, i) => {
    expect(tick).toBeCloseTo(ticks[i]!, 1)
  })
})

describe('windows colour the hours', () => {
  test.each([
    ['of a morning', [{ start: 5, end: 8 }], [[5, 8]]],
    [
      'past midnight',
      [{ start: 22, end: 3 }],
      [
        [0, 3],
        [22, 23],
      ],
    ],
    [
      'of neighbours as one',
      [
        { start: 5, end: 8 },
        { start: 9, end: 10 },
      ],
      [[5, 10]],
    ],
    [
      'of none that is open, empty or out of the day',
      [{ start: 5 }, { start: 4, end: 4 }, { start: 20, end: 24 }],
      [],
    ],
  ])('%s', (_, windows, spans) => {
    expect(windowSpans(day, windows)).toEqual(spans)
  })
})

describe('a finger', () => {
  const scale = new CurveScale({ left: 0, top: 8, right: 300, bottom: 188 }, day, 0.42)

  test('picks the nearest hour, also beyond the ends', () => {
    expect([0, 6, 7, 150, 320, -20].map(x => scale.indexAt(x))).toEqual([0, 0, 1, 12, 23, 0])
  })

  test('lands on the point that it picked', () => {
    day.forEach(({ hour }, i) => {
      expect(scale.indexAt(scale.x(hour))).toBe(i)
    })
  })
})

test('the line leaves out what is missing and passes through the rest', () => {
  const scale = new CurveScale({ left: 0, top: 0, right: 30, bottom: 100 }, hours([10, undefined, 30, 20]), 0)
  const line = scale.line()
  expect(line.map(point => point.x)).toEqual([0, 20, 30])
  const path = smoothPath(line)
  for (const { x, y } of line) expect(path).toContain(`${x.toFixed(2)},${y.toFixed(2)}`)
  expect(smoothPath([])).toBe('')
})

import { describe, expect, test } from 'vitest'
import { TideCourse } from './TideCourse'

const midnight = new Date('2026-06-10T00:00:00+08:00')
const secondsAt = (hour: number) => midnight.getTime() / 1000 + hour * 3600

type Turn = [hour: number, height: number | undefined]
function courseOf(turns: Turn[], heights: (number | undefined)[] = []) {
  const turningPoints = turns.map(([hour, height]) => ({ dateTime: secondsAt(hour), height }))
  const hours = heights.map((height, hour) => ({ dateTime: secondsAt(hour), height }))
  return new TideCourse({ hours, turningPoints }, midnight)
}

/** Twice a day between 100 and 500, from low water at midnight on. */
const swing = Array.from({ length: 24 }, (_, hour) =>
  Math.round(300 - 200 * Math.cos((hour / 6.21) * Math.PI)),
)
const turns: Turn[] = [
  [6.21, 500],
  [12.42, 100],
  [18.63, 500],
]

describe('high and low waters are told apart', () => {
  test.each<[string, (number | undefined)[], string]>([
    ['with ordinary tides', [300, 20, 310, 30], '高低高低'],
    ['with unequal tides', [300, 190, 215, 20], '高低高低'],
    ['with one tide a day', [40, 380], '低高'],
    ['without one of the heights', [300, undefined, 20], '高低'],
    ['in one row', [100, 200, 300], '低低高'],
  ])('%s', (_, heights, expected) => {
    const course = courseOf(heights.map((height, i) => [i * 5, height]))
    expect(course.turns.map(turn => (turn.isHigh ? '高' : '低')).join('')).toBe(expected)
  })

  test('by the hours, when a day has only one', () => {
    const heights = [100, 250, 380, 200]
    expect(courseOf([[2.2, 385]], heights).turns[0]?.isHigh).toBe(true)
    expect(courseOf([[0, 90]], heights).turns[0]?.isHigh).toBe(false)
  })
})

test('the water turns at its turning points, before the first and after the last of them, too', () => {
  const course = courseOf(turns, swing)
  const hours = [0, 6.2, 6.21, 12.41, 12.5, 18.6, 18.7, 23.9]
  expect(hours.map(hour => course.isRising(hour))).toEqual([
    true,
    true,
    false,
    false,
    true,
    true,
    false,
    false,
  ])
  expect(course.heightAt(12.42)).toBe(100)
})

test('an answer that ends at 23:00 is good until midnight', () => {
  const course = courseOf(turns, swing)
  for (const hour of [23, 23.5, 24]) {
    expect(Math.abs(course.heightAt(hour)! - (300 - 200 * Math.cos((hour / 6.21) * Math.PI)))).toBeLessThan(
      12,
    )
  }
})

test('hours that contradict the turning points give way', () => {
  const course = courseOf(
    [
      [1.5, 200],
      [4.5, 100],
    ],
    [150, 170, 210, 150, 90, 120],
  )
  const heights = [1, 1.5, 2, 3, 4, 4.5, 5].map(hour => course.heightAt(hour))
  expect(heights).toEqual([170, 200, 200, 150, 100, 100, 120])
})

test('without turning points the hours tell, and without hours the turning points', () => {
  const byHours = courseOf([], [100, 130, undefined, 90])
  expect([0.5, 1.5].map(hour => byHours.isRising(hour))).toEqual([true, false])
  const byTurns = courseOf(turns)
  expect([byTurns.isRising(9), byTurns.heightAt(12.42), byTurns.heightAt(3)]).toEqual([false, 100, undefined])
  const empty = courseOf([])
  expect([empty.isRising(3), empty.heightAt(3), empty.extremes]).toEqual([undefined, undefined, undefined])
})

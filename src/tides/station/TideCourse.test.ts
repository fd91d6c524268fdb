/*
 * Checks TideCourse on small made-up days: how it tells high from low water, which way the water
 * goes, and which heights it gives between, before and after the turning points. Times are written
 * as hours since one fixed midnight, and courseOf turns them into the dates the class expects.
 */
import { describe, expect, test } from 'vitest'
import { hourMs } from '../../base/chinaTime'
import { rounded } from '../../base/numbers'
import { TideCourse } from './TideCourse'

/**
 * The offset is written out, so the results do not depend on the time zone of the machine.
 */
const midnight = new Date('2026-06-10T00:00:00+08:00')
const timeAt = (hour: number) => new Date(midnight.getTime() + hour * hourMs)

type Turn = [hour: number, height: number | undefined]
/**
 * The index of a height is its hour.
 */
function courseOf(turns: Turn[], heights: (number | undefined)[] = []) {
  const turningPoints = turns.map(([hour, height]) => ({ time: timeAt(hour), height }))
  const hours = heights.map((height, hour) => ({ time: timeAt(hour), height }))
  return new TideCourse({ hours, turningPoints }, midnight)
}

/** Twice a day between 1 and 5 metres, from low water at midnight on. */
const swing = Array.from({ length: 24 }, (_, hour) => rounded(3 - 2 * Math.cos((hour / 6.21) * Math.PI)))
/**
 * These fit the swing above: its cosine has half a period of 6.21 hours, so it peaks at 6.21 and
 * 18.63.
 */
const turns: Turn[] = [
  [6.21, 5],
  [12.42, 1],
  [18.63, 5],
]

describe('high and low waters are told apart', () => {
  test.each<[string, (number | undefined)[], string]>([
    ['with ordinary tides', [3, 0.2, 3.1, 0.3], '高低高低'],
    ['with unequal tides', [3, 1.9, 2.15, 0.2], '高低高低'],
    ['with one tide a day', [0.4, 3.8], '低高'],
    ['without one of the heights', [3, undefined, 0.2], '高低'],
    ['in one row', [1, 2, 3], '低低高'],
  ])('%s', (_, heights, expected) => {
    const course = courseOf(heights.map((height, i) => [i * 5, height]))
    expect(course.turns.map(turn => (turn.isHigh ? '高' : '低')).join('')).toBe(expected)
  })

  test('by the hours, when a day has only one', () => {
    const heights = [1, 2.5, 3.8, 2]
    expect(courseOf([[2.2, 3.85]], heights).turns[0]?.isHigh).toBe(true)
    expect(courseOf([[0, 0.9]], heights).turns[0]?.isHigh).toBe(false)
  })
})

test('the water turns at its turning points, before the first and after the last of them, too', () => {
  const course = courseOf(turns, swing)
  // The hours lie on both sides of the turns. A turn's own hour belongs to what follows: at 6.21
  // the water already falls.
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
  expect(course.heightAt(12.42)).toBe(1)
})

test('tomorrow’s first turn tells how far the water still goes', () => {
  const next = { time: timeAt(24.84), height: 1 }
  const course = new TideCourse(
    { hours: [], turningPoints: [{ time: timeAt(18.63), height: 5 }], nextTurningPoint: next },
    midnight,
  )
  // Tomorrow's turn serves as a goal but is no part of the day's turns or line, so midnight has no
  // height here.
  expect([12, 20].map(hour => course.nextTurn(hour)?.hour)).toEqual([18.63, 24.84])
  expect([course.nextTurn(20)?.isHigh, course.turns.length, course.heightAt(24)]).toEqual([
    false,
    1,
    undefined,
  ])
})

test('an answer that ends at 23:00 is good until midnight', () => {
  const course = courseOf(turns, swing)
  // The height at 24 is extrapolated around the mean of the hours, which is not quite the 3 metres
  // of the formula; hence the tolerance.
  for (const hour of [23, 23.5, 24]) {
    expect(Math.abs(course.heightAt(hour)! - (3 - 2 * Math.cos((hour / 6.21) * Math.PI)))).toBeLessThan(0.12)
  }
})

test('hours that contradict the turning points give way', () => {
  const course = courseOf(
    [
      [1.5, 2],
      [4.5, 1],
    ],
    [1.5, 1.7, 2.1, 1.5, 0.9, 1.2],
  )
  // The 2.1 at 2:00 exceeds the high water of 2 and is cut to it; the 0.9 at 4:00 is raised to the
  // low water of 1.
  const heights = [1, 1.5, 2, 3, 4, 4.5, 5].map(hour => course.heightAt(hour))
  expect(heights).toEqual([1.7, 2, 2, 1.5, 1, 1, 1.2])
})

test('without turning points the hours tell, and without hours the turning points', () => {
  // The missing hour is left out, so 1.5 is judged between 1.3 at 1:00 and 0.9 at 3:00.
  const byHours = courseOf([], [1, 1.3, undefined, 0.9])
  expect([0.5, 1.5].map(hour => byHours.isRising(hour))).toEqual([true, false])
  const byTurns = courseOf(turns)
  expect([byTurns.isRising(9), byTurns.heightAt(12.42), byTurns.heightAt(3)]).toEqual([false, 1, undefined])
  const empty = courseOf([])
  expect([empty.isRising(3), empty.heightAt(3), empty.extremes]).toEqual([undefined, undefined, undefined])
})

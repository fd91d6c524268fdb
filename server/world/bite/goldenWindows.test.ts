/*
 * Checks goldenWindows on made-up days whose hours score 40 unless a case says otherwise. The
 * first table fixes hours, averages and order of the windows on days without thunder, then comes a
 * day without any peak. The last table makes some hours unsafe and compares only where the windows
 * begin and end.
 */
import { expect, test } from 'vitest'
import { goldenWindows } from './goldenWindows'

/** A day of 40 points an hour, but for these; in some hours it thunders. */
const dayOf = (scores: Record<number, number>, thunder: number[] = []) =>
  Array.from({ length: 24 }, (_, hour) => ({
    score: scores[hour] ?? 40,
    isSafe: !thunder.includes(hour),
  }))

// An hour needs 80% of the best score to join. With 90 at 19 the limit is 72, so 6 to 8 pass as
// well; 19 stands alone and takes in 20, which makes (90 + 40) / 2 = 65. It still comes first, as
// the best hour decides the order, not the average.
test.each([
  [
    'two good stretches, the better one first',
    { 6: 70, 7: 72, 17: 80, 18: 82, 19: 78 },
    [
      { startHour: 17, endHour: 19, avgScore: 80 },
      { startHour: 6, endHour: 7, avgScore: 71 },
    ],
  ],
  [
    'the best hour counts for more than a stretch that is better on the whole',
    { 6: 85, 7: 86, 8: 85, 19: 90 },
    [
      { startHour: 19, endHour: 20, avgScore: 65 },
      { startHour: 6, endHour: 8, avgScore: 85 },
    ],
  ],
  [
    'a good night ends with its day, however good this morning was',
    { 0: 80, 1: 80, 22: 80, 23: 90 },
    [
      { startHour: 22, endHour: 23, avgScore: 85 },
      { startHour: 0, endHour: 1, avgScore: 80 },
    ],
  ],
  [
    'after the best midnight, whoever gets up at dawn still has the best of his day ahead',
    { 0: 90, 1: 85, 6: 50, 7: 60, 8: 55 },
    [
      { startHour: 0, endHour: 1, avgScore: 88 },
      { startHour: 6, endHour: 8, avgScore: 55 },
    ],
  ],
  [
    'a day that is worth less than half of its midnight has no hours of its own',
    { ...Object.fromEntries(Array.from({ length: 24 }, (_, hour) => [hour, 20])), 0: 90, 1: 90 },
    [{ startHour: 0, endHour: 1, avgScore: 90 }],
  ],
  [
    'a single good hour lasts until the next one begins',
    { 5: 50, 6: 90 },
    [{ startHour: 6, endHour: 7, avgScore: 65 }],
  ],
  [
    'the best hour lasts so long, too, when it comes last',
    { 17: 80, 18: 90 },
    [{ startHour: 17, endHour: 19, avgScore: 70 }],
  ],
  [
    'a long stretch stays whole: none of its hours is over before it ends',
    { 8: 70, 9: 72, 10: 80, 11: 80, 12: 80, 13: 80, 14: 80, 15: 70 },
    [{ startHour: 8, endHour: 15, avgScore: 77 }],
  ],
])('golden windows: %s', (_, scores, windows) => {
  expect(goldenWindows(dayOf(scores))).toEqual(windows)
})

// The limit is 32 here, so all 24 hours form one run, which can't grow past 23.
test('a day that is the same at every hour still has a window', () => {
  expect(goldenWindows(dayOf({}))).toEqual([{ startHour: 0, endHour: 23, avgScore: 40 }])
})

// A safe hour between two of thunder counts for nothing either: with 16 and 18 out, the 90 at 17
// is lost, 60 becomes the best and 6 to 7 remains.
test.each([
  ['a neighbour', { 16: 60, 17: 90, 18: 50 }, [16], [[17, 18]]],
  [
    'one in the middle',
    { 5: 80, 6: 80, 7: 90, 8: 80, 9: 80 },
    [7],
    [
      [5, 6],
      [8, 9],
    ],
  ],
  ['both neighbours', { 6: 60, 7: 60, 17: 90 }, [16, 18], [[6, 7]]],
  ['every other hour', {}, Array.from({ length: 14 }, (_, i) => 2 * i), []],
])('no window takes in an hour of thunder: %s', (_, scores, thunder, expected) => {
  const windows = goldenWindows(dayOf(scores, thunder))
  expect(windows.map(({ startHour, endHour }) => [startHour, endHour])).toEqual(expected)
})

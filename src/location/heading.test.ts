/*
 * Checks the turning arithmetic and the compass filter with headings around north.
 */
import { expect, test } from 'vitest'
import { HeadingFilter, headingDelta, unwindHeading } from './heading'

test('turns the short way, past north as well', () => {
  expect([headingDelta(350, 10), headingDelta(10, 350), headingDelta(0, 180), headingDelta(180, 0)]).toEqual([
    20, -20, 180, 180,
  ])
  // From 0, the heading 350 gives -10, then 10 gives 10, and 350 leads back to -10.
  expect([350, 10, 350].reduce(unwindHeading, 0)).toBe(-10)
  // Two full turns and five degrees: 2 × 360 + 5 = 725.
  expect([350, 10, 95, 185, 275, 5].reduce(unwindHeading, 340)).toBe(725)
})

// Each row lists measurements and what the last of them yields. From 350 to 10 the turn is 20, and
// 0.4 of it gives 358. From 10 to 200 it is -170, so after 400 ms the result is 10 - 68, or 302.
// The step of 4.8 towards 22 would pass the usual limit of 3, but not the 6 for poor accuracy.
test.each<[string, [heading: number, time: number, accuracy?: number][], number | undefined]>([
  [
    'goes part of the way',
    [
      [350, 0],
      [10, 200],
    ],
    358,
  ],
  [
    'waits a little between two',
    [
      [350, 0],
      [10, 50],
    ],
    undefined,
  ],
  [
    'drops a wild value',
    [
      [10, 0],
      [200, 200],
    ],
    undefined,
  ],
  [
    'believes it when it lasts',
    [
      [10, 0],
      [200, 400],
    ],
    302,
  ],
  [
    'does not tremble',
    [
      [10, 0],
      [16, 200],
    ],
    undefined,
  ],
  [
    'trusts a bad compass less',
    [
      [10, 0],
      [22, 200, 50],
    ],
    undefined,
  ],
])('%s', (_, events, expected) => {
  const filter = new HeadingFilter()
  const drawn = events.map(([heading, time, accuracy]) => filter.accept(heading, accuracy, 1000 + time))
  expect(drawn.at(-1)).toBe(expected)
})

/*
 * Feeds made-up positions through one `WayJudge` for each row and checks what it says of the last:
 * a step, a rest or a mistake. The judge and the way grow together, as a verdict depends on what
 * was heard before. A second table checks `topSpeed` on single points.
 */
import { expect, test } from 'vitest'
import type { TrackPoint } from '../../objects/tracks/trackPoint'
import { topSpeed } from '../../objects/tracks/trackTotals'
import type { TrackSample } from './trackSample'
import { WayJudge } from './WayJudge'

/** Seconds since the position before, metres north, accuracy, speed. */
type Fix = [seconds: number, north: number, accuracy?: number, speed?: number]

/** What the last of these positions says. */
function verdictOn(fixes: readonly Fix[]) {
  const judge = new WayJudge()
  let [time, verdict] = [0, '']
  let way: TrackPoint[] = []
  for (const [seconds, north, accuracyMeters = 5, speedMps] of fixes) {
    time += seconds * 1000
    const heading = speedMps && speedMps > 0.5 ? 0 : undefined
    const place = { lat: 24.4 + north / 111_195, lon: 118.1 }
    const sample: TrackSample = { ...place, sampledAt: time, accuracyMeters, speedMps, heading }
    if (judge.believes(sample)) {
      // `believes` has to come first, as it tells since when points were mistakes, and forgets it
      // at the next position. A refuted point that stayed would be taken for the last one below.
      way = way.filter(point => !judge.refutes(point))
      const last = way.at(-1)
      verdict = !last || judge.hasLeft(last, sample) ? 'step' : 'rest'
      // A rest adds no point, so slow drift is measured from the last step and adds up.
      if (verdict === 'step') way.push(sample as TrackPoint)
    } else verdict = 'mistake'
  }
  return verdict
}

/**
 * `walk(30)` has 10 positions, the last 36 m north; the rows go on from there.
 */
const walk = (seconds: number): Fix[] =>
  Array.from({ length: seconds / 3 }, (_, index) => [index && 3, 4 * index, 5, 1.3])
const rest = (seconds: number): Fix[] =>
  Array.from({ length: seconds / 3 }, (_, index) => [index && 3, index % 2, 5, 0])

// After the 20 positions of `walk(60)`, another place needs more than 12 to be believed: three are
// mistakes, thirteen make a step. 61 m is just beyond the worst accuracy of 60, and gaps of 0 or
// -5 s are refused.
test.each<[string, string, Fix[]]>([
  ['a walker', 'step', [...walk(30), [6, 46, 5, 1.3]]],
  ['a walker, though a silence begins', 'step', [...walk(30), [600, 800]]],
  ['a phone at rest', 'rest', rest(30)],
  ['a phone at rest that has wandered', 'rest', [...rest(300), [3, 12, 5, 0.3]]],
  ['a poor position at rest', 'rest', [...rest(300), [3, 40, 40, 0.3]]],
  ['somebody who has slowly gone elsewhere', 'step', [...rest(30), [200, 40, 5, 0.3]]],
  [
    'a motorway',
    'step',
    [
      [0, 0, 5, 31],
      [3, 93, 5, 31],
    ],
  ],
  [
    'a motorway, when the phone tells no speed',
    'step',
    [
      [0, 0],
      [3, 93],
      [3, 186],
    ],
  ],
  ['a leap', 'mistake', [...walk(30), [3, 140, 5, 1.3]]],
  ['a leap of a phone that tells no speed', 'mistake', [...rest(30).map(([a, b]): Fix => [a, b]), [3, 140]]],
  ['the third of four that have leapt', 'mistake', [...walk(60), [3, 400], [3, 404], [3, 408]]],
  ['what stays elsewhere', 'step', [...walk(60), ...Array<Fix>(13).fill([3, 600, 5, 0])]],
  [
    'the way back from a first position that was wrong',
    'step',
    [
      [0, 300],
      [3, 0],
      [3, 1],
      [30, 40],
    ],
  ],
  ['61 m', 'mistake', [...walk(30), [60, 300, 61]]],
  ['the same moment', 'mistake', [...walk(30), [0, 50]]],
  ['what comes too late', 'mistake', [...walk(30), [-5, 50]]],
])('%s: %s', (_, verdict, fixes) => expect(verdictOn(fixes)).toBe(verdict))

test.each([
  ['a motorway', 31, 3, 94, 31],
  ['a motorway, without a speed', undefined, 3, 94, 94 / 3],
  ['a wild speed on a stroll', 45, 3, 4, 4 / 3],
  ['a drive that the phone slept through', 1, 600, 12_000, 20],
])('the top speed of %s', (_, speedMps, seconds, distanceFromPrevMeters, top) => {
  const point = { speedMps, distanceFromPrevMeters, durationFromPrevMs: seconds * 1000 }
  // The tolerance is 0.005, which tells the phone's 31 from 94 / 3, about 31.33.
  expect(topSpeed(point)).toBeCloseTo(top)
})

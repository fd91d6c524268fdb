/*
 * Tests the steps from recorded points to the drawn line: choosing the points and splitting them
 * at pauses, thinning out long lines, rounding the corners, and deciding how much of a growing
 * line is settled. The same TrackLine gets ever longer lists, as during a recording.
 */
import { expect, test } from 'vitest'
import type { TrackPoint } from '../../objects/tracks/trackPoint'
import { aTrack } from '../sampleTracks'
import { settledLength, simplifyTrack, smoothLine, TrackLine } from './trackLine'

test('the line leads through the good points, as they come, and begins anew after a pause', () => {
  const [start, second, third, fourth, fifth] = aTrack().points
  const line = new TrackLine()
  const begun = [
    { ...start!, qualityFlag: 'stationary_filtered' as const },
    { ...second!, qualityFlag: 'jump_suspected' as const },
  ]
  const places = (...points: TrackPoint[]) => points.map(({ lon, lat }) => [lon, lat])
  // The first point begins the line although it is marked stationary_filtered; the suspected jump
  // is left out.
  expect(line.through(begun)).toEqual([places(start!)])
  // A key point begins a new line, and the earlier one ends at the point before it.
  const paused = { ...fourth!, isKeyPoint: true }
  const grown = [...begun, third!, paused]
  expect(line.through(grown)).toEqual([places(start!, third!), places(paused)])
  expect(line.through([...grown, fifth!])).toEqual([places(start!, third!), places(paused, fifth!)])
  // The last point proves wrong.
  const wrong = { ...fifth!, qualityFlag: 'low_accuracy' as const }
  // The fifth point was in the line a moment ago. Marked as inaccurate, it must disappear again,
  // so a line already built can't simply be kept.
  expect(line.through([...grown, wrong])).toEqual([places(start!, third!), places(paused)])
})

test('a long track keeps few corners, and its ends', () => {
  // A wide wave with a fine jitter: thinning may remove the jitter but must keep enough points for
  // the wave.
  const line = Array.from({ length: 6000 }, (_, index) => [
    118 + index * 2e-5,
    24 + Math.sin(index / 40) * 2e-3 + Math.sin(index * 7) * 2e-5,
  ])
  const simple = simplifyTrack(line)
  expect(simple.length).toBeLessThan(6000)
  expect(simple.length).toBeGreaterThan(400)
  expect([simple[0], simple.at(-1)]).toEqual([line[0], line.at(-1)])
  // A line of 300 points comes back whole.
  expect(simplifyTrack(line.slice(0, 300))).toHaveLength(300)
})

test('the smooth line leads through every point', () => {
  const corners = [
    [0, 0],
    [1, 1],
    [2, 0],
    [3, 1],
  ]
  const smooth = smoothLine(corners)
  // Three spans of four steps each, and the first point: 3 × 4 + 1 = 13. Corner number i is
  // therefore found at i × 4.
  expect(smooth).toHaveLength(13)
  corners.forEach((corner, index) => {
    expect(smooth[index * 4]![0]).toBeCloseTo(corner[0]!)
    expect(smooth[index * 4]![1]).toBeCloseTo(corner[1]!)
  })
  expect(smoothLine(corners.slice(0, 2))).toHaveLength(2)

  // After a long gap between points the curve must not swing backwards, so x has to keep rising.
  const afterSilence = smoothLine([0, 1, 1000, 1001, 1002].map(x => [x, 0])).map(([x]) => x!)
  expect(afterSilence).toEqual(afterSilence.toSorted((a, b) => a - b))
})

test('the settled part grows by steps, and begins anew with a new track', () => {
  let settled = 0
  const lengths = [21, 29, 30, 39, 40, 10_000, 10_199, 10_210, 5].map(count => {
    settled = settledLength(count, settled)
    return settled
  })
  // Whenever the settled part moves on, it stops 20 points short of the end: 30 gives 10, and
  // 10,210 gives 10,190. Long lines take larger steps, as 199 more points after 10,000 change
  // nothing yet. A count of 5 is shorter than what was settled, and starts from 0.
  expect(lengths).toEqual([0, 0, 10, 10, 20, 9980, 9980, 10_190, 0])
})

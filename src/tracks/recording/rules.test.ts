/*
 * Checks the rules that sort measured positions into track points, and the filter that accepts or
 * rejects single fixes. The rule tests call pure functions with a hand-made step, so distance and
 * duration are chosen freely instead of following from coordinates. The filter tests instead feed
 * a sequence of fixes through one instance with a controlled clock, since a verdict may depend on
 * what came before.
 */
import { expect, test } from 'vitest'
import { wgs84 } from '../../base/coordinates'
import { fixFromPhone } from '../../location/locationFix'
import { FixQualityFilter } from './FixQualityFilter'
import { angleAt, classifySample, courseChange, isWorthKeeping, topSpeed } from './sampleRules'

const at = { lat: 24.4, lon: 118.1, sampledAt: 0 }
/**
 * Zero seconds gives speed 0 instead of a division by zero, just as `stepTo` does.
 */
const step = (seconds: number, distance: number, previousAccuracy = 5) => ({
  duration: seconds * 1000,
  distance,
  speed: seconds > 0 ? distance / seconds : 0,
  previousAccuracy,
})

// Several rows sit close to a limit. The 40 m in 2 s make 20 m/s, which isn't above the general
// limit of 20, but 3 m/s explains only 3 * 2 * 2.8 + 5 = 21.8 m. At rest the position may wander
// 15 m here, so 14 m is standing and 20 m isn't.
test.each([
  ['a walker', step(3, 4), 5, 1.3, 'valid'],
  ['poor accuracy', step(3, 4), 18.01, 1.3, 'low_accuracy'],
  ['no time between', step(0, 0), 18, undefined, 'stationary_filtered'],
  ['far in a moment, without a speed', step(2, 20), 5, undefined, 'jump_suspected'],
  ['farther than the speed explains', step(2, 40), 5, 3, 'jump_suspected'],
  ['a motorway', step(3, 93), 5, 31, 'valid'],
  ['slow and near', step(30, 14), 5, 0.3, 'stationary_filtered'],
  ['slow and away', step(60, 20), 5, 0.3, 'valid'],
] as const)('%s', (_, way, accuracyMeters, speedMps, quality) => {
  expect(classifySample({ ...at, accuracyMeters, speedMps }, way)).toBe(quality)
})

test('what seems impossible counts once it has lasted and agrees with itself', () => {
  const sample = { ...at, accuracyMeters: 5, speedMps: 12, onCourse: true }
  // 3000 m in 44 s is 68 m/s, and the gap is one second short of `longGap`.
  expect(classifySample(sample, step(44, 3000))).toBe('jump_suspected')
  expect(classifySample(sample, step(45, 3000))).toBe('valid')
  expect(classifySample({ ...sample, onCourse: false }, step(45, 3000))).toBe('jump_suspected')
})

test('where all positions are poor, the way counts also without a speed, and no rest does', () => {
  const sample = { ...at, accuracyMeters: 25, onCourse: true }
  const poor = (seconds: number, distance: number) => ({ ...step(seconds, distance, 25), fromPoor: true })
  // 30 m exceeds the accuracy of 25 m at 1.25 m/s; the 20 m below don't. The 70 m in 600 s are
  // overdue, yet within 3 * 25 m and slow enough to be rest.
  expect(classifySample(sample, poor(24, 30))).toBe('valid')
  expect(classifySample(sample, poor(15, 20))).toBe('low_accuracy')
  expect(classifySample(sample, poor(600, 70))).toBe('low_accuracy')
})

test('points lie closer where the way bends, and far apart at rest', () => {
  const walking = { ...at, accuracyMeters: 5, speedMps: 2.5 }
  expect(isWorthKeeping('valid', walking, step(2, 5), true)).toBe(true)
  expect(isWorthKeeping('valid', walking, step(2, 5), false)).toBe(false)
  // `at` has no speed, so the step's own speed is used.
  expect(isWorthKeeping('stationary_filtered', at as never, step(11.999, 5), false)).toBe(false)
  expect(isWorthKeeping('stationary_filtered', at as never, step(12, 5), false)).toBe(true)
  expect([courseChange(350, 10), courseChange(-30, 30), courseChange(undefined, 5)]).toEqual([20, 60, 0])
  const north = (lat: number) => ({ lat: 24.4 + lat, lon: 118.1 })
  expect(angleAt(north(0), north(-0.001), north(0.001))).toBeCloseTo(180)
  expect(angleAt(north(0), north(0.001), north(0.001))).toBeCloseTo(0)
  expect(angleAt(north(0), north(0), north(0.001))).toBeUndefined()
})

test.each([
  ['a motorway', 31, step(3, 94), 31],
  ['a motorway, without a speed', undefined, step(3, 94), 94 / 3],
  ['a stroll in small steps', 1.2, step(3, 3.6), 1.2],
  ['a wild speed on a stroll', 45, step(3, 4), 4 / 3],
])('the top speed of %s', (_, speedMps, { distance, duration }, top) => {
  const point = { speedMps, distanceFromPrevMeters: distance, durationFromPrevMs: duration }
  expect(topSpeed(point)).toBeCloseTo(top)
})

/** Seconds, metres north, accuracy, speed. */
type Fix = [number, number, number?, number?]

test.each<[string, boolean, ...Fix[]]>([
  ['30 m', true, [0, 0, 30]],
  ['31 m', false, [0, 0, 31]],
  ['60 m, but the first for long', true, [0, 0, 5], [45, 0, 60]],
  ['61 m, even after long', false, [0, 0, 5], [45, 0, 61]],
  ['no accuracy, even after long', false, [0, 0, 5], [45, 0]],
  ['the same moment', false, [0, 0, 10], [0, 5, 10]],
  ['a motorway', true, [0, 0, 10], [2, 66, 10, 31]],
  ['a jump in a boat', false, [0, 0, 10], [2, 100, 10, 5]],
  ['a jump on a stroll', false, [0, 0, 10], [3, 20, 10, 2]],
  ['a small jump at rest', false, [0, 0, 10], [5, 25, 10, 1]],
  ['trembling', false, [0, 0, 8], [5, 2, 8, 0.3]],
  ['trembling, after a while', true, [0, 0, 8], [13, 2, 8, 0.3]],
  ['a second doubtful one', false, [0, 0, 28], [3, 10, 28]],
  ['a second doubtful one after a good one', true, [0, 0, 28], [3, 10, 5], [6, 20, 28]],
])('the filter on %s: %s', (_, accepted, ...fixes) => {
  let now = 1_000_000
  // Each row needs its own filter, or fixes of earlier rows would influence its verdict.
  const filter = new FixQualityFilter(() => now)
  const verdicts = fixes.map(([seconds, north, accuracy, speed]) => {
    // Set before judging, so that the filter's clock and the fix's time agree.
    now = 1_000_000 + seconds * 1000
    const position = wgs84(24.4 + north / 111_195, 118.1)
    return filter.judge(fixFromPhone({ position, time: now, accuracy, speed }))
  })
  // Only the last verdict counts; the earlier fixes just prepare the filter.
  expect(verdicts.at(-1)).toBe(accepted)
})

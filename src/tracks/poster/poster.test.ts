/*
 * Checks with made-up points and pixels where the poster's line breaks, which map pictures count
 * as usable, and how title and speed are kept short.
 */
import { expect, test } from 'vitest'
import { wgs84 } from '../../base/coordinates'
import { amountText } from '../../common/units'
import { isUsablePicture, posterTrackSegments } from './posterMap'
import { posterSpeed, shortened } from './TrackPosterCard'

/**
 * A degree of latitude is about 110,770 metres here, so `metres` counts northward.
 */
const at = (seconds: number, metres: number) => ({
  position: wgs84(24.4 + metres / 110_770, 118.1),
  sampledAt: seconds * 1000,
})

test('no line leads over what was not recorded, and one point makes none', () => {
  // 45 s over 62 m and 50 s over 310 m each break the line; the last point, left alone, is
  // dropped.
  const tunnel = [at(0, 0), at(10, 20), at(55, 82), at(60, 90), at(110, 400)]
  expect(posterTrackSegments(tunnel).map(({ length }) => length)).toEqual([2, 2])
  // A break needs both limits: 44.9 s is too short, 55 m too near.
  expect(posterTrackSegments([at(0, 0), at(44.9, 500), at(200, 555)])).toHaveLength(1)
})

test('a track that was measured now and then is one line, or one on each side of a pause', () => {
  const sparse = [at(0, 0), at(60, 900), at(120, 1800)]
  expect(posterTrackSegments(sparse).map(({ length }) => length)).toEqual([3])
  // Unbroken pieces hold 6 of 726 seconds, less than a tenth, so only the key point breaks the
  // line.
  const asleep = [{ ...at(400, 9000), isKeyPoint: true }, at(403, 9004), at(1003, 9784), at(1006, 9788)]
  expect(posterTrackSegments([...sparse, ...asleep]).map(({ length }) => length)).toEqual([3, 4])
})

/** A picture of these colours, each for its share of a thousand pixels. */
const picture = (...parts: [share: number, ...rgba: number[]][]) =>
  new Uint8ClampedArray(parts.flatMap(([share, ...rgba]) => Array<number[]>(share).fill(rgba).flat()))

const teal = [25, 183, 167, 255]
// The sea is 96% dark, which stays under the limit of 98.5%.
test.each([
  ['a satellite map', picture([900, 40, 70, 50, 255], [100, ...teal]), true],
  ['the open sea with a track', picture([960, 5, 18, 40, 255], [40, ...teal]), true],
  ['a map that stayed dark', picture([1000, 8, 8, 8, 255]), false],
  ['a line without a map', picture([900, 0, 0, 0, 0], [100, ...teal]), false],
  ['nothing', picture(), false],
])('%s', (_, pixels, usable) => expect(isUsablePicture(pixels)).toBe(usable))

test('texts fit the poster', () => {
  expect([0, 5, 150].map(posterSpeed).map(amountText)).toEqual(['0.0 km/h', '18.0 km/h', '400.0 km/h'])
  expect(shortened('轨迹 05-01 06:10')).toBe('轨迹 05-01 06:10')
  // The fifteenth wide letter exceeds 14, so 13 stay and "…" follows.
  expect(shortened('从早到晚的一整天，开车坐船步行')).toBe('从早到晚的一整天，开车坐船…')
})

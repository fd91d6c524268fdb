/*
 * Looks up the city at the point that seaFrom returns instead of comparing coordinates, so a point
 * anywhere off the right town passes. Where no coast is to be found, cityOf hands the undefined
 * on.
 */
import { expect, test } from 'vitest'
import { type Wgs84, wgs84 } from '../../../src/base/coordinates'
import { addressAt } from './addresses'
import { seaFrom } from './seaFrom'

const day = '2027-07-20'
const cityOf = (at?: Wgs84) => at && addressAt(at).city

test.each([
  ['厦门 beside its closed lake', 24.4798, 118.0894, '厦门市'],
  ['晋江', 24.78, 118.55, '泉州市'],
  // Neither into the closed 长江, nor under the bore of 钱塘江, nor across the border.
  ['上海', 31.23, 121.47, '上海市'],
  ['杭州', 30.25, 120.17, '绍兴市'],
  ['丹东', 40.12, 124.38, '丹东市'],
  ['延吉', 42.89, 129.51, undefined],
  ['兰州', 36.06, 103.83, undefined],
])(
  'whoever asks in %s for a sea fish is sent to an open coast of his country, if one is near',
  (_, lat, lng, city) => expect(cityOf(seaFrom(wgs84(lat, lng), day))).toBe(city),
)

test('on a rock the sea is there, unless nobody may fish in it', () => {
  const [rock, reserve] = [wgs84(24.4329, 118.0993), wgs84(24.53, 118.0)]
  // toBe compares identity: the rock's own object must come back, not an equal copy.
  expect(seaFrom(rock, day)).toBe(rock)
  expect(seaFrom(reserve, day)).not.toBe(reserve)
})

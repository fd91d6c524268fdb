/*
 * Checks the sea lookups against real coordinates, with nothing mocked, so the results hang on the
 * coast data as well as on the code. One table covers the yes-or-no answer, the second test the
 * sea point found for a place.
 */
import { expect, test } from 'vitest'
import { wgs84 } from '../../../src/base/coordinates'
import { haversineMeters } from '../../../src/shared/distance'
import { isOnSea } from './land'
import { isByOpenSea, nearestSea } from './openSea'

test.each([
  ['南碇岛', 24.1339, 118.0361, true],
  ['深沪湾防波堤', 24.6264, 118.6685, true],
  ['镇海角断崖', 24.2646, 118.1328, true],
  ['five kilometres off 镇海角', 24.22, 118.17, true],
  ['五缘湾桥下', 24.5314, 118.1767, false],
  ['海沧湾公园', 24.4789, 118.0378, false],
  ['漳州, inland', 24.51, 117.65, false],
  ['哈尔滨', 45.8, 126.53, false],
])('%s at %d, %d lies by the open sea: %s', (_, lat, lng, isOpen) =>
  expect(isByOpenSea(wgs84(lat, lng))).toBe(isOpen),
)

test('waves are looked for at sea, also where the rounded position lies on land, and not far inland', () => {
  const [cape, islet, island] = [wgs84(24.2646, 118.1328), wgs84(24.1339, 118.0361), wgs84(24.48, 118.13)]
  for (const at of [cape, islet, island]) {
    const sea = nearestSea(at)!
    expect(isOnSea(sea)).toBe(true)
    // As far as the first search goes; a point found only by the wider one for bays, up to 30 km,
    // would fail here.
    expect(haversineMeters(at, sea)).toBeLessThan(15_000)
  }
  const [yantian, harbin] = [wgs84(22.56, 114.23), wgs84(45.8, 126.53)]
  expect([yantian, harbin].map(at => nearestSea(at) !== undefined)).toEqual([true, false])
})

/*
 * Resolves coordinates with `placeAt` and compares the name of the water found: a point beside a
 * river gets that river, while one at a river mouth by the sea or in a park gets none.
 */
import { afterAll, expect, test } from 'vitest'
import { wgs84 } from '../../src/base/coordinates'
import { startTestServer } from '../server.testing'
import { findWater } from '../waters/waterBody'
import { placeAt } from './placeAt'

const server = await startTestServer({ sampleWorld: false })
afterAll(() => server.close())

test.each([
  ['沱江 at 内江, a kilometre beside its line', 29.59, 105.05, '沱江'],
  ['黄河 at 兰州', 36.066, 103.82, '黄河'],
  ['高屏溪, at whose mouth people fish in the sea', 22.475, 120.42, undefined],
  ['a park in 厦门', 24.46, 118.09, undefined],
])('a catch belongs to its river: %s', (_, lat, lng, name) => {
  expect(findWater(placeAt(server.places, wgs84(lat, lng)).waterId)?.name).toBe(name)
})

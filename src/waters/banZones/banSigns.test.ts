/*
 * Checks which closed waters get a sign in a view, and roughly where. Each view becomes a map
 * region with a fitting zoom, banSigns runs on the same four zones, and its points are compared
 * with the expected ones.
 */
import { expect, test } from 'vitest'
import { type BanZoneFeature, readBanZoneCollection } from '../../banZones/banZone'
import { wgs84 } from '../../base/coordinates'
import { haversineMeters } from '../../shared/distance'
import { banSigns } from './banSigns'

const box = (west: number, south: number, east: number, north: number) => [
  [west, south],
  [east, south],
  [east, north],
  [west, north],
  [west, south],
]
const zone = (name: string, ...coordinates: number[][][]): BanZoneFeature =>
  readBanZoneCollection({
    type: 'FeatureCollection',
    features: [{ type: 'Feature', geometry: { type: 'Polygon', coordinates }, properties: { name } }],
  })![0]!

/** A lake with an island in its middle, a river in two pieces, and a pond of a few pixels. */
const zones = [
  zone('湖', box(118, 24, 118.3, 24.1), box(118.05, 24.02, 118.2, 24.08)),
  zone('江', box(118, 24.2, 118.1, 24.24)),
  zone('江', box(118.1, 24.2, 118.3, 24.24)),
  zone('塘', box(118.2, 24.15, 118.205, 24.155)),
]
const signsIn = ([west, south, east, north]: readonly [number, number, number, number]) => {
  const view = { west, south, east, north, system: 'wgs84' as const }
  // The zoom at which the view is 375 pixels wide, where the whole world takes 512 pixels at zoom
  // 0. A view of 0.5 degrees gives log2(0.703 × 750), about 9.04.
  const zoom = Math.log2((360 / 512) * (375 / (east - west)))
  return banSigns(zones, { box: view, zoom }).map(({ geometry, properties }) => {
    const [lng = 0, lat = 0] = geometry.type === 'Point' ? geometry.coordinates : []
    return { name: properties?.name, at: wgs84(lat, lng) }
  })
}

// In the first view the lake's sign belongs east of the island, between 118.2 and 118.3, and the
// river's in the middle of both pieces. The third view lies wholly in the water, without any
// shore.
test.each([
  ['all of them', [117.9, 23.9, 118.4, 24.3], { 湖: [24.05, 118.25], 江: [24.22, 118.15] }],
  ['the west of the lake alone', [117.9, 23.95, 118.04, 24.15], { 湖: [24.05, 118.025] }],
  ['a part of the lake', [118.21, 24.02, 118.25, 24.08], { 湖: [24.05, 118.23] }],
] as const)('closed waters have one sign each in a view of %s', (_, view, expected) => {
  const signs = signsIn(view)
  // This also proves that the pond has no sign and that the river has one, not two.
  expect(signs.map(({ name }) => name)).toEqual(Object.keys(expected))
  for (const [i, [lat, lng]] of Object.values(expected).entries())
    expect(haversineMeters(signs[i]!.at, wgs84(lat, lng))).toBeLessThan(2000)
})

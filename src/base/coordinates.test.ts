/*
 * Checks how positions are read from loose records, how they move between WGS-84, GCJ-02 and
 * BD-09, and how distances come out. The expected values are partly published figures and partly
 * round trips, which need no reference. Xiamen serves as the common point, since it lies inside
 * the shifted area and so moves by hundreds of metres. Boxes and GeoJSON are compared with the
 * result for a single point, so they rest on the tests of `convertCoordinates`.
 */
import { describe, expect, test } from 'vitest'
import { ellipsoidDistanceMeters, haversineMeters } from '../shared/distance'
import {
  canonicalCoordinateType,
  convertBox,
  convertCoordinates,
  convertGeoJson,
  gcj02,
  type Position,
  positionUnder,
  readGcj02,
  wgs84,
} from './coordinates'
import { flat, optional, record, text } from './readers'

const xiamen = wgs84(24.4798, 118.0894)

describe('a position that lies among the other fields of a record', () => {
  const readSpot = record({ id: text, position: optional(flat(readGcj02)) })

  // A single zero is a real place, as on the prime meridian; only both together mean unknown.
  // Latitude 95 lies beyond the pole. `toEqual` lets an undefined position match a missing one.
  test.each([
    [{ lat: '24.5', lon: 118 }, gcj02(24.5, 118)],
    [{ latitude: 24.5, lng: 0 }, gcj02(24.5, 0)],
    [{ lat: 24.5 }, undefined],
    [{ lat: 0, lon: 0 }, undefined],
    [{ lat: 95, lon: 118 }, undefined],
  ])('%j lies at %j', (fields, position) =>
    expect(readSpot({ id: 1, ...fields })).toEqual({ id: '1', position }),
  )

  test('is read under the names that the record has for it', () => {
    const readWater = record({ center: flat(positionUnder(wgs84, 'center_lat', 'center_lon')) })
    expect(readWater({ lat: 1, lon: 1, center_lat: 31, center_lon: 120 })).toEqual({ center: wgs84(31, 120) })
    // Without `optional`, a missing position makes the whole record unreadable.
    expect(readWater({ lat: 1, lon: 1 })).toBeUndefined()
  })
})

describe('coordinate systems', () => {
  test('shifts a point of China by the known amount and back to its place', () => {
    // A published pair of the same spot in Beijing.
    const tiananmen = convertCoordinates(wgs84(39.907375, 116.391349), 'gcj02')
    // Four decimals allow 0.00005 degrees, about 5 m of latitude.
    expect(tiananmen.lat).toBeCloseTo(39.908778, 4)
    expect(tiananmen.lng).toBeCloseTo(116.397592, 4)
    const there = convertCoordinates(xiamen, 'gcj02')
    // The shifted numbers are relabelled as WGS-84 on purpose: with their true system the two
    // would count as nearly the same place.
    expect(haversineMeters(wgs84(there.lat, there.lng), xiamen)).toBeGreaterThan(300)
    for (const system of ['gcj02', 'bd09'] as const) {
      const back = convertCoordinates(convertCoordinates(xiamen, system), 'wgs84')
      // `shiftBack` repeats its correction four times and ends within a millimetre; the BD-09
      // formulas are only approximate inverses.
      expect(haversineMeters(back, xiamen)).toBeLessThan(system === 'gcj02' ? 0.001 : 1)
    }
  })

  test('counts the bounds of the shifted area as inside, and leaves the rest of the world', () => {
    const moved = (position: Position) => {
      const { lat, lng } = convertCoordinates(position, 'gcj02')
      return lat !== position.lat || lng !== position.lng
    }
    // Longitude 72.004 is the western bound itself. The others miss by a little: 0.8 is south of
    // 0.8293, and 140 east of 137.8347.
    expect([wgs84(30, 72.004), wgs84(30, 72.0039), wgs84(0.8, 100), wgs84(30, 140)].map(moved)).toEqual([
      true,
      false,
      false,
      false,
    ])
  })

  test('keeps results on the globe', () => {
    // Latitude is cut off at the pole, while longitude wraps: 190 + 180 leaves 10 after a full
    // turn, and 10 - 180 is -170. By the same rule 180 becomes -180.
    expect(convertCoordinates(wgs84(95, 190), 'gcj02')).toEqual(gcj02(90, -170))
    expect(convertCoordinates(wgs84(0, 180), 'gcj02').lng).toBe(-180)
  })

  test('moves boxes and GeoJSON like points, heights included', () => {
    const { lat, lng } = convertCoordinates(xiamen, 'gcj02')
    const line = {
      type: 'Feature' as const,
      properties: { name: '岸线' },
      geometry: { type: 'LineString' as const, coordinates: [[xiamen.lng, xiamen.lat, 12]] },
    }
    const placeless = { type: 'Feature' as const, properties: null, geometry: null as never }
    const moved = convertGeoJson(
      { type: 'FeatureCollection' as const, features: [line, placeless] },
      'wgs84',
      'gcj02',
    )
    expect(moved.features[0]!.geometry).toEqual({ type: 'LineString', coordinates: [[lng, lat, 12]] })
    expect(moved.features[1]).toEqual(placeless)
    // East and north are converted too, but only the south-western corner is compared.
    const box = { west: xiamen.lng, east: 120, south: xiamen.lat, north: 25, system: 'wgs84' as const }
    expect(convertBox(box, 'gcj02')).toMatchObject({ west: lng, south: lat, system: 'gcj02' })
  })

  test('reads every spelling of a system', () => {
    expect(
      [' GCJ-02 ', 'WGS', 'wgs-84', 'BD-09', 'bd', '', null, 'mars'].map(canonicalCoordinateType),
    ).toEqual(['gcj02', 'wgs84', 'wgs84', 'bd09', 'bd09', 'gcj02', 'gcj02', 'gcj02'])
  })
})

describe('distances', () => {
  test('measures great circles and the ellipsoid', () => {
    expect(haversineMeters(wgs84(0, 118), wgs84(1, 118))).toBeCloseTo(111195, 0)
    // Vincenty's own check: Flinders Peak to Buninyong, 54,972.271 m on nearly this ellipsoid.
    const flindersPeak = wgs84(-37.95103341666667, 144.42486788888888)
    const buninyong = wgs84(-37.65282113888889, 143.92649552777777)
    expect(ellipsoidDistanceMeters(flindersPeak, buninyong)).toBe(54972)
    expect(ellipsoidDistanceMeters(xiamen, xiamen)).toBe(0)
    expect(ellipsoidDistanceMeters(wgs84(0, 0), wgs84(0, 1))).toBe(111319)
    // Nearly opposite points are where Vincenty's iteration is known not to settle, so just a
    // lower bound is asked for.
    expect(ellipsoidDistanceMeters(wgs84(0, 0), wgs84(0.5, 179.7))).toBeGreaterThan(19_900_000)
  })

  test('compares positions of different systems on the same ground', () => {
    expect(haversineMeters(xiamen, convertCoordinates(xiamen, 'gcj02'))).toBeLessThan(3)
  })
})

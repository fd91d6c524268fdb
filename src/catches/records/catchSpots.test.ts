/*
 * Checks how the server's spots are read, which of them reach the map, and how a region is
 * written.
 */
import { expect, test } from 'vitest'
import { markersOf, readCatchFootprints, regionOf } from './catchSpots'

test('a spot without a place that makes sense stays in the list, off the map', () => {
  const spotList = [
    ...[
      { id: 1, lat: '24.4', lon: 118 },
      { id: 2, lat: 0, lon: 0 },
      { id: 3, lat: 0, lon: 1e-5 },
    ],
    ...[{ id: 4, lat: 95, lon: 10 }, { id: 5, lat: 'x', lon: 190 }, { id: 6 }, {}, 'x'],
  ]
  // Of the eight entries, the two without an id are dropped. The other six stay even where the
  // position can't be used.
  const { spots, top, daysBetween } = readCatchFootprints({ spotList, spotTop: null, avgDay: null })!
  expect([spots.length, top, daysBetween]).toEqual([6, undefined, undefined])
  // Exactly 0, 0 counts as no position, but 0, 0.00001 is a place.
  expect(markersOf(spots).map(({ id }) => id)).toEqual(['1', '3'])
})

test('a city that is its own province stands once', () => {
  expect(regionOf({ id: '1', province: '上海市', city: '上海市', district: '浦东新区' })).toBe(
    '上海市·浦东新区',
  )
})

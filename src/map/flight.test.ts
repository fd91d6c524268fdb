/*
 * Pins flight durations to the step tables: the shortest and the open-ended step by metres, and a
 * middle one by pixels.
 */
import { expect, test } from 'vitest'
import { gcj02, wgs84 } from '../base/coordinates'
import { cameraFlyDurationByPixels, flyDurationForDistance } from './flight'

test('flights last as long as the way asks for', () => {
  const beijing = gcj02(39.9042, 116.4074)
  // 0.0003 degrees of latitude are some 33 m, below the first bound of 100.
  expect(flyDurationForDistance(beijing, gcj02(39.9045, 116.4074))).toBe(450)
  // Nearly 9000 km, past the last finite bound of 7000 km.
  expect(flyDurationForDistance(beijing, wgs84(-33.87, 151.21))).toBe(4500)
  // 500 m at zoom 16 are some 240 pixels.
  expect(cameraFlyDurationByPixels(gcj02(30, 120), gcj02(30.0045, 120), 16)).toBe(500)
})

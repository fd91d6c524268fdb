/*
 * Pins down the exact text that the quantities and distance helpers write, from values in the
 * units they are kept in: °C, pascals, m/s and metres. The table covers rounding, signs and
 * labels; the tests after it cover missing values, the switch from metres to kilometres, and the
 * reading of distances that arrive in kilometres.
 */
import { expect, test } from 'vitest'
import {
  currentSpeeds,
  distances,
  distanceText,
  fromKilometres,
  fromKilometresIfKnown,
  pressureChanges,
  pressures,
  temperatureRange,
  temperatureRangeWithUnit,
  temperatures,
  waterHeights,
  windSpeeds,
} from './units'

// The first column is worked out while the table is built, and also names the case. A change of
// -0.001 m rounds to "-0.00", loses that sign and then gets a plus.
test.each([
  [temperatures.figure(25, 'fahrenheit'), '77.0'],
  [temperatures.figure(-3.26, 'celsius'), '-3.3'],
  [temperatures.figure(-0.04, 'celsius'), '0.0'],
  // From the unrounded value: 20.0 °C would be 68.0.
  [temperatures.text(20.04, 'fahrenheit'), '68.1°F'],
  [temperatureRange(18, undefined, 'celsius'), '18.0~--'],
  [temperatureRangeWithUnit({ min: 18 }, 'celsius'), '--'],
  [temperatureRangeWithUnit({ min: 18, max: 26.5 }, 'celsius'), '18.0~26.5°C'],
  [pressures.text(101300, 'hpa'), '1013.0 hPa'],
  [pressures.text(101300, 'kpa'), '101.30 kPa'],
  [pressures.text(101300, 'bar'), '1.013 bar'],
  [pressures.text(101300, 'mmhg'), '759.8 mmHg'],
  [pressureChanges.change(-120, 'hpa'), '-1.2 hPa'],
  [pressureChanges.change(-120, 'bar'), '-0.0012 bar'],
  [pressureChanges.change(0, 'hpa'), '+0.0 hPa'],
  [windSpeeds.text(10, 'knot'), '19.4 kn'],
  [windSpeeds.text(10, 'ms'), '10.0 m/s'],
  [windSpeeds.text(10, 'kmh'), '36.0 km/h'],
  [windSpeeds.text(10, 'mph'), '22.4 mph'],
  [currentSpeeds.text(0.51, 'cms'), '51.0 cm/s'],
  [currentSpeeds.text(0.51, 'ms'), '0.51 m/s'],
  [currentSpeeds.text(0.51, 'knot'), '0.99 kn'],
  [waterHeights.text(1.5, 'meter'), '1.50 m'],
  [waterHeights.text(1.5, 'feet'), '4.92 ft'],
  [waterHeights.change(-0.3, 'feet'), '-0.98 ft'],
  [waterHeights.change(-0.001, 'meter'), '+0.00 m'],
  [distances.text(10_000, 'mi'), '6.2 mi'],
  [distances.text(10_000, 'nm'), '5.4 nm'],
])('%s', (written, expected) => expect(written).toBe(expected))

test('what is missing stays missing in every unit', () => {
  const written = [
    temperatures.text(undefined, 'fahrenheit'),
    temperatureRange(undefined, undefined, 'celsius'),
    pressures.figure(undefined, 'bar'),
    windSpeeds.change(undefined, 'ms'),
  ]
  // A set of one proves that all four came out the same, with no unit or sign added.
  expect(new Set(written)).toEqual(new Set(['--']))
})

test('distances are as exact as one can walk them', () => {
  // 999.6 is there because rounding it in metres would give "1000 m"; from 999.5 on, kilometres
  // take over.
  const told = [0, 350, 999.6, 1000, 12_345, 1_234_500, undefined].map(metres => distanceText(metres, 'km'))
  expect(told).toEqual(['0 m', '350 m', '1.0 km', '1.0 km', '12.3 km', '1235 km', '--'])
  // Only kilometres give way to metres when near. 400 km are 248.5 miles, and from 100 on the
  // decimals go.
  expect([distanceText(800, 'nm'), distanceText(400_000, 'mi')]).toEqual(['0.4 nm', '249 mi'])
})

test('an answer’s 0 is a distance only where it leaves out what it does not know', () => {
  const sent = ['0.8', 0, -1, null, 'far']
  // "0.8" shows that numbers sent as text count, and become 800 metres.
  expect(sent.map(fromKilometresIfKnown)).toEqual([800, undefined, undefined, undefined, undefined])
  // The plain reader keeps 0 as a real distance.
  expect([0, null].map(fromKilometres)).toEqual([0, undefined])
})

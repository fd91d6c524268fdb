import { expect, test } from 'vitest'
import {
  aqiLevelText,
  formatTemperature,
  formatWindDirection,
  humidityPercent,
  percentOrDash,
  pressureNumber,
  pressureOrDash,
  temperatureRange,
  temperatureRangeWithUnit,
  temperatureWithUnit,
  visibilityWithUnit,
  windSpeedInUnit,
  windSpeedWithUnit,
} from './units'

test.each([
  [formatTemperature(25, 'fahrenheit'), '77.0'],
  [formatTemperature(-3.26, 'celsius'), '-3.3'],
  [formatTemperature(-0.04, 'celsius'), '0.0'],
  // From the unrounded value: 20.0 °C would be 68.0.
  [temperatureWithUnit(20.04, 'fahrenheit'), '68.1°F'],
  [temperatureRange(18, undefined, 'celsius'), '18.0~--'],
  [temperatureRangeWithUnit({ min: 18 }, 'celsius'), '--'],
  [temperatureRangeWithUnit({ min: 18, max: 26.5 }, 'celsius'), '18.0~26.5°C'],
  [pressureOrDash(101300, 'hpa'), '1013.0 hPa'],
  [pressureOrDash(101300, 'kpa'), '101.30 kPa'],
  [pressureOrDash(101300, 'mbar'), '1013.0 mbar'],
  [pressureOrDash(101300, 'bar'), '1.013 bar'],
  [pressureOrDash(101300, 'mmhg'), '759.8 mmHg'],
  [pressureNumber(101300, 'hpa'), '1013.0'],
  [windSpeedWithUnit(10, 'knot'), '19.4 kn'],
  [windSpeedWithUnit(10, 'ms'), '10.0 m/s'],
  [windSpeedWithUnit(10, 'kmh'), '36.0 km/h'],
  [windSpeedWithUnit(10, 'mph'), '22.4 mph'],
  [windSpeedInUnit(36, 'knot').toFixed(1), '19.4'],
  [visibilityWithUnit(10, 'km'), '10.0 km'],
  [visibilityWithUnit(10, 'mi'), '6.2 mi'],
  [visibilityWithUnit(10, 'nm'), '5.4 nm'],
  [formatWindDirection(100), '东 100°'],
  [formatWindDirection(-90), '西 270°'],
  [formatWindDirection(359.6), '北 360°'],
  [humidityPercent(0.555), '56%'],
  [[50, 51, 300, 301].map(aqiLevelText).join(), '优,良,重度,严重'],
])('%s', (written, expected) => expect(written).toBe(expected))

test('what is missing stays missing in every unit', () => {
  const written = [
    temperatureWithUnit(undefined, 'fahrenheit'),
    temperatureRange(undefined, undefined, 'celsius'),
    pressureOrDash(undefined, 'bar'),
    windSpeedWithUnit(undefined, 'ms'),
    visibilityWithUnit(undefined, 'nm'),
    formatWindDirection(undefined),
    humidityPercent(undefined),
    percentOrDash(undefined),
    aqiLevelText(undefined),
  ]
  expect(new Set(written)).toEqual(new Set(['--']))
})

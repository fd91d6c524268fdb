/*
 * Checks what the chart's tip says for the hour nearest to a given clock time, in default and in
 * chosen units.
 */
import { expect, test } from 'vitest'
import { atClock } from '../../common/days'
import { amountText } from '../../common/units'
import { defaultUserSettings } from '../../store/userSettings'
import { type WeatherChartKind, weatherChartTip } from './hourlyChartSeries'
import { nearestHourIndex } from './hourlyWeather'

/**
 * The hours lack apparent temperature, gust, visibility, precipitation and cloud, so the tests
 * also cover what the tip does with missing values.
 */
const hours = [14, 15, 16].map(hour => ({
  time: atClock(`${hour}:00`, new Date('2026-12-31T00:00+08:00'))!,
  temperature: 13,
  windSpeed: 10,
  pressure: 101325,
}))

/**
 * Joins heading and rows into one string, so that a row too many or too few fails the test as well
 * as a wrong figure.
 */
const tipAt = (kind: WeatherChartKind, clock: string, units = defaultUserSettings) => {
  const now = new Date(`2026-12-31T${clock}+08:00`)
  const tip = weatherChartTip(kind, hours, units)(nearestHourIndex(hours, now))
  return [tip.heading, ...tip.rows.map(row => `${row.label} ${amountText(row)}`)].join(', ')
}

test('the chart speaks of the hour nearest to now, in the chosen units', () => {
  // 14:30 is equally far from two hours, and the earlier one wins. The felt temperature falls back
  // to the measured one.
  expect(tipAt('temp', '14:30')).toBe('14:00, 温度 13.0°C, 体感 13.0°C')
  expect(tipAt('temp', '14:40', { ...defaultUserSettings, temperatureUnit: 'fahrenheit' })).toBe(
    '15:00, 温度 55.4°F, 体感 55.4°F',
  )
  // Long after the last hour, that hour is still the nearest. 10 m/s are 19.4 knots, and the
  // missing gust has no row.
  expect(tipAt('wind', '23:00', { ...defaultUserSettings, windSpeedUnit: 'knot' })).toBe(
    '16:00, 风速 19.4 kn',
  )
  expect(tipAt('atmosphere', '14:00', { ...defaultUserSettings, pressureUnit: 'bar' })).toBe(
    '14:00, 气压 1.013 bar',
  )
  // Missing rain is written as 0.00, while the missing cloud cover is left out.
  expect(tipAt('precipCloud', '14:00')).toBe('14:00, 降水 0.00 mm/h')
})

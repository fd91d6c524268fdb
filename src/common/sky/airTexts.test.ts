/*
 * Pins the wording at the edges: angles out of range, rounding, level bounds and missing values.
 */
import { expect, test } from 'vitest'
import { aqiLevelText, formatWindDirection, percentText, precipitationIntensityText } from './airTexts'

// 359.6 is rounded after it is normalised, so it reads 360°, not 0°. An index of 50 or 300 still
// belongs to the lower level.
test.each([
  [formatWindDirection(100), '东 100°'],
  [formatWindDirection(-90), '西 270°'],
  [formatWindDirection(359.6), '北 360°'],
  [percentText(0.555), '56%'],
  [[50, 51, 300, 301].map(aqiLevelText).join(), '优,良,重度,严重'],
])('%s', (written, expected) => expect(written).toBe(expected))

test('what is missing stays missing', () => {
  const written = [formatWindDirection, percentText, precipitationIntensityText, aqiLevelText].map(write =>
    write(undefined),
  )
  expect(new Set(written)).toEqual(new Set(['--']))
})

/*
 * Checks sunrise and sunset to the second for known days and places, and which word each share of
 * the daylight gets.
 */
import { expect, test } from 'vitest'
import { formatDay } from '../../common/days'
import { computeSunTimes, sunlightPeriodText } from './sun'

/**
 * An undefined instant stays undefined, so a day without a sunrise can be compared like the
 * others.
 */
const clock = (date?: Date) => date && formatDay(date, 'HH:mm:ss')

test.each([
  ['the longest day in Shanghai', '2024-06-21', 31.23, 121.47, '04:50:32', '19:01:24'],
  ['the shortest day in Shanghai', '2024-12-21', 31.23, 121.47, '06:48:43', '16:55:47'],
  ['an equinox on the equator', '2024-03-20', 0, 120, '06:04:09', '18:10:40'],
  ['the midnight sun', '2024-06-21', 80, 120, undefined, undefined],
  ['the polar night', '2024-12-21', 80, 120, undefined, undefined],
])('the sun rises and sets on %s', (_, day, latitude, longitude, sunrise, sunset) => {
  const times = computeSunTimes(new Date(`${day}T08:00:00+08:00`), latitude, longitude)
  expect([clock(times.sunrise), clock(times.sunset)]).toEqual([sunrise, sunset])
})

test('the daylight is told in five words', () => {
  // The shares sit on the borders: 0.05 still counts as sunrise, 0.5 is already afternoon and 0.95
  // already sunset.
  const words = [undefined, 0, 0.05, 0.2, 0.5, 0.94, 0.95, 1].map(sunlightPeriodText)
  expect(words).toEqual([
    '日照进度未知',
    '日出前后',
    '日出前后',
    '上午时段',
    '下午时段',
    '下午时段',
    '日落前后',
    '日落前后',
  ])
})

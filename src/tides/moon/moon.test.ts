import { describe, expect, test } from 'vitest'
import { clockText } from '../../common/days'
import { MoonModel } from './MoonModel'
import { moonDayOf, moonPhaseName, moonPhaseTip } from './moonDay'
import { compassPointName, moonIllumination, moonPosition, moonTimes } from './moonEphemeris'

const shanghai = [31.23, 121.47] as const
const midnight = (day: string) => new Date(`${day}T00:00:00`)

describe('the moon over Shanghai at midnight', () => {
  test.each([
    ['2024-06-22', 0.9958, 0.4794, 30.04, 187.2, 384_254, '19:33', '04:26'],
    ['2024-07-06', 0.0022, 0.9849, -30.27, 1.7, 386_808, '04:48', '19:49'],
    ['2024-06-14', 0.4524, 0.2348, 0.48, 278.4, 405_413, '11:49', '00:01'],
    ['2024-06-29', 0.5297, 0.7405, 4.43, 91.6, 364_135, '--:--', '12:18'],
  ])('on %s', (day, fraction, phase, altitude, azimuth, distance, rise, set) => {
    const light = moonIllumination(midnight(day))
    const position = moonPosition(midnight(day), ...shanghai)
    const times = moonTimes(midnight(day), ...shanghai)
    expect(light.fraction).toBeCloseTo(fraction, 4)
    expect(light.phase).toBeCloseTo(phase, 4)
    expect(position.altitude).toBeCloseTo(altitude, 2)
    expect(position.azimuth).toBeCloseTo(azimuth, 1)
    expect(position.distanceKm).toBeCloseTo(distance, 0)
    expect([clockText(times.rise), clockText(times.set)]).toEqual([rise, set])
  })
})

test('the compass names sectors, not points', () => {
  const names = [22, 111.9, 112, 336.9, 337, 360, -10].map(compassPointName)
  expect(names).toEqual(['东北', '东', '东南', '西北', '北', '北', '北'])
})

test.each([
  [0.01, 0.9, '新月'],
  [0.0101, 0.1, '眉月'],
  [0.0101, 0.9, '残月'],
  [0.49, 0.25, '上弦月'],
  [0.52, 0.3, '盈凸月'],
  [0.99, 0.3, '满月'],
  [0.52, 0.7, '亏凸月'],
  [0.51, 0.75, '下弦月'],
  [0.7, 0.5, '残月'],
])('a moon lit to %d in phase %d is %s', (fraction, phase, name) => {
  expect(moonPhaseName(fraction, phase)).toBe(name)
  expect(moonPhaseTip(name)).toMatch(/。$/)
})

describe('the day of the moon', () => {
  test('has its transit between a rise and the set that follows, every day of a year', () => {
    for (let i = 0; i < 366; i++) {
      const day = moonDayOf(new Date(2024, 0, 1 + i), 24.45, 118.07)
      const hoursAfterRise = (day.upperTransit!.getTime() - day.rise!.getTime()) / 3_600_000
      expect(hoursAfterRise).toBeGreaterThan(5)
      expect(hoursAfterRise).toBeLessThan(8)
    }
  })

  test('borrows a missing rise from the day before and a missing set from the day after', () => {
    const noRise = moonDayOf(midnight('2024-06-29'), ...shanghai)
    expect([noRise.rise?.getDate(), noRise.riseOnPreviousDay, noRise.setOnNextDay]).toEqual([28, true, false])
    const noSet = moonDayOf(midnight('2024-06-13'), ...shanghai)
    expect([noSet.set?.getDate(), noSet.riseOnPreviousDay, noSet.setOnNextDay]).toEqual([14, false, true])
  })

  test('is told without a place as far as it can be', () => {
    const day = moonDayOf(midnight('2024-06-22'))
    expect(day).toMatchObject({ phaseName: '满月', age: 16 })
    expect([day.altitude, day.distanceKm, day.rise, day.upperTransit]).toEqual(Array(4).fill(undefined))
  })

  test('has no transit where the moon does not set', () => {
    const polar = moonDayOf(midnight('2024-06-08'), 80, 120)
    expect([polar.rise, polar.set, polar.upperTransit]).toEqual([undefined, undefined, undefined])
  })
})

test('the page offers yesterday to five days ahead, and no other day', () => {
  const model = new MoonModel(new Date('2026-03-01T23:59:00'))
  expect(model.days.map(day => day.getDate())).toEqual([28, 1, 2, 3, 4, 5, 6])
  expect(model.selectedIndex).toBe(1)
  model.selectDay(midnight('2026-03-05'))
  model.selectDay(midnight('2026-03-09'))
  expect(model.selectedIndex).toBe(5)
})

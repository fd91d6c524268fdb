/*
 * Checks the made-up weather for sense rather than for exact numbers. Hours come straight from
 * skyAt, whole days with sunrise and sunset from testSky, for four places between the tropics and
 * the cold north. The tests ask whether the values of one hour agree, whether climate and daylight
 * show in them, and whether they change gently in time and space. The bounds are loose, so
 * constants of the weather can be tuned until a rule breaks.
 */
import { expect, test } from 'vitest'
import { dayMs, dayOf } from '../../../src/base/chinaTime'
import { convertCoordinates, wgs84 } from '../../../src/base/coordinates'
import { meanOf } from '../../../src/base/numbers'
import { isRainSkycon } from '../../../src/shared/sky/words'
import { hPa, kmh } from '../../../src/shared/unitFactors'
import type { SkyHour } from './Sky'
import { skyAt } from './sampleSky'
import { testSky } from './sky.testing'

const places = {
  厦门: wgs84(24.48, 118.09),
  海口: wgs84(20.04, 110.32),
  青岛: wgs84(36.05, 120.4),
  哈尔滨: wgs84(45.8, 126.53),
}
const everyPlace = Object.values(places)

/** Every sixth hour of a year, at all places. */
const year: SkyHour[] = everyPlace.flatMap(place =>
  Array.from({ length: 4 * 365 }, (_, i) => skyAt(place, new Date(Date.UTC(2026, 0, 1, i * 6)))),
)

test('sky, rain, cloud and humidity of an hour agree', () => {
  for (const hour of year) {
    const falling = isRainSkycon(hour.skycon) || hour.skycon.includes('SNOW')
    // Holds both ways: no rain or snow in the sky without an amount, and no amount under a dry
    // sky.
    expect(falling).toBe(hour.precipitation > 0)
    if (falling) expect(hour.cloud).toBeGreaterThan(0.8)
    if (hour.skycon.startsWith('CLEAR')) expect(hour.cloud).toBeLessThan(0.3)
    if (hour.skycon.includes('SNOW')) expect(hour.temperature).toBeLessThan(1)
    expect(hour.dewPoint).toBeLessThan(hour.temperature)
    expect(hour.gust).toBeGreaterThanOrEqual(hour.windSpeed)
    expect(hour.humidity).toBeGreaterThan(0)
    expect(hour.humidity).toBeLessThan(1)
  }
  // The checks above would also pass if it never rained, so the year has to bring each of these
  // skies at least once.
  const seen = new Set(year.map(hour => hour.skycon))
  const everyYear = [
    'CLEAR_DAY',
    'CLOUDY',
    'LIGHT_RAIN',
    'HEAVY_RAIN',
    'THUNDER_SHOWER',
    'LIGHT_SNOW',
    'FOG',
  ] as const
  for (const sky of everyYear) expect(seen).toContain(sky)
})

test('season, latitude and time of day set the level', () => {
  // Averages six days spread over the month, so that one cold or warm spell doesn't decide the
  // result.
  const usualWarmth = (place: (typeof everyPlace)[0], month: string) => {
    const days = [3, 8, 13, 18, 23, 28].map(
      day => testSky(place).day(`2026-${month}-${String(day).padStart(2, '0')}`)!,
    )
    return meanOf(days.map(day => day.mean))
  }
  const winter = [places.海口, places.厦门, places.青岛, places.哈尔滨].map(place => usualWarmth(place, '01'))
  // The places are listed from south to north, and toSorted leaves the list as it is, so January
  // must get colder at each step.
  expect(winter).toEqual(winter.toSorted((a, b) => b - a))
  expect(winter[1]).toBeGreaterThan(8)
  expect(winter[3]).toBeLessThan(-8)
  for (const place of everyPlace) {
    expect(usualWarmth(place, '07')).toBeGreaterThan(20)
    const { hours, sunrise } = testSky(place).day('2026-10-16')!
    expect(hours[14]!.temperature).toBeGreaterThan(hours[5]!.temperature)
    // Hours are whole and the first light is weak, hence the two hours of leeway around sunrise.
    const firstLight = hours.findIndex(hour => hour.uv! > 0)
    expect(Math.abs(hours[firstLight]!.time.getTime() - sunrise!.getTime())).toBeLessThan(2 * 3_600_000)
  }
})

test('by the sky it is day from sunrise to sunset', () => {
  for (let start = Date.UTC(2026, 0, 1); start < Date.UTC(2027, 0, 1); start += dayMs) {
    const { hours, sunrise, sunset } = testSky(places.青岛).day(dayOf(start))!
    for (const { time, skycon } of hours) {
      // An hour exactly at sunrise or sunset counts as day. Skies without either ending, such as
      // rain, pass anyway.
      const dark = time < sunrise! || time > sunset!
      expect(skycon).not.toContain(dark ? '_DAY' : '_NIGHT')
    }
  }
})

test('the next hour and the next town are much the same', () => {
  // Steps of 7 hours reach every hour of the day in turn, as 7 and 24 share no divisor; 300 of
  // them last from June until late August.
  for (let i = 0; i < 300; i++) {
    const time = new Date(Date.UTC(2026, 5, 1, i * 7))
    const here = skyAt(places.厦门, time)
    for (const near of [
      skyAt(places.厦门, new Date(time.getTime() + 3_600_000)),
      skyAt(wgs84(24.6, 118.2), time),
    ]) {
      expect(Math.abs(near.temperature - here.temperature)).toBeLessThan(3)
      expect(Math.abs(near.pressure - here.pressure)).toBeLessThan(1.5 * hPa)
      expect(Math.abs(near.windSpeed - here.windSpeed)).toBeLessThan(6 * kmh)
    }
  }
})

test('one place has one air, in whichever coordinate system it is asked, until half past', () => {
  // Both moments belong to 14:00: one second after 13:30 already does, and 14:30 itself still
  // does. The hours must be equal in all their fields, though the place is given in other
  // coordinates.
  const fourteen = testSky(places.厦门).day('2026-12-31')!.hours[14]
  const asked = ['13:30:01', '14:30:00'].map(clock =>
    skyAt(convertCoordinates(places.厦门, 'gcj02'), new Date(`2026-12-31T${clock}+08:00`)),
  )
  expect(asked).toEqual([fourteen, fourteen])
})

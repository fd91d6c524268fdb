/*
 * Checks how a loosely shaped server answer becomes the weather that a page shows. Small answers
 * are built around one fixed moment, parsed and compared; the full sample runs on the real clock
 * instead. Much depends on two moments, when the answer came and when it is looked at: parse makes
 * them equal, while the test of an old answer keeps the first and moves the second.
 */
import { expect, test } from 'vitest'
import * as samples from '../../../e2e/maker/samples'
import { wgs84 } from '../../base/coordinates'
import { calendarDate, clockText } from '../../common/days'
import { parseWeatherSnapshot } from './weatherSnapshot'

/**
 * The last day of a year, so tomorrow also changes month and year. 14:40 lies within the hour of
 * 14:00 but is nearer to 15:00, and the tests below rely on both.
 */
const now = new Date('2026-12-31T14:40:00+08:00')
const parse = (data: object) => parseWeatherSnapshot({ data: { ...data }, time: now })
const onDay = (day: string, fields: object) => ({ date: `${day}T00:00+08:00`, ...fields })
/**
 * A full hour counted from midnight of 31 December: 14 takes the 40 minutes off now and gives
 * 14:00, and 38 gives 14:00 on 1 January.
 */
const atHour = (hour: number, fields: object) => ({
  datetime: new Date(now.getTime() + (hour - 14) * 3_600_000 - 40 * 60_000).toISOString(),
  ...fields,
})

test('every figure is found where the documents have it, in the app’s own unit', () => {
  const weather = parseWeatherSnapshot({ data: samples.weather(), time: new Date() })
  // Hides the Date of the same name above. The present air and the first hour must both come to
  // these figures.
  const now = {
    skycon: 'CLOUDY',
    temperature: 32,
    humidity: 0.75,
    pressure: 100_800,
    windSpeed: 1,
    windDirection: 90,
    gust: 2,
    precipitation: 0,
    visibility: 12_000,
    cloud: 0.8,
  }
  expect(weather).toMatchObject({ ...now, apparentTemperature: 38, aqi: 60, chanceOfRain: 0.2 })
  expect(weather.hourly[0]).toMatchObject({ ...now, dewPoint: 27, chanceOfRain: 0.2 })
})

// 36 km/h becomes 10 m/s. The speed comes from wind_08h_20h but the direction from wind, so 45 and
// not 90. A probability of 0.35 stays a share, while 140 is taken as percent and capped at 1.
test('today is found by its date, the later days are sorted, and an odd entry costs only itself', () => {
  const weather = parse({
    daily: {
      temperature: [
        onDay('2027-01-02', { min: 9, max: '19.5' }),
        null,
        onDay('2026-12-31', { min: 8, max: 17, avg: 12 }),
        onDay('2026-12-30', { min: 1, max: 2 }),
        { date: '下周', min: 3 },
        onDay('2027-01-01', { max: 18 }),
      ],
      danger: [onDay('2027-01-02', { value: ['swell', 'kraken'] })],
      wind_08h_20h: [onDay('2027-01-01', { avg: { speed: 36, direction: 90 } })],
      wind: [onDay('2027-01-01', { avg: { direction: 45 } })],
      precipitation: [onDay('2027-01-01', { probability: 0.35 }), onDay('2027-01-02', { probability: 140 })],
      air_quality: {
        aqi: [onDay('2027-01-01', { avg: { usa: 80 } })],
        aqi_chn: [onDay('2027-01-01', { avg: 61 })],
      },
      life_index: { comfort: [onDay('2026-12-31', { index: 3, desc: '舒适' })], dressing: 'x' },
    },
  })
  expect(weather.todayTemperature).toEqual({ min: 8, max: 17, avg: 12 })
  // The list starts after today, so 30 and 31 December are missing. toEqual passes over undefined
  // fields, so 1 January needs no temperatureMin.
  expect(weather.daily.map(({ date, ...day }) => [calendarDate(date).day, day])).toEqual([
    [1, { temperatureMax: 18, windSpeed: 10, windDirection: 45, chanceOfRain: 0.35, aqi: 61, dangers: [] }],
    [2, { temperatureMin: 9, temperatureMax: 19.5, chanceOfRain: 1, dangers: ['swell'] }],
  ])
  expect(weather.lifeIndices).toEqual([{ key: 'comfort', label: '舒适度', index: '3', desc: '舒适' }])
})

test('the series of an hour are put together, and the first 24 hours kept', () => {
  // Runs backwards, from 13:00 on 2 January with 0 to 14:00 today with 47, so the hours must be
  // sorted before they are cut to 24.
  const hours = Array.from({ length: 48 }, (_, i) => atHour(61 - i, { value: i }))
  const weather = parse({
    hourly: {
      temperature: hours,
      gust: [atHour(15, { value: 72 })],
      precipitation: [atHour(15, { value: 0, probability: 20 })],
    },
  })
  expect(weather.hourly).toHaveLength(24)
  // At 14:40 the hour of 14:00 isn't over yet, so it still leads the list.
  expect(weather.hourly[0]).toEqual({ time: new Date('2026-12-31T14:00:00+08:00'), temperature: 47 })
  // At 14:40 the hour of 15:00 is the nearest; it fills in what the present leaves open.
  expect(weather).toMatchObject({ gust: 20, chanceOfRain: 0.2, isRaining: false })
})

// Strength counts as rain above 0.02, even under a cloudy sky; exactly 0.02 with snow does not.
test.each([
  [{ realtime: { skycon: 'LIGHT_RAIN' } }, true],
  [{ realtime: { skycon: 'thunder_shower' } }, true],
  [{ realtime: { skycon: 'CLOUDY', precipitation: { local: { intensity: 0.03 } } } }, true],
  [{ hourly: { precipitation: [atHour(14, { value: 0.5 })] } }, true],
  [{ realtime: { skycon: 'HEAVY_SNOW', precipitation: { local: { intensity: 0.02 } } } }, false],
])('%j: rain %s', (data, raining) => expect(parse(data).isRaining).toBe(raining))

test('the sun’s times come from the answer, else from the place', () => {
  const astro = [onDay('2026-12-31', { sunrise: { time: 'bald' }, sunset: { time: '17:30' } })]
  expect(parse({ daily: { astro } })).toMatchObject({
    sunrise: undefined,
    sunset: new Date('2026-12-31T17:30+08:00'),
  })
  expect(parse({}).sunrise).toBeUndefined()
  // With neither time in the answer, the place is enough to reckon both.
  const reckoned = parseWeatherSnapshot({ data: {}, place: wgs84(31.23, 121.47), time: now })
  expect(clockText(reckoned.sunrise)).toMatch(/^06/)
})

test('the place is named by its two most local regions', () => {
  const named = (...names: string[]) =>
    parse({ alert: { adcodes: names.map(name => ({ name })) } }).regionName
  expect(named('福建省', '厦门市', '思明区')).toBe('厦门市 思明区')
  expect(named('福建省', '厦门市', '')).toBe('福建省 厦门市')
  expect(named('上海市')).toBe('上海市')
})

test('an old answer tells of the hour that it is now, no more what was true then, and still warns', () => {
  // One value every six hours from 14:00, so the fifth, a thunder shower at 15 degrees, falls at
  // 14:00 on 1 January.
  const hours = (values: (string | number)[]) => values.map((value, i) => atHour(14 + i * 6, { value }))
  const data = {
    realtime: { skycon: 'CLEAR_DAY', temperature: 18 },
    forecast_keypoint: '傍晚转阴',
    hourly: {
      skycon: hours(['CLEAR_DAY', 'CLEAR_NIGHT', 'CLOUDY', 'CLOUDY', 'THUNDER_SHOWER']),
      temperature: hours([18, 12, 9, 11, 15]),
    },
    daily: {
      temperature: [onDay('2026-12-31', { min: 8, max: 19 })],
      skycon: [onDay('2027-01-03', { value: 'FOG' })],
    },
  }
  const at = (moment: string) => parseWeatherSnapshot({ data, time: now }, new Date(`${moment}+08:00`))
  // 14:40 and 14:50 share 15:00 as their nearest hour, so the measured 18 still holds. Tomorrow's
  // thunder is joined to the server's own sentence.
  expect(at('2026-12-31T14:50')).toMatchObject({
    temperature: 18,
    forecastKeypoint: '傍晚转阴；明天14点前后有雷阵雨，及早收竿离开水边，别等打雷',
  })

  const nextDay = at('2027-01-01T14:20')
  // 14:20 is nearest to 14:00, whose forecast replaces what was measured; its sky alone makes it
  // rain.
  expect(nextDay).toMatchObject({ skyconText: '雷阵雨', temperature: 15, isRaining: true })
  expect(nextDay.loadedAt).toBe(now)
  // What is near leads the page, and isn't repeated.
  expect([nextDay.forecastKeypoint, nextDay.hourly.length]).toEqual(['', 1])
  expect(nextDay.dangers).toHaveLength(1)
  // A day that is over says nothing of today.
  expect(nextDay.todayTemperature.max).toBeUndefined()

  // Beyond the last hour, the day's own sky is all that is known.
  const { skyconText, temperature, hourly } = at('2027-01-03T14:20')
  expect([skyconText, temperature, hourly]).toEqual(['雾', undefined, []])
})

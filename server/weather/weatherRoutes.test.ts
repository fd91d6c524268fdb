/*
 * Checks that the app's own parser can read the whole weather answer, and that the weather, tide
 * and fishing index routes agree about one place and hour. The tests start a server on a chosen
 * clock, post to it as a guest and close it at the end. What they expect comes mostly from the
 * sample sky or from a second route, so two ways to the same air are held against each other.
 */
import { expect, test, vi } from 'vitest'
import { convertCoordinates, gcj02 } from '../../src/base/coordinates'
import { PageLife } from '../../src/common/PageLife'
import { TideDetailModel } from '../../src/tides/station/TideDetailModel'
import { readTideDetail } from '../../src/tides/station/tideDetail'
import { parseWeatherSnapshot } from '../../src/weather/forecast/weatherSnapshot'
import { startTestServer } from '../server.testing'
import { skyAt } from '../world/sky/sampleSky'
import { tideStations } from '../world/tides/tideStations'

const now = Date.parse('2026-12-31T14:20:00+08:00')

test('the app reads a whole forecast from the answer, and it is that of the one sky', async () => {
  const server = await startTestServer({ now: () => now })
  const place = gcj02(39.9, 116.4)
  const { data } = await server.guest.post('/v1/map/weather', { lat: place.lat, lon: place.lng })
  const weather = parseWeatherSnapshot({ data, place, time: new Date(now) })

  const sky = skyAt(place, new Date(now))
  // A precision of 1 accepts a difference below 0.05, which leaves room for a temperature rounded
  // to one decimal.
  expect(weather.temperature).toBeCloseTo(sky.temperature, 1)
  expect(weather).toMatchObject({ skycon: sky.skycon, regionName: '北京市 东城区' })
  expect(weather.hourly).toHaveLength(24)
  // The first hour is asked of the sky for the same moment as the present, so both must tell the
  // same air.
  expect(weather.hourly[0]).toMatchObject({ temperature: weather.temperature, pressure: weather.pressure })
  expect(weather.daily).toHaveLength(14)
  expect(weather.lifeIndices).toHaveLength(5)

  // Gives the fields that are there but undefined, so that a failure names them.
  const missing = (record: object) => Object.entries(record).filter(([, value]) => value === undefined)
  for (const record of [weather, ...weather.hourly, ...weather.daily]) expect(missing(record)).toEqual([])
  // A field that is left out altogether escapes the search for undefined values; the count of keys
  // catches it.
  expect(Object.keys(weather.daily[0]!)).toHaveLength(14)
  const { min, max } = weather.todayTemperature
  expect(min).toBeLessThanOrEqual(weather.temperature!)
  expect(max).toBeGreaterThanOrEqual(weather.temperature!)
  await server.close()
})

test('without a whole position the answer is that of the home town; far out nothing is named', async () => {
  const server = await startTestServer({ now: () => now })
  const regions = async (form: object) => {
    const { data } = await server.guest.post('/v1/map/weather', form)
    return parseWeatherSnapshot({ data, time: new Date(now) }).regionName
  }
  // A latitude alone makes no position, so the route falls back to the home town.
  expect(await regions({ lat: 39.9 })).toBe('厦门市 思明区')
  expect(await regions({ lat: 22.29, lon: 114.17 })).toBe('香港')
  expect(await regions({ lat: 20, lon: 160 })).toBe('')
  await server.close()
})

test('weather, tides and fishing index say the same of one place and hour', async () => {
  const server = await startTestServer({ now: () => now })
  const station = tideStations.find(each => each.name === '厦门')!
  const { lat, lng: lon } = convertCoordinates(station.position, 'gcj02')
  const weather = await server.guest.post('/v1/map/weather', { lat, lon })
  const day = { stationNo: station.stationNo, day: '2026-12-31' }
  const tides = await server.guest.post('/v1/tides/getTidesDetail', day)
  const species = await server.guest.get('/v1/weather/indexFishData', { fishingType: 'h' })
  const asked = { lat, lon, date: '20261231', fishingType: 'h', fishId: species.data[0].fishId }
  const index = await server.guest.post('/v1/map/indexData', asked)
  const { temperature, pressure, humidity, wind, skycon } = weather.data.realtime
  // At 14:20 the entry for 14:00 is the one to compare, and it has index 14 in the day's list.
  const tideHour = tides.data.chartTides[14].weathers
  expect(tideHour).toMatchObject({
    temperature,
    pressure,
    humidity,
    wind: { speed: wind.speed },
    skyCon: skycon,
  })
  expect(index.data.hourly[14]).toMatchObject({ hours: '14', temperature, humidity, weather: skycon })
  await server.close()
})

// Times around which rounding to the hour matters: 14:30 is just halfway, 14:31 is past it, and
// 23:45 is nearer to the next day's midnight than to 23:00.
test.each(['14:30', '14:31', '23:45'])(
  'at %s, the weather page and the tide page show the same air',
  async clock => {
    const time = new Date(`2026-12-31T${clock}:00+08:00`)
    // Only `Date` is faked, so the server's timers go on as usual while the server and the app's
    // code read the same time.
    vi.useFakeTimers({ toFake: ['Date'], now: time })
    const server = await startTestServer({ now: () => Date.now() })
    const { stationNo, position } = tideStations.find(each => each.name === '厦门')!
    const { lat, lng: lon } = convertCoordinates(position, 'gcj02')
    const { data } = await server.guest.post('/v1/map/weather', { lat, lon })
    const { temperature, pressure, skycon } = parseWeatherSnapshot({ data, time })
    const answer = await server.guest.post('/v1/tides/getTidesDetail', { stationNo, day: '2026-12-31' })
    // The model gets the answer fetched above through `load`; `known` offers nothing, so no
    // earlier answer can take its place.
    const tides = new TideDetailModel(new PageLife(), stationNo, undefined, {
      load: async () => readTideDetail(answer.data)!,
      known: async () => undefined,
    })
    // The model loads asynchronously and may have no selected hour at first, so the check is
    // repeated until it holds.
    await vi.waitFor(() =>
      expect(tides.selectedHour?.weather).toMatchObject({ temperature, pressure, skycon }),
    )
    vi.useRealTimers()
    await server.close()
  },
)

/*
 * Runs the server against a played weather service and reads from its pages what the real weather
 * source makes of the answers. A test sets the service's change, mood or missing series, opens a
 * server, asks its pages and moves the shared clock, which server and service both read. How far
 * the clock has moved decides whether an answer is fresh, old or gone, so trouble has to be set
 * before time is moved on. Every test closes the server it opened, while the one service lasts for
 * the whole file and is calmed between tests.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { dayMs, hourMs, midnightOf } from '../../src/base/chinaTime'
import { wgs84 } from '../../src/base/coordinates'
import { placeKind } from '../../src/shared/placeKind'
import { readTideDetail } from '../../src/tides/station/tideDetail'
import { isForetold } from '../../src/tides/station/tideReadings'
import { startTestServer } from '../server.testing'
import { PlayedWeather } from './PlayedWeather.testing'
import { toldWarning } from './toldWarning.testing'

const start = Date.parse('2027-04-28T10:10:00+08:00')
let now = start

/**
 * Hours given to service.change count from the midnight that begins this day: 15 is 15:00, 30 is
 * 06:00 of the next day, and days before it have negative hours. The clock is handed over as a
 * function, so a later change of now is seen here too.
 */
const service = new PlayedWeather('2027-04-28', () => now)

const open = async () => {
  const server = await startTestServer({
    now: () => now,
    sampleWorld: false,
    weather: { address: service.address },
  })
  const place = { position: wgs84(24.6404, 117.6549), address: '', about: {} }
  const waterSpotId = server.places.add({ ...place, kind: placeKind.spot, name: '浦南渡口' })
  server.places.add({ ...place, kind: placeKind.levelStation, name: '浦南水文站' })
  // Not quite where the two places lie, yet in the same cell: 24.6404, 117.6549 and 24.64, 117.66
  // both round to 24.6, 117.7. So the pages share one answer, on which the counts of questions
  // rest.
  const here = { lat: 24.64, lon: 117.66 }
  const ask = {
    weather: () => server.guest.post('/v1/map/weather', here),
    index: () => server.guest.post('/v1/map/indexData', { ...here, fishId: '101', fishingType: 't' }),
    spot: () => server.guest.get('/v1/water/spotDetail', { waterSpotId }),
    tides: () => server.guest.post('/v1/tides/getTidesDetail', { stationNo: '15010' }),
  }
  return { ...server, ask }
}

/**
 * The weather source writes each failed question to the console, and several tests make it fail on
 * purpose.
 */
const errors = vi.spyOn(console, 'error').mockImplementation(() => {})
beforeEach(() => {
  now = start
  service.calmDown()
  errors.mockClear()
})
afterAll(() => service.close())

test('all pages speak of the real weather, which is asked for once in an hour', async () => {
  service.change = hour => (hour === 15 ? { weather_code: 95 } : hour === 30 ? { weather_code: 45 } : {})
  const { ask, close } = await open()
  // Asked at the same moment, the three pages wait for the same running question of a cell instead
  // of each sending its own.
  const [weather, index, spot] = await Promise.all([ask.weather(), ask.index(), ask.spot()])
  expect(weather.data).toMatchObject({
    realtime: { temperature: 21.5, skycon: 'CLEAR_DAY', pressure: 101_420, humidity: 0.6, visibility: 24 },
  })
  for (const { data } of [weather, index, spot])
    expect(toldWarning(data, now)).toMatch('15点前后有雷阵雨，及早收竿离开水边，别等打雷，预计持续到16点前后')
  expect(weather.data.realtime.wind).toMatchObject({ speed: 10.8, direction: 90, gust: 18 })
  expect(weather.data.daily.air_quality.aqi[0].avg).toEqual({ usa: 42 })
  expect(index.data.hourly[15]).toMatchObject({ weather: 'THUNDER_SHOWER' })
  expect(index.data.hourly[15].score).toBeLessThanOrEqual(20)
  // One question each for air and air quality, and none for the sea. The sample's flood of that day forbids nothing.
  expect(service.questions).toHaveLength(2)
  // It is 11:00 now and the answers are 50 minutes old, still within the hour for which they are
  // fresh.
  now += 50 * 60_000
  await ask.weather()
  expect(service.questions).toHaveLength(2)
  // At 11:20 they are 70 minutes old, so both air and air quality are asked for again.
  now += 20 * 60_000
  await ask.weather()
  expect(service.questions).toHaveLength(4)
  await close()
})

test('gusts and rain, which the service tells when their hour is over, are known from its beginning', async () => {
  // The gust told at 15:00 belongs to the hour from 14:00, and the rain told at 20:00 to the hour
  // from 19:00. readHours moves both back by an hour, hence the 14 and 19 in the warning below.
  service.change = hour => (hour === 15 ? { wind_gusts_10m: 65 } : hour === 20 ? { precipitation: 4 } : {})
  const { ask, close } = await open()
  expect(toldWarning((await ask.weather()).data, now)).toBe(
    '14点前后风大浪急，不要靠近水边，预计持续到15点前后；19点前后有大雨，小心涨水和路滑，预计持续到20点前后',
  )
  await close()
})

test('what is said of ice follows from the frost of the last weeks, which is asked for once a day', async () => {
  const { guest, close } = await open()
  const advice = async () => {
    const asked = { lat: 45.75, lon: 126.64, fishId: '101', fishingType: 't' }
    return (await guest.post('/v1/map/indexData', asked)).data.aiAdvice.fishingAdvice
  }
  // Hours less than thawedDays before now have 4 degrees, and so have all hours to come; whatever
  // is earlier has 15 degrees of frost. With 0 the whole past is frozen, with 4 the last four days
  // have thawed.
  const inWinter = (thawedDays: number) => (hour: number) => {
    const warmth = now - midnightOf('2027-04-28') - hour * hourMs < thawedDays * dayMs ? 4 : -15
    return { temperature_2m: warmth, apparent_temperature: warmth }
  }
  now = Date.parse('2027-01-20T08:00:00+08:00')
  service.change = inWinter(0)
  expect(await advice()).toMatch('上冰前先探冰，避开冰缝')
  // The air is stale after two hours and is asked for again, but the answer about frost stays
  // fresh for a day.
  now += 2 * hourMs
  await advice()
  expect(service.questions.filter(({ search }) => search.includes('past_days=60'))).toHaveLength(1)
  now += dayMs
  service.change = inWinter(4)
  expect(await advice()).toMatch('冰已经酥了，看着厚也不要上冰')
  // Only the question about frost fails, so there still is weather to advise on. Two days later
  // the last answer about frost has outlived its single day, and the advice can no longer say
  // whether the ice holds or thaws.
  service.mood = 'busy'
  service.moodyPart = 'past_days=60'
  now += 2 * dayMs
  expect(await advice()).toMatch(/上冰前先探冰。$/)
  await close()
})

test('where the service tells no sight, it still tells of fog', async () => {
  // Sight is not among the figures an answer must have. Without it skyHourOf takes sight as
  // unlimited, so here only code 45 can tell of the fog that begins at 13:00.
  service.change = hour => ({ visibility: null, weather_code: hour > 12 ? 45 : 0 })
  const { ask, close } = await open()
  const { data } = await ask.index()
  expect(data.goldenWindowList.length).toBeGreaterThan(0)
  for (const { endHour } of data.goldenWindowList) expect(endHour).toBeLessThanOrEqual(12)
  expect(toldWarning(data, now)).toMatch('能见度差')
  await close()
})

test('a reef is closed by the swell of a typhoon that is still far away', async () => {
  // The last hour with swell is 39, which is 15:00 of the next day, so the warning ends at 16:00
  // tomorrow.
  service.change = hour => (hour >= 13 && hour < 40 ? { wave_height: 2.6 } : {})
  const { guest, places, close } = await open()
  const reef = { kind: placeKind.spot, name: '白城礁石', position: wgs84(24.4329, 118.0993) }
  const waterSpotId = places.add({ ...reef, address: '', about: {} })
  const { data } = await guest.get('/v1/water/spotDetail', { waterSpotId })
  expect(toldWarning(data, now)).toBe('13点前后浪高2米以上，不要下滩、上礁和出船，预计持续到明天16点前后')
  for (const { endHour } of data.dataAnalysis.goldenWindowList) expect(endHour).toBeLessThan(13)
  // Whoever is after carp has a pond behind the shore in mind.
  const lastHour = async (fishId: string) => {
    const { data } = await guest.post('/v1/map/indexData', { lat: 24.4302, lon: 118.1041, fishId })
    return Math.max(...data.goldenWindowList.map(({ endHour }: { endHour: number }) => endHour))
  }
  expect(await lastHour('301')).toBeLessThan(13)
  expect(await lastHour('101')).toBeGreaterThan(13)
  await close()
})

test('a few hours without a forecast take none of the others from whoever goes to the flats', async () => {
  const hoursOnFlats = async () => (await ask.tides()).data.seaTimeList
  const { ask, close } = await open()
  now = Date.parse('2027-05-06T05:00:00+08:00')
  const all = await hoursOnFlats()
  expect(all).toHaveLength(1)
  now += 2 * hourMs
  // A null temperature at noon leaves that one hour without a sky, since temperature is a core
  // figure. The answer as a whole still counts, because the other hours have theirs.
  service.change = hour => ({ temperature_2m: hour % 24 === 12 ? null : 21 })
  expect(await hoursOnFlats()).toEqual(all)
  await close()
})

test.each(['silent', 'nonsense', 'busy'] as const)(
  'of a %s service the last answer serves for six hours, then it only warns, and after a day there is none',
  async trouble => {
    service.change = hour => (hour === 20 ? { weather_code: 95 } : {})
    const { ask, close } = await open()
    await Promise.all([ask.weather(), ask.tides()])
    service.mood = trouble
    // At 15:10 the answer is five hours old, one less than makes it old. A failed question keeps
    // the time of the last good answer, so its age goes on growing.
    now += 5 * hourMs
    // Measured in real time, as now stands still meanwhile: a page waits three seconds for a
    // silent service before it takes the last answer.
    const asked = performance.now()
    expect((await ask.weather()).data.realtime.temperature).toBe(21.5)
    expect(performance.now() - asked).toBeLessThan(3500)
    // At 17:10 the answer is seven hours old: its thunder at 20:00 still warns, but nothing is
    // advised by it any more. The heights of the tide go on without weather.
    now += 2 * hourMs
    const [weather, index, spot, tides] = await Promise.all([
      ask.weather(),
      ask.index(),
      ask.spot(),
      ask.tides(),
    ])
    expect([weather.msg, index.msg]).toEqual(Array(2).fill('暂时没有天气数据，请稍后再试'))
    expect(spot.data).toMatchObject({ name: '浦南渡口', dataAnalysis: { goldenWindowList: [] } })
    const warning = '20点前后有雷阵雨，及早收竿离开水边，别等打雷'
    expect([spot.data.dayWeather, toldWarning(spot.data, now)]).toEqual([undefined, warning])
    expect(spot.data.aiAnalysis).toBeUndefined()
    expect(tides.data).toMatchObject({ fishingTimeList: [], seaTimeList: [] })
    expect(tides.data.chartTides[12].height).toBeGreaterThan(0)
    expect(toldWarning(tides.data, now)).toBe(warning)
    expect(isForetold(readTideDetail(tides.data)!)).toBe(false)
    // Now 25 hours have passed, and the last answer no longer serves even for a warning.
    now += 18 * hourMs
    expect(toldWarning((await ask.spot()).data, now)).toBe('')
    await close()
  },
  30_000,
)

test('an answer that lacks a whole series takes no thunder from the last one', async () => {
  service.change = hour => (hour === 20 ? { weather_code: 95 } : {})
  const { ask, close } = await open()
  const told = async () => toldWarning((await ask.weather()).data, now)
  expect(await told()).toMatch('20点前后有雷阵雨')
  // The weather code is a core figure, so readHours refuses the whole answer and the earlier one
  // with its thunder stays in use.
  service.without = ['weather_code']
  now += 2 * hourMs
  expect(await told()).toMatch('20点前后有雷阵雨')
  await close()
})

test('a mean wind of 90 km/h is a storm, also without gusts, and marks its day', async () => {
  // Unlike gusts, the mean wind is not moved back by an hour: 15, 16 and 17 are stormy, and the
  // warning runs from 15:00 to 18:00.
  service.change = hour => (hour > 14 && hour < 18 ? { wind_speed_10m: 90, wind_gusts_10m: null } : {})
  const { ask, close } = await open()
  const { data } = await ask.weather()
  expect(toldWarning(data, now)).toMatch('15点前后风大浪急，不要靠近水边，预计持续到18点前后')
  expect(data.daily.skycon[0].value).toBe('WIND')
  await close()
})

test('an answer that takes longer than a page waits is there for the next one', async () => {
  service.mood = 'slow'
  const { ask, close } = await open()
  expect((await ask.weather()).code).toBe(500)
  // The question goes on after the page has given up, and its answer is kept. The count below
  // shows that no second question was needed.
  await vi.waitFor(async () => expect((await ask.weather()).code).toBe(100), 5000)
  expect(service.questions).toHaveLength(2)
  await close()
})

test('a catch keeps its weather, which the service forgets after three months', async () => {
  const { catches, angler, users, close } = await open()
  const { user: li } = users.arrive('phone', '13900000001')
  const publish = (daysAgo: number) =>
    catches.publish({
      userId: li.id,
      speciesId: '101',
      position: wgs84(24.64, 117.65),
      fishTime: start - daysAgo * dayMs,
    })
  const weatherOf = async (id: number) =>
    (await angler(li.id).get('/v1/catch/getCatchDetail', { id })).data.weather?.temperature
  // The service is asked for days up to 91 back, so the catch of 100 days ago never gets any
  // weather.
  const [today, lately, before] = [0, 60, 100].map(publish) as [number, number, number]
  expect([await weatherOf(today), await weatherOf(lately), await weatherOf(before)]).toEqual([
    21.5,
    21.5,
    undefined,
  ])
  service.mood = 'nonsense'
  // Both catches are now 100 and 160 days old and the service talks nonsense, so 21.5 can come
  // only from what was kept with them.
  now += 100 * dayMs
  expect([await weatherOf(today), await weatherOf(lately)]).toEqual([21.5, 21.5])
  await close()
})

/*
 * Drives the fishing index routes over HTTP against a test server whose clock stands still. Most
 * cases go through one helper that posts a species, day, method and place and hands back the data
 * of the answer. They check the offered species, agreement with the weather page, which windows
 * and tides the advice names, the seasons and the refusals.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer } from '../server.testing'

let server: Awaited<ReturnType<typeof startTestServer>>
/**
 * The clock reads 10:20 in China, so hour 10 is the current one and a window ending at 10 or
 * earlier is over.
 */
const now = Date.parse('2026-07-20T10:20:00+08:00')
const xiamen = { lat: 24.48, lon: 118.09 }

beforeAll(async () => {
  server = await startTestServer({ now: () => now })
})
afterAll(() => server.close())

const indexOf = async (fishId: string, date: string, fishingType = 't', place = xiamen) =>
  (await server.guest.post('/v1/map/indexData', { ...place, date, fishId, fishingType })).data

test('every offered species has a picture and an index with windows and advice', async () => {
  for (const fishingType of ['t', 'l', 'h']) {
    const { data: offered } = await server.guest.get('/v1/weather/indexFishData', { fishingType })
    expect(offered.length).toBeGreaterThan(5)
    for (const { fishId, fishImage } of offered) {
      expect((await server.app.inject(fishImage)).headers['content-type']).toBe('image/jpeg')
      const { hourly, goldenWindowList, aiAdvice } = await indexOf(fishId, '20260720', fishingType)
      expect(hourly).toHaveLength(24)
      expect(goldenWindowList.length).toBeGreaterThan(0)
      expect(aiAdvice.fishingAdvice).toMatch(/首选|已过/)
      if (fishingType === 't') expect(aiAdvice.gear_advice.taidiao.bait_type).toBeTruthy()
      if (fishingType === 'l') expect(aiAdvice.gear_advice.lure.spot).toBeTruthy()
    }
  }
})

test('the index has the same sky as the weather page', async () => {
  const { realtime } = (await server.guest.post('/v1/map/weather', xiamen)).data
  const hour = (await indexOf('101', '20260720')).hourly[10]
  expect(hour.weather).toBe(realtime.skycon)
  expect(hour.temperature).toBeCloseTo(realtime.temperature, 0)
  // The weather page gives pascals and the index hectopascals, hence the division by 100. Zero
  // digits in toBeCloseTo let the two differ by less than 0.5.
  expect(hour.pressure).toBeCloseTo(realtime.pressure / 100, 0)
})

test('the advice names just those windows that are still to come', async () => {
  const { data: offered } = await server.guest.get('/v1/weather/indexFishData', { fishingType: 't' })
  const named = { past: [] as boolean[], ahead: [] as boolean[] }
  for (const { fishId } of offered) {
    const { goldenWindowList, aiAdvice } = await indexOf(fishId, '20260720')
    for (const { startHour, endHour } of goldenWindowList) {
      const time = [startHour, endHour].map(hour => `${String(hour).padStart(2, '0')}:00`).join('-')
      // A window across midnight, say from 22 to 1, ends at a small hour and is still to come; the
      // second condition keeps it from counting as past.
      const isPast = endHour <= 10 && endHour > startHour
      named[isPast ? 'past' : 'ahead'].push(aiAdvice.fishingAdvice.includes(time))
    }
  }
  // Comparing whole sets demands that no past window is named and every coming one is. It also
  // fails if either kind never occurred, so the test can't pass for want of windows.
  expect([new Set(named.past), new Set(named.ahead)]).toEqual([new Set([false]), new Set([true])])
})

test.each([
  ['厦门', xiamen, '厦门满潮'],
  ['阳江, beside 闸坡', { lat: 21.75, lon: 111.95 }, '闸坡满潮'],
  ['湛江, which has no gauge', { lat: 21.2, lon: 110.41 }, '湛江估算满潮'],
  ['蛇口, hours after 香港', { lat: 22.48, lon: 113.91 }, '深圳估算满潮'],
  ['済州, far from all of them', { lat: 33.25, lon: 126.56 }, undefined],
  ['New York', { lat: 40.575, lon: -73.98 }, undefined],
])('a coast hears of the high waters of a port close by alone: %s', async (_, place, named) => {
  // The day asked for is two days ahead of the clock, so no tide is left out for being over.
  const { fishingAdvice } = (await indexOf('301', '20260722', 'h', place)).aiAdvice
  // Takes the words from the last Chinese comma or full stop up to 满潮, provided a digit follows;
  // the lookahead leaves the digit out. Without a match the result is undefined, as the last two
  // places expect.
  expect(/[^，。]*满潮(?=\d)/.exec(fishingAdvice)?.[0]).toBe(named)
})

test('each species has its season', async () => {
  // Gives summer divided by winter, so the test depends on the contrast and not on the height of
  // the scores: 60 against 15 makes 4 and would pass for the first species.
  const seasons = async (fishId: string) => {
    const [summer, winter] = await Promise.all(['20260720', '20260120'].map(day => indexOf(fishId, day)))
    return summer.dayIndex / winter.dayIndex
  }
  const [tilapia, rockfish] = ['105', '304']
  expect(await seasons(tilapia)).toBeGreaterThan(3)
  expect(await seasons(rockfish)).toBeLessThan(1 / 3)
})

test('an index needs a known species and a place', async () => {
  const post = (params: object) => server.guest.post('/v1/map/indexData', { fishingType: 't', ...params })
  expect(await post({ ...xiamen, fishId: 'x' })).toMatchObject({ code: 500, msg: '暂无该鱼种的钓鱼指数' })
  // Without a longitude there is no position, even though the latitude is there.
  expect(await post({ lat: 24.48, fishId: '101' })).toMatchObject({ code: 500, msg: '缺少位置信息' })
})

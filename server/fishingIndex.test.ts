/*
 * Exercises the two fishing index routes through a test server that is shared by all cases and
 * whose time is fixed. The helper always asks for the same coastal place and varies species, day
 * and method. Expectations are partly structural, such as 24 hours and at least one window, and
 * partly bounds on scores that the model of the world has to meet.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer } from './testing'

let server: Awaited<ReturnType<typeof startTestServer>>
/**
 * At 10:20 in China an early morning window is over and an evening one still ahead, which the test
 * of the advice needs.
 */
const now = Date.parse('2026-07-20T10:20:00+08:00')
const xiamen = { lat: 24.48, lon: 118.09 }

beforeAll(async () => {
  server = await startTestServer({ now: () => now })
})
afterAll(() => server.close())

const indexOf = async (fishId: string, date: string, fishingType = 't') =>
  (await server.guest.post('/v1/map/indexData', { ...xiamen, date, fishId, fishingType })).data

test('every offered species has a picture and an index with windows and advice', async () => {
  for (const fishingType of ['t', 'l', 'h']) {
    const { data: offered } = await server.guest.get('/v1/weather/indexFishData', { fishingType })
    expect(offered.length).toBeGreaterThan(5)
    for (const { fishId, fishImage } of offered) {
      expect((await server.app.inject(fishImage)).headers['content-type']).toBe('image/jpeg')
      // Asks with the method the species was offered for, because the gear advice checked below
      // depends on it.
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
  // The hours count from 0, so entry 10 covers the current time of 10:20 and can be held against
  // the realtime weather.
  const hour = (await indexOf('101', '20260720')).hourly[10]
  expect(hour.weather).toBe(realtime.skycon)
  expect(hour.temperature).toBeCloseTo(realtime.temperature, 0)
  expect(hour.pressure).toBeCloseTo(realtime.pressure / 100, 0)
})

test('the advice names the windows that are still to come', async () => {
  // For today the window at 05:00 has passed and must not be named. For the next day no hour is
  // over, so the same species gets it recommended.
  const today = (await indexOf('201', '20260720', 'l')).aiAdvice.fishingAdvice
  expect(today).toContain('首选18:00-19:00')
  expect(today).not.toContain('05:00')
  expect((await indexOf('201', '20260721', 'l')).aiAdvice.fishingAdvice).toContain('05:00')
})

test('each species has its season', async () => {
  const tilapia = '105'
  const rockfish = '304'
  expect((await indexOf(tilapia, '20260720')).dayIndex).toBeGreaterThan(70)
  expect((await indexOf(tilapia, '20260120')).dayIndex).toBeLessThan(25)
  // The bounds mirror those above: this species has to be poor in July and good in January, which
  // a score that merely follows warmth would fail. It is asked for with method h, unlike the first
  // one.
  expect((await indexOf(rockfish, '20260720', 'h')).dayIndex).toBeLessThan(25)
  expect((await indexOf(rockfish, '20260120', 'h')).dayIndex).toBeGreaterThan(60)
})

test('an index needs a known species and a place', async () => {
  const post = (params: object) => server.guest.post('/v1/map/indexData', { fishingType: 't', ...params })
  expect(await post({ ...xiamen, fishId: 'x' })).toMatchObject({ code: 500, msg: '暂无该鱼种的钓鱼指数' })
  // The species is known here, so the refusal can come only from the missing longitude.
  expect(await post({ lat: 24.48, fishId: '101' })).toMatchObject({ code: 500, msg: '缺少位置信息' })
})

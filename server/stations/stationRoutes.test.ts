/*
 * Checks the station routes as a guest of one test server, and the classes of water by calling
 * their function directly. The server reads its time from the variable "now", which tests move by
 * hand. The frozen river's test puts it back, but the gauge's test leaves it a day later, so the
 * quality tests with their fixed morning have to run before that.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { dayMs, hourMs } from '../../src/base/chinaTime'
import { wgs84 } from '../../src/base/coordinates'
import { placeKind } from '../../src/shared/placeKind'
import { readLevelDetail, whyNoAdvice } from '../../src/waters/stations/waterLevel'
import { startTestServer } from '../server.testing'
import { waterClass } from '../world/stations/waterStandard'

let server: Awaited<ReturnType<typeof startTestServer>>
let now = Date.parse('2026-07-10T09:30:00+08:00')
beforeAll(async () => {
  server = await startTestServer({ now: () => now })
})
afterAll(() => server.close())

test('at the gauge of a frozen river nobody is told where to stand', async () => {
  const usual = now
  now = Date.parse('2027-01-10T09:30:00+08:00')
  const gauge = { name: '哈尔滨水位站', position: wgs84(45.7823, 126.6181), address: '', about: {} }
  const code = server.places.add({ kind: placeKind.levelStation, ...gauge })
  const { data } = await server.guest.post('/v1/greatWater/detail', { code, dayType: 7 })
  expect(whyNoAdvice(readLevelDetail(data)!)?.hint).toContain('冰')
  now = usual
})

test('the worst value decides the class of a water', () => {
  const clean = {
    ph: 7.5,
    oxygen: 8,
    permanganate: 1.5,
    ammoniaNitrogen: 0.1,
    phosphorus: 0.01,
    nitrogen: 0.2,
  }
  expect(waterClass(clean, 'lake')).toBe(1)
  expect(waterClass({ ...clean, phosphorus: 0.05 }, 'lake')).toBe(3)
  // The same phosphorus is class 3 in a lake and 2 in a river, where even 25 times the clean
  // nitrogen changes nothing.
  expect(waterClass({ ...clean, phosphorus: 0.05, nitrogen: 5 }, 'river')).toBe(2)
  expect(waterClass({ ...clean, oxygen: 1.9 }, 'river')).toBe(6)
  expect(waterClass({ ...clean, ph: 9.1 }, 'river')).toBe(6)
})

describe('a quality station', () => {
  const history = async (dayType: number) =>
    (await server.guest.get('/v1/water/waterQualityRecordList', { id: 13002, dayType })).data

  test('ends every curve with the value that its page shows', async () => {
    const { waterQualityRecord: latest } = (
      await server.guest.get('/v1/water/waterQualityDetail', { id: 13002 })
    ).data
    // The server tells seconds, the clock here counts milliseconds.
    expect(latest.detectionTime * 1000).toBe(Date.parse('2026-07-10T08:00:00+08:00'))
    const curves = [await history(7), await history(30), await history(365)]
    // Six measurings a day make 7 × 6 = 42 and 30 × 6 = 180; the year has only one a day.
    expect(curves.map(records => records.length)).toEqual([42, 180, 365])
    for (const records of curves) expect(records.at(-1)).toEqual(latest)
  })

  test('gets muddy by the rain of the sky', async () => {
    const year: { turbid: string }[] = await history(365)
    const turbid = year.map(each => Number(each.turbid) || 0)
    // Place 180 of 365 sorted values is close to the median. Texts that are no number were counted
    // as 0.
    expect(Math.max(...turbid)).toBeGreaterThan(3 * turbid.toSorted((a, b) => a - b)[180]!)
  })
})

describe('a gauge', () => {
  const ask = async (code: number, dayType = 365) =>
    (await server.guest.post('/v1/greatWater/detail', { code: String(code), dayType })).data

  test('tells figures that follow from its readings, and keeps what it told yesterday', async () => {
    const today = await ask(14001, 7)
    const levels = today.recordList.map(({ z }: { z: number }) => z)
    expect(today).toMatchObject({ currentHigh: levels.at(-1), maxHigh: Math.max(...levels), typeCode: 1 })
    expect(today.currentDiffHigh).toBeCloseTo(levels.at(-1) - levels.at(-2))
    // It is now 07:30 of the next day, before the new reading, so the time of the latest one must
    // not have moved.
    now += dayMs - 2 * hourMs
    expect((await ask(14001, 7)).tm).toBe(today.tm)
    now += 2 * hourMs
    // Back at 09:30, one reading has joined at the end and the oldest has dropped out. The six
    // days in between must not have changed.
    expect((await ask(14001, 7)).recordList.slice(0, -1)).toEqual(today.recordList.slice(1))
  })

  test('sees the flood of its river later than the one above it', async () => {
    const peakOf = async (code: number) => {
      const { recordList, maxHigh } = await ask(code)
      return recordList.find(({ z }: { z: number }) => z === maxHigh).tm
    }
    // Times are in seconds, and 86,400 of them are a day. With one reading a day the difference is
    // a whole number.
    const days = ((await peakOf(14003)) - (await peakOf(14001))) / 86_400
    expect([1, 2]).toContain(days)
    const { data: others } = await server.guest.get('/v1/greatWater/riverBasin', { code: 14003 })
    expect(others.map(({ name }: { name: string }) => name)).toEqual(['浦南水文站', '郑店水文站'])
  })

  test('is found under its own kind only', async () => {
    expect((await server.guest.post('/v1/greatWater/detail', { code: '13001' })).code).toBe(500)
  })
})

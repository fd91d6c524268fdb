/*
 * Checks that an answer kept on a phone reads, hours later, just like one fetched at that moment.
 * The clock is a variable that the tests move and the server reads at each request. An answer is
 * fetched once and kept; then the clock advances, a new answer is fetched, and both are read for
 * the same time through the app's own readers.
 */
import { afterAll, expect, test } from 'vitest'
import { hourMs, minuteMs } from '../../src/base/chinaTime'
import { convertCoordinates, wgs84 } from '../../src/base/coordinates'
import { type FishIndexData, indexNow, readFishIndexData } from '../../src/fish/activity/fishIndexData'
import { placeKind } from '../../src/shared/placeKind'
import { readWaterDetail, weatherNow } from '../../src/waters/area/waterDetail'
import { readSpotDetail } from '../../src/waters/spot/spotDetail'
import { spotNow } from '../../src/waters/spot/spotNow'
import { startTestServer } from '../server.testing'
import { lakes } from '../world/geography/waters'

/**
 * The server gets a function that reads this variable, so assigning to it moves the server's time
 * without a restart.
 */
let now = 0
const server = await startTestServer({ now: () => now, sampleWorld: false })
afterAll(() => server.close())
const reef = { kind: placeKind.spot, name: '白城礁石', position: wgs84(24.4329, 118.0993) }
const waterSpotId = server.places.add({ ...reef, address: '', about: {} })
const waterId = lakes.find(({ name }) => name === '杏林湾')!.id
/**
 * The reef is defined in wgs84, but the index is asked for in gcj02, the coordinates its route
 * takes.
 */
const { lat, lng: lon } = convertCoordinates(reef.position, 'gcj02')

/**
 * Fetches now and returns a function that reads the fetched answers for any later time without
 * asking again, as a phone without a network does.
 */
async function ask() {
  const [index, spot, water] = await Promise.all([
    server.guest.post('/v1/map/indexData', { lat, lon, fishId: '301', fishingType: 'h' }),
    server.guest.get('/v1/water/spotDetail', { waterSpotId }),
    server.guest.get('/v1/water/detail', { waterId }),
  ])
  const [toldIndex, toldSpot] = [readFishIndexData(index.data)!, readSpotDetail(spot.data)!]
  const atWater = readWaterDetail(water.data)!
  return (time: Date) => {
    const { aiAdvice } = indexNow(toldIndex, toldIndex.dangers!, time)
    const { advice, weather } = spotNow(toldSpot, toldSpot.dangers!, time)
    // The hourly index is taken out here, so it has no part in the comparison.
    const { hourlyIndex, ...there } = weatherNow(atWater.weather, atWater.dangers!, time)!
    return [
      aiAdvice!.fishingAdvice,
      [advice!.aiAdvice, advice!.score, advice!.weatherScore, weather!.suggestion],
      there,
    ]
  }
}

test('what was told of tomorrow reads the next day as what the server says by then', async () => {
  const asked = { lat, lon, fishId: '301', fishingType: 'h', date: '20270725' }
  const tell = async () => readFishIndexData((await server.guest.post('/v1/map/indexData', asked)).data)!
  const adviceOf = (index: FishIndexData, time: Date) =>
    indexNow(index, index.dangers!, time).aiAdvice!.fishingAdvice
  // The evening before the day asked about; this answer has to last through all four hours below.
  now = Date.parse('2027-07-24T20:00+08:00')
  const kept = await tell()
  for (const hour of ['05', '12', '16', '21']) {
    now = Date.parse(`2027-07-25T${hour}:10+08:00`)
    const time = new Date(now)
    expect(adviceOf(kept, time)).toBe(adviceOf(await tell(), time))
  }
})

test.each([
  ['2027-07-25T05:01', 'a thunderstorm in the afternoon'],
  ['2027-02-10T05:01', 'wind of grade 6 on a reef'],
])('on %s a phone without a network reads all day what the server says by then: %s', async morning => {
  now = Date.parse(`${morning}+08:00`)
  const kept = await ask()
  const told = new Set<unknown>()
  // Moves the server's clock itself, from 05:01 in half-hour steps to 23:31. The odd minute puts
  // each reading just after a full or half hour, when a change has already taken effect.
  for (const end = now + 19 * hourMs; now < end; now += 30 * minuteMs) {
    const time = new Date(now)
    const fresh = (await ask())(time)
    expect(kept(time), time.toISOString()).toEqual(fresh)
    told.add(fresh[0])
  }
  // If the advice stayed the same all day, the comparisons would prove little; more than three
  // different texts show that it did change.
  expect(told.size).toBeGreaterThan(3)
})

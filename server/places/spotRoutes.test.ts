/*
 * Checks what the page of a spot or bridge says at chosen moments, and that its scores fit those
 * of other pages. The first two tests share a server whose clock stands at seven in the morning,
 * Chinese time. The others each start a world of their own for another date and close it at the
 * end. A clock is passed as a function, so a test that assigns a new `now` moves the running world
 * on without a restart. The expected texts and limits belong to exactly these dates and places.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { convertCoordinates, type Wgs84, wgs84 } from '../../src/base/coordinates'
import { placeKind } from '../../src/shared/placeKind'
import { startTestServer } from '../server.testing'
import { toldWarning } from '../weather/toldWarning.testing'
import { waterAt } from '../world/geography/waterAt'

let server: Awaited<ReturnType<typeof startTestServer>>
beforeAll(async () => {
  server = await startTestServer({ now: () => Date.parse('2026-08-10T07:00:00+08:00') })
})
afterAll(() => server.close())

test('spots and bridges tell what today is like there, and which spots are near', async () => {
  const near = { lat: 24.4546, lon: 118.081 }
  // Both kinds are served by the same route, and `layerDictType` tells them apart in the answer.
  for (const kind of [placeKind.spot, placeKind.bridge]) {
    const place = server.places.ofKind(kind)[0]!
    const { data } = await server.guest.get('/v1/water/spotDetail', { waterSpotId: place.id, ...near })
    expect(data).toMatchObject({ name: place.name, cityName: '厦门市', layerDictType: kind })
    expect(data.dataAnalysis.goldenWindowList.length).toBeGreaterThan(0)
    expect(data.dayWeather.temperature.min).toBeLessThan(data.dayWeather.temperature.max)
    const distances = data.nearWaterSpotList.map((spot: { distance: number }) => spot.distance)
    expect(distances).toEqual(distances.toSorted((a: number, b: number) => a - b))
  }
  expect(await server.guest.get('/v1/water/spotDetail', { waterSpotId: 1 })).toMatchObject({ code: 404 })
})

test('a catch raises its spot on every page and shows in all its numbers; a hidden one changes nothing', async () => {
  const ask = async (id: number) => (await server.guest.get('/v1/water/spotDetail', { waterSpotId: id })).data
  const spot = server.places.ofKind(placeKind.spot).find(({ name }) => name === '隆教湾礁盘')!
  // Fields in `more` come last and override the defaults, so each call below differs from a plain
  // shared catch only in what it names.
  const publish = (more = {}) =>
    server.catches.publish({
      userId: 10002,
      speciesId: '301',
      position: spot.position,
      fishTime: server.now(),
      ...more,
    })
  // Has to be asked before anything is published, as both later comparisons rest on it. The spot
  // must start without catches, or the counts of 1 below would not hold.
  const before = await ask(spot.id)
  expect(before).toMatchObject({
    cityName: '漳州市',
    adName: '龙海区',
    catchRecordList: [],
    aiAnalysis: { historyScore: 0 },
  })
  publish({ showLocation: false })
  publish({ isShared: false })
  // Either setting alone must hide the catch. Comparing the whole answer also covers scores and
  // totals, not just the list.
  expect(await ask(spot.id)).toEqual(before)

  publish()
  const after = await ask(spot.id)
  expect(after.catchRecordList).toHaveLength(1)
  expect(after.activeFriendList).toMatchObject([{ usersId: '10002', catchNum: 1 }])
  const { catchRecordDaysFish: days } = after.dataAnalysis as { catchRecordDaysFish: { count: number }[] }
  // The chart has an entry for each of 30 days, also for those without a catch; together they
  // count the single visible one.
  expect([days.length, days.reduce((sum, { count }) => sum + count, 0)]).toEqual([30, 1])
  const { score, weatherScore, terrainScore, historyScore } = after.aiAnalysis
  // The total must be the plain sum of its three parts, so a change to one part has to reach the
  // total as well.
  expect(score).toBe(weatherScore + terrainScore + historyScore)
  expect(score).toBeGreaterThan(before.aiAnalysis.score)

  const [near] = after.nearWaterSpotList
  // A neighbour's score in the list must be the one its own page gives, so both have to be worked
  // out alike.
  expect(near.score).toBe((await ask(near.id)).aiAnalysis.score)
})

test.each([
  ['13:10', 'less than an hour before'],
  ['15:10', 'in the midst of'],
  ['16:10', 'in a pause of'],
])('at %s, %s a thunderstorm, no index calls the shore a good place', async time => {
  const world = await startTestServer({ now: () => Date.parse(`2027-07-07T${time}:00+08:00`) })
  const spot = world.places.ofKind(placeKind.spot).find(({ name }) => name === '坂头水库东湾')!
  const { data } = await world.guest.get('/v1/water/spotDetail', { waterSpotId: spot.id })
  // The spot lies on a mapped water, whose own page carries a day index that must not contradict
  // the spot's.
  const { data: water } = await world.guest.get('/v1/water/detail', { waterId: waterAt(spot.position)!.id })
  // Places are stored in WGS-84, but the map is asked in GCJ-02, so the position has to be
  // converted first.
  const { lat, lng: lon } = convertCoordinates(spot.position, 'gcj02')
  // 101 is the fish `mainFish` falls back on away from the sea, and `t` is the method `biteAt`
  // picks for any fish not of the sea.
  const asked = { lat, lon, fishId: '101', fishingType: 't' }
  const { data: index } = await world.guest.post('/v1/map/indexData', asked)
  // Gathers the spot's score, its neighbours' scores, the water's day index and the map's index
  // for the current hour: `13:10` reads `hourly[13]`.
  const told = [
    data.aiAnalysis.score,
    ...data.nearWaterSpotList.map((near: { score: number }) => near.score),
    water.weather.dayIndex,
    index.hourly[Number(time.slice(0, 2))].score,
  ]
  // Testing the highest one is enough to hold all of them to 20.
  expect(Math.max(...told)).toBeLessThanOrEqual(20)
  await world.close()
})

test('a spot speaks of the wind that blows and of what is still to come', async () => {
  // The server reads this variable through the function below, so assigning it later changes the
  // time of the same world.
  let now = Date.parse('2027-01-08T05:10:00+08:00')
  const world = await startTestServer({ now: () => now })
  const { id } = world.places.ofKind(placeKind.spot).find(({ name }) => name === '白城礁石')!
  const told = async () => {
    const { data } = await world.guest.get('/v1/water/spotDetail', { waterSpotId: id })
    // Keeps the name of the wind without its force: `，东风3级` gives 东风.
    const wind = /，(.+?风)\d级/.exec(data.aiAnalysis.aiAdvice)?.[1]
    // The day's suggestion is used only when there is no warning to tell.
    return [toldWarning(data, now) || data.dayWeather.suggestion, wind]
  }
  expect(await told()).toEqual(['7点前后能见度差，不要靠近水边，也不要出船，预计持续到9点前后', '东风'])
  now = Date.parse('2027-01-08T19:31:00+08:00')
  expect(await told()).toEqual(['今天的好时段已过。', '西北风'])
  await world.close()
})

test('a spot is worth less once the good hours of the day are over', async () => {
  let now = Date.parse('2027-09-05T05:10:00+08:00')
  const world = await startTestServer({ now: () => now })
  const { id } = world.places.ofKind(placeKind.spot).find(({ name }) => name === '坂头水库东湾')!
  // Asks anew on every call, since an answer kept from the morning would not show the later clock.
  const analysis = async () =>
    (await world.guest.get('/v1/water/spotDetail', { waterSpotId: id })).data.aiAnalysis
  expect((await analysis()).weatherScore).toBeGreaterThan(20)
  now = Date.parse('2027-09-05T20:40:00+08:00')
  expect((await analysis()).aiAdvice).toMatch('首选时段已过')
  expect((await analysis()).weatherScore).toBeLessThan(13)
  await world.close()
})

test.each([
  ['2027-07-22T09:10', ['14:41'], 'the earlier one is over'],
  ['2027-07-22T21:10', [], 'both are over, though the fish will bite again'],
  ['2027-07-25T09:10', [], 'that at 16:31 comes just after a thunderstorm'],
  ['2027-07-26T07:10', [], 'the hours when the fish bite are over'],
])('at %s a spot names the high waters %j: %s', async (time, named) => {
  // The times in the table carry no zone; the offset added here makes them Chinese time wherever
  // the test runs.
  const now = Date.parse(`${time}:00+08:00`)
  const world = await startTestServer({ now: () => now })
  const { id } = world.places.ofKind(placeKind.spot).find(({ name }) => name === '白城礁石')!
  const { data } = await world.guest.get('/v1/water/spotDetail', { waterSpotId: id })
  // Takes what stands between 满潮 and the next comma. Advice without 满潮 leaves `times` empty, and
  // since splitting an empty string gives one empty piece, the filter below is needed to arrive at
  // `[]`.
  const [, times = ''] = /满潮(.*?)，/.exec(data.aiAnalysis.aiAdvice) ?? []
  expect(times.split('、').filter(Boolean)).toEqual(named)
  await world.close()
})

test('a spot far from all others has no neighbours, and speaks of fish and tides of its own coast', async () => {
  const world = await startTestServer({ now: () => Date.parse('2027-06-12T05:10:00+08:00') })
  const askAt = async (name: string, position: Wgs84) => {
    // Without an id the place gets a new one, which `add` returns for the question that follows.
    // It is stored in this test's own world, so the shared server never sees it.
    const waterSpotId = world.places.add({ kind: placeKind.spot, name, position, address: '', about: {} })
    const { data } = await world.guest.get('/v1/water/spotDetail', { waterSpotId })
    return [data.nearWaterSpotList, data.aiAnalysis.aiAdvice]
  }
  // Nothing like 黄鳍鲷 survives the winters of 大连.
  expect(await askAt('老虎滩外礁', wgs84(38.858, 121.695))).toEqual([[], expect.stringContaining('黑鲷')])
  // At 14:29 the rising sea pauses, and falls by 6 cm.
  const [, beihai] = await askAt('侨港沙滩', wgs84(21.425, 109.12))
  // The fish must stand directly before 首选, so a mere mention of it elsewhere in the advice is not
  // enough.
  expect(beihai).toMatch(/黄鳍鲷首选/)
  expect(beihai).not.toMatch('满潮')
  await world.close()
})

/*
 * Asks a test server for the pages of lakes and rivers and checks the answers against catches that
 * the tests publish straight into server.catches. Most questions come from a guest; following a
 * water takes a signed-in angler. One server with a standing clock serves all tests but that of
 * the thunderstorm, which starts its own and moves its time on. What a test publishes stays there
 * for the later ones, so exact counts need a water at which no other test publishes.
 */
import { afterAll, expect, test } from 'vitest'
import { dayMs, hourMs } from '../../src/base/chinaTime'
import { convertCoordinates, wgs84 } from '../../src/base/coordinates'
import type { NewCatch } from '../catches/catches'
import { startTestServer } from '../server.testing'
import { toldWarning } from '../weather/toldWarning.testing'
import { lakes, rivers } from '../world/geography/waters'

/**
 * An hour earlier is 23:20 on 1 October, so whatever is published at now - hourMs was caught
 * yesterday. By UTC it is still 1 October now, so days cut by UTC instead of Chinese time would
 * fail the dates below.
 */
const now = Date.parse('2026-10-02T00:20:00+08:00')
const server = await startTestServer({ now: () => now })
afterAll(() => server.close())

const ask = async (name: string, waterId: number, more = {}) =>
  (await server.guest.get(`/v1/water/${name}`, { waterId, ...more })).data
/**
 * Takes the first of that name, lakes before rivers. A river in several pieces is thus asked for
 * by its first piece, and an unknown name throws at once.
 */
const idOf = (name: string) => [...lakes, ...rivers].find(water => water.name === name)!.id

test('what is caught at a water shows in its trend, anglers, photos, months and lists; a hidden catch in none', async () => {
  // Far from the waters of the sample anglers.
  const taihu = idOf('太湖')
  const everything = () =>
    Promise.all(
      ['detail', 'waterAreaHotSpotList', 'waterAreaCatchList', 'waterAreaCatchData'].map(name =>
        ask(name, taihu),
      ),
    )
  const publish = (more: Partial<NewCatch> = {}) =>
    server.catches.publish({
      userId: 10002,
      speciesId: '101',
      position: wgs84(31.2, 120.2),
      fishTime: now - hourMs,
      fishWeight: 0.4,
      ...more,
    })
  const before = await everything()
  expect(before[0]).toMatchObject({
    activeFriendList: [],
    fishList: [],
    // Parts of it are closed all year.
    tags: ['湖泊', '是否可钓以现场告示为准'],
    rating: null,
  })
  // One catch hides its place, the other is not shared at all. Both must leave all four answers as
  // they were, the pictures included.
  publish({ showLocation: false, photos: ['/files/secret.jpg'] })
  publish({ isShared: false })
  expect(await everything()).toEqual(before)

  publish({ photos: ['/files/a.jpg'] })
  // Forty days back is 23 August. That is outside the last thirty days, so this angler is missing
  // from activeFriendList, but the catch still counts for month 8, stands in the list and is the
  // heaviest.
  publish({ userId: 10003, fishTime: now - 40 * dayMs, fishWeight: 2 })
  const [detail, , list, data] = await everything()
  expect(detail).toMatchObject({
    activeFriendList: [{ usersId: '10002', catchNum: 1 }],
    newData: { peopleCount: 1, picList: ['/files/a.jpg'] },
    fishTypeList: [{ fishId: '101', fishName: '鲫鱼' }],
    fishList: [{ fishName: '鲫鱼', total: 1, bestDate: '2026-10-01' }],
  })
  const { dataList } = detail.fishList[0]
  // Thirty days that end on 2 October begin 29 days earlier, on 3 September. The last entry is
  // today's, so the catch of 23:20 is found in the last but one.
  expect([dataList.length, dataList[0], dataList.at(-2)]).toEqual([
    30,
    { date: '2026-09-03', count: 0 },
    { date: '2026-10-01', count: 1 },
  ])
  expect(list).toHaveLength(2)
  const months: { month: number; num: number }[] = data.nearbySixMonthList
  expect(months.map(({ month, num }) => `${month}: ${num}`).join(' ')).toBe('5: 0 6: 0 7: 0 8: 1 9: 0 10: 1')
  expect(data.top3WeightList[0]).toMatchObject({ fishWeight: 2 })
})

test('of a crowd all are counted, and the most successful named', async () => {
  const chaohu = idOf('巢湖')
  for (let i = 0; i < 40; i++) {
    const { user } = server.users.arrive('phone', `${13_900_000_000 + i}`)
    const caught = {
      userId: user.id,
      speciesId: '101',
      position: wgs84(31.55, 117.55),
      fishTime: now - hourMs,
    }
    // Anglers with an even i publish one fish, those with an odd i two. Twenty with two come
    // first, then ten of those with one fill the thirty places, hence 2 at the head and 1 at the
    // end.
    for (let fish = 0; fish <= i % 2; fish++) server.catches.publish(caught)
  }
  const { activeFriendList, newData } = await ask('detail', chaohu)
  const fish = activeFriendList.map(({ catchNum }: { catchNum: number }) => catchNum)
  expect([newData.peopleCount, fish.length, fish[0], fish.at(-1)]).toEqual([40, 30, 2, 1])
})

test('a long river tells of where it was tapped, however far the user is from there', async () => {
  const [home, wuhan] = [
    { lat: 24.45, lon: 118.08 },
    { placeLat: 30.57, placeLon: 114.29 },
  ]
  // The address follows the tapped point, while the distance is still reckoned from home. A
  // precision of -2 lets it differ by less than 50 km from 775.
  expect(await ask('detail', idOf('长江'), { ...home, ...wuhan })).toMatchObject({
    address: expect.stringContaining('武汉市'),
    distance: expect.closeTo(775, -2),
    tags: ['禁钓', '河流'],
  })
  // A lake is one water, to which one comes from home.
  const taihu = idOf('太湖')
  expect(await ask('detail', taihu, { ...home, placeLat: 31.2, placeLon: 120.15 })).toEqual(
    await ask('detail', taihu, home),
  )
})

test('whoever is on a lake or at its shore has no way to it, by its page and by the search', async () => {
  const distanceFrom = async (lat: number, lon: number) => {
    const page = await ask('detail', idOf('太湖'), { lat, lon })
    const { data } = await server.guest.post('/v1/water/searchKeyword', { keyword: '太湖', lat, lon })
    // The search and the page must agree on distance and address, so each point is asked of both.
    expect(Number(data[0].distance)).toBeCloseTo(page.distance, 1)
    expect(data[0].address).toBe(page.address)
    return page.distance
  }
  expect(await distanceFrom(31.2, 120.15)).toBe(0)
  expect(await distanceFrom(31.198, 120.478)).toBeCloseTo(0.1, 1)
})

test('a river is found where it is nearest, under one id for all its pieces; a closed lake says so', async () => {
  const yangtze = idOf('长江')
  const nanjing = await ask('detail', yangtze, { lat: 32.06, lon: 118.79 })
  const wuhan = await ask('detail', yangtze, { lat: 30.58, lon: 114.3 })
  expect([nanjing.cityName, wuhan.cityName]).toEqual(['南京市', '武汉市'])
  expect(Math.max(nanjing.distance, wuhan.distance)).toBeLessThan(15)
  expect(nanjing).toMatchObject({ layerDictType: 6, tags: ['禁钓', '河流'] })

  // A named piece that is not the first of its name. Following it by its own id must show on the
  // page asked for by the first piece's id, which holds only if both count as one river.
  const piece = rivers.find(({ id, name }) => name && id !== idOf(name))!
  const li = server.angler(10002)
  await li.get('/v1/water/setWaterFollowed', { type: 1, ids: piece.id })
  expect((await li.get('/v1/water/detail', { waterId: idOf(piece.name) })).data.followed).toBe(true)

  expect((await ask('detail', idOf('筼筜湖'))).tags[0]).toBe('禁钓')
  expect(await server.guest.get('/v1/water/detail', { waterId: 8001 })).toMatchObject({ code: 404 })
})

test.each([
  ['钱塘江', 30.2318, 120.199],
  ['珠江', 23.0952, 113.443],
])(
  '%s flows on through its city: its bank there is no way off, and a catch there counts',
  async (name, lat, lng) => {
    const position = wgs84(lat, lng)
    server.catches.publish({ userId: 10004, speciesId: '101', position, fishTime: now - hourMs })
    // The request carries gcj02 like the app's map, but the catch was placed in wgs84.
    // Unconverted, the point could lie hundreds of metres away, beyond the 0.2 km allowed.
    const { lat: shownLat, lng: lon } = convertCoordinates(position, 'gcj02')
    const { distance, activeFriendList } = await ask('detail', idOf(name), { lat: shownLat, lon })
    expect(distance).toBeLessThan(0.2)
    expect(activeFriendList).toMatchObject([{ usersId: '10004' }])
  },
)

test('a water warns of a thunderstorm until it is over, where one may fish', async () => {
  // Hides the standing clock of the other tests. The server reads this variable at every call, so
  // adding to it moves the server's time too.
  let now = Date.parse('2027-07-31T09:10:00+08:00')
  const stormy = await startTestServer({ now: () => now })
  const warningAt = async (name: string) => {
    const { data } = await stormy.guest.get('/v1/water/detail', { waterId: idOf(name) })
    return toldWarning(data, now)
  }
  expect(await warningAt('阳澄湖')).toMatch(/^1[45]点前后有雷阵雨/)
  expect(await warningAt('太湖')).toBe('')
  now += 5.5 * hourMs
  expect(await warningAt('阳澄湖')).toMatch(/^现在有雷阵雨/)
  const question = { lat: 31.392, lon: 120.735, date: '20270731', fishId: '101', fishingType: 't' }
  // From half past on the next hour's weather holds, also for the index.
  for (const end = now + 6 * hourMs; now < end; now += hourMs) {
    // Six rounds, at 14:40 and hourly until 19:40. The last step leaves the clock at 20:40, when
    // the storm must be over.
    const { data } = await stormy.guest.post('/v1/map/indexData', question)
    expect(toldWarning(data, now)).toBe(await warningAt('阳澄湖'))
  }
  expect(await warningAt('阳澄湖')).toBe('')
  await stormy.close()
})

/*
 * Publishes catches straight into a test server and reads them back through its routes as their
 * angler, checking that the home page, lists, species totals and spots tell the same story. All
 * tests share one server, one user and a clock that stands still. The first needs an empty diary,
 * so the order matters, and the later ones take away what they published; the last leaves its
 * catches.
 */
import { afterAll, expect, test } from 'vitest'
import { dayMs } from '../../src/base/chinaTime'
import { wgs84 } from '../../src/base/coordinates'
import { startTestServer } from '../server.testing'
import type { NewCatch } from './catches'

const china = (time: string) => Date.parse(`${time}+08:00`)
/**
 * Half past midnight on 1 July in China is still 16:30 on 30 June in UTC, so a month reckoned in
 * UTC would show.
 */
const now = china('2026-07-01T00:30:00')
const server = await startTestServer({ now: () => now, sampleWorld: false })
afterAll(() => server.close())

const lake = wgs84(31.2, 120.2)
const { id: userId } = server.users.add({ nickName: '太湖小周' }, 'phone', '13900000001')
const me = server.angler(userId)
/**
 * Publishes past the routes and gives the id. An explicit undefined in more replaces the default,
 * which is how a catch without weight is made.
 */
const publish = (more: Partial<NewCatch> = {}) =>
  server.catches.publish({
    userId,
    speciesId: '101',
    position: lake,
    fishTime: now,
    fishWeight: 0.2,
    ...more,
  })

const home = async () => (await me.get('/v1/catch/homeData')).data
const page = async (wanted: object = {}) =>
  (await me.post('/v1/catch/catchRecordByFishPage', { currentPage: 1, sort: '2', ...wanted })).data
const species = async (fishId: string) => (await me.post('/v1/catch/getCatchRecordByFish', { fishId })).data
const spots = async () => (await me.post('/v1/catch/recordSpoList')).data
const idsOf = ({ records }: { records: { id: string }[] }) => records.map(({ id }) => Number(id))

test('whoever has caught nothing yet gets zeros and empty lists; a guest is sent to the login', async () => {
  expect(await home()).toMatchObject({ fishNum: 0, fishingNum: 0, maxWeight: 0, latelyList: [] })
  expect(await page()).toEqual({ records: [], current: 1, pages: 0, total: 0 })
  expect(await species('101')).toMatchObject({ fishTime: '', fishNum: 0 })
  expect(await spots()).toEqual({ avgDay: null, total: 0, spotList: [], spotTop: null })
  expect((await server.guest.get('/v1/catch/homeData')).code).toBe(401)
})

test('totals, species, spots and lists agree, count what nobody else sees, and forget what is deleted', async () => {
  const [old, hidden, own] = [
    publish({ fishTime: china('2026-06-20T23:59:59'), fishWeight: 3.1, isReleased: true }),
    publish({ fishTime: china('2026-06-30T23:59:59'), fishWeight: undefined, showLocation: false }),
    publish({
      speciesId: '102',
      position: wgs84(31.3, 120.6),
      isShared: false,
      fishWeight: 1.25,
      fishWeightEs: true,
    }),
  ]
  expect(await home()).toMatchObject({
    fishNum: 2,
    fishingNum: 3,
    spotNum: 2,
    provinceNum: 1,
    maxWeight: 3.1,
    maxCatchRecordId: String(old),
    maxCatchFishName: '鲫鱼',
  })
  expect(idsOf(await page())).toEqual([own, hidden, old])
  expect(idsOf(await page({ sort: '1' }))).toEqual([old, own, hidden])
  expect(idsOf(await page({ fishId: '101' }))).toEqual([hidden, old])
  // In China it has been July for half an hour.
  expect(idsOf(await page({ month: 1 }))).toEqual([own])
  expect(await species('101')).toMatchObject({
    fishNum: 2,
    fishWeight: 3.1,
    fishWeightEs: false,
    fishReleaseNum: 1,
    fishTime: china('2026-06-20T23:59:59') / 1000,
  })

  expect(await species('102')).toMatchObject({ fishWeight: 1.25, fishWeightEs: true })

  const { spotList, spotTop, total, avgDay } = await spots()
  // Three days out from 20 June to 1 July: 11 days over 2 gaps are 5.5.
  expect([total, avgDay]).toEqual([2, 5.5])
  expect(spotTop).toEqual(spotList[1])
  expect(spotTop).toMatchObject({ fishingNum: 2, cityName: '苏州市' })
  expect(idsOf(await page({ recordSpotId: spotTop.id }))).toEqual([hidden, old])

  await me.get('/v1/catch/delete', { catchId: old })
  // The deleted id is asked for as well and must simply be missing; the spot keeps its id without
  // its first catch.
  const shownIds = [old, hidden].join()
  expect(
    idsOf(await page({ recordSpotId: spotTop.id, shownIds })),
    'a spot whose first catch is gone',
  ).toEqual([hidden])
  await me.get('/v1/catch/delete', { catchId: own })
  expect(await home()).toMatchObject({ fishNum: 1, fishingNum: 1, spotNum: 1, maxWeight: 0 })
  expect([(await spots()).total, (await species('102')).fishNum]).toEqual([1, 0])
  server.catches.remove(hidden!)
})

test('photos within a few steps of one market are one spot, and a quay has several; hidden ones shift no public point', async () => {
  // A degree of latitude is about 111,200 metres, so 45 metres north add some 0.0004 degrees.
  const metres = (north: number) => wgs84(39.01 + north / 111_200, 121.75)
  const { length: before } = server.catches.recentPoints()
  const publicPoints = () => server.catches.recentPoints().map(({ count, position }) => [count, position])
  const quay = [0, 45, -50, 90, 140, 185, 230].map(north => publish({ position: metres(north) }))
  const points = publicPoints()
  // Seven photos over 280 metres make two public points, of four and three.
  expect(points.slice(before).map(([count]) => count)).toEqual([4, 3])
  // Lies between the photos at 90 and 140, where it could shift a public point if hidden catches
  // counted.
  quay.unshift(publish({ position: metres(110), showLocation: false }))
  expect(publicPoints()).toEqual(points)

  const { total, spotList } = await spots()
  expect((await home()).spotNum).toBe(total)
  for (const { id, fishingNum } of spotList) expect((await page({ recordSpotId: id })).total).toBe(fishingNum)
  for (const id of quay) server.catches.remove(id)
})

test('a protected species is in the list, but no number makes anybody want to catch it', async () => {
  // The 60 would be the record if protected species counted; the 0.2 of the other fish is it
  // instead.
  const ids = [publish({ speciesId: '401', fishWeight: 60 }), publish({ speciesId: '207' })]
  const book = (await me.get('/v1/catch/getFishCollectionBookData')).data
  expect(await home()).toMatchObject({ fishingNum: 2, fishNum: 1, maxCatchFishName: '鳡鱼' })
  expect(book.existFishNum + book.rareFishNum).toBe(1)
  for (const id of ids) server.catches.remove(id)
})

test('page after page every catch comes once, also where all weigh the same', async () => {
  const heaviest = publish({ fishWeight: 5, fishTime: now - 400 * dayMs })
  // Weighs more than the heaviest in number, yet the home page below must name the other.
  const neverWeighed = publish({ speciesId: '107', fishWeight: 9, fishWeightEs: true })
  // 351 catches fill a page of 200 and one of 151. 349 of them share time and weight, so without a
  // fixed order among equals one could come on both pages and push another out of the set.
  const ids = [heaviest, neverWeighed, ...Array.from({ length: 349 }, () => publish())]
  for (const sort of ['1', '2']) {
    const pages = await Promise.all([1, 2].map(currentPage => page({ sort, currentPage })))
    expect(new Set(pages.flatMap(idsOf))).toEqual(new Set(ids))
    expect(pages[0].pages).toBe(2)
  }
  // The place of the heaviest is told although it was long ago.
  const { latelyList } = await home()
  // Ten latest and the heaviest, added behind them.
  expect([latelyList.length, latelyList.at(-1)]).toMatchObject([
    11,
    { id: String(heaviest), cityName: '苏州市' },
  ])
})

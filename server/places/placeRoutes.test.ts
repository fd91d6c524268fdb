/*
 * Asks a test server about places around one harbour and checks that its answers agree: the
 * followed list with the page, a neighbour's distance with that neighbour's own page. One server
 * serves all the tests, and only the first of them changes follows; the later ones ask as a guest
 * and don't rely on what it left behind. The server tells distances in kilometres while
 * `distanceFromUser` gives metres, so the tests convert before they compare.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { gcj02 } from '../../src/base/coordinates'
import { distanceFromUser } from '../../src/waters/place'
import { readSpotDetail } from '../../src/waters/spot/spotDetail'
import { startTestServer } from '../server.testing'

let server: Awaited<ReturnType<typeof startTestServer>>
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.close())

const harbour = { lat: 24.4546, lon: 118.081 }

test('a followed place is on its owner’s list until he taps again, and the page knows', async () => {
  const [li, wang] = [server.angler(10001), server.angler(10002)]
  const listOf = async (caller: typeof li) =>
    (await caller.get('/v1/water//waterFollowedList')).data.map((place: { id: string }) => place.id)
  const isFollowed = async (caller: typeof li) =>
    (await caller.get('/v1/water/detailWetMarket', { wetMarketId: 18001, ...harbour })).data.followed

  expect(await li.get('/v1/water/setWaterFollowed', { type: 18, ids: '18001' })).toMatchObject({
    msg: '已收藏',
  })
  // Followed after the market, yet expected ahead of it in the list.
  await li.get('/v1/water/setWaterFollowed', { type: 1, ids: '100001' })
  expect(await listOf(li)).toEqual(['100001', '18001'])
  expect([await isFollowed(li), await isFollowed(wang), await isFollowed(server.guest)]).toEqual([
    true,
    false,
    false,
  ])
  // Without `wanted` a call turns the state round, so this second tap on 18001 takes it off the
  // list.
  expect(await li.get('/v1/water/setWaterFollowed', { ids: '18001' })).toMatchObject({ msg: '取消收藏' })
  // Two phones that both follow it don't undo each other's tap.
  for (const wanted of [1, 1, 0]) await li.get('/v1/water/setWaterFollowed', { ids: '18002', wanted })
  // 100001 is still followed here: the first 0 takes it off, the second changes nothing, and two
  // 1s must leave it on the list just once.
  for (const wanted of [0, 0, 1, 1]) await li.get('/v1/water/setWaterFollowed', { ids: '100001', wanted })
  expect(await listOf(li)).toEqual(['100001'])
  expect(await listOf(wang)).toEqual([])
  expect(await server.guest.get('/v1/water/setWaterFollowed', { ids: '18001' })).toMatchObject({
    code: 401,
    msg: '请先登录',
  })
  // This caller is logged in, so the refusal concerns the id and has another code than the guest's
  // 401.
  expect((await li.get('/v1/water/setWaterFollowed', { ids: '1' })).code).toBe(500)

  // A water lies where its visitor gets to it, on the list as on its page.
  const [{ lat, lon }] = (await li.get('/v1/water//waterFollowedList', harbour)).data
  const { distance } = (await li.get('/v1/water/detail', { waterId: 100001, ...harbour })).data
  const userPosition = gcj02(harbour.lat, harbour.lon)
  // `toBeCloseTo` looks at two decimals unless told otherwise, so app and server must agree to
  // within 5 metres.
  expect(distanceFromUser({ userPosition }, gcj02(lat, lon))! / 1000).toBeCloseTo(distance)
})

test('neighbours come nearest first, in kilometres from the caller', async () => {
  const { records } = (await server.guest.get('/v3/shop/nearShopPage', { currentPage: 1, ...harbour })).data
  const distances = records.map((shop: { distance: number }) => shop.distance)
  // `toSorted` sorts a copy; `sort` would reorder the answer itself and the comparison would
  // always hold.
  expect(distances).toEqual(distances.toSorted((a: number, b: number) => a - b))
  expect(distances[0]).toBeLessThan(2)
  const market = (await server.guest.get('/v1/water/detailWetMarket', { wetMarketId: 18001, ...harbour }))
    .data
  expect(market.nearbyWetMarketList.map((other: { id: string }) => other.id)).not.toContain('18001')
})

test('a place has the same neighbours wherever the caller is', async () => {
  const neighbours = async (caller: object) => {
    const { data } = await server.guest.get('/v1/water/spotDetail', { waterSpotId: 10001, ...caller })
    return data.nearWaterSpotList
  }
  // Compares whole entries, so their distances, too, must count from the spot and not from the
  // caller.
  expect(await neighbours({ lat: 39.9, lon: 116.4 })).toEqual(await neighbours(harbour))
})

test('a neighbour is as far from the user as its own page says', async () => {
  const ask = async (waterSpotId: string) =>
    (await server.guest.get('/v1/water/spotDetail', { waterSpotId, ...harbour })).data
  const userPosition = gcj02(harbour.lat, harbour.lon)
  const { nearbySpots } = readSpotDetail(await ask('8001'))!
  // `Promise.all` keeps the order of `nearbySpots`, so each told distance lines up with its spot.
  // Kilometres become whole metres: 1.2344 turns into 1234.
  const told = await Promise.all(
    nearbySpots.map(async ({ id }) => Math.round((await ask(id!)).distance * 1000)),
  )
  expect(nearbySpots.map(spot => distanceFromUser({ userPosition }, spot.position))).toEqual(told)
})

test('a place is found under its own kind only, and its pictures exist', async () => {
  const shop = await server.guest.get('/v1/shop/getShopAddressInfo', { id: 17001 })
  const [{ url }] = shop.data.addressInfo.picList
  expect((await server.app.inject(`${url}!p200`)).headers['content-type']).toBe('image/jpeg')
  // 18001 exists, but as a market, so asking for it as a shop must fail like an unknown id.
  expect((await server.guest.get('/v1/shop/getShopAddressInfo', { id: 18001 })).code).toBe(404)
})

/*
 * Tries the app with no network, or with one that brings nothing: starts from kept files, a shared
 * link, a map that finds its user late, and ground without tiles. Before a test goes offline and
 * loads the app again, it waits until the files are kept, as that start has nothing else to load
 * from.
 */
import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

test('once opened, the app starts without a network', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.filesKept()
  await phone.network(false)
  await phone.open()
  await phone.see('地图')
  await phone.tapTab('我的')
  await phone.see('未登录用户')
  await phone.tapTab('工具箱')
  await phone.see('实时天气')
  expect(phone.errors).toEqual([])
})

test('the link of a shared report leads to its page, also in a browser that has kept the app', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.filesKept()
  await phone.open('/report/?id=1')
  await phone.see('钓友分享了一份钓况解读')
})

test('after a first start without a network the map goes to the user as soon as there is one', async () => {
  const phone = await world.phone({ position: null })
  const server = /\/(api|tiles)\//
  // Only the server's data and tiles fail here. Cutting the whole network would also keep the app
  // itself from loading on its first start.
  await phone.page.route(server, route => route.abort())
  await phone.startAnew()
  await phone.see('无网络')
  await phone.network(false)
  await phone.page.unroute(server)
  // Waits from before the network returns, or the request could slip by unseen. The pattern
  // accepts columns 13560 to 13579.
  const atHome = phone.page.waitForRequest(/satellite\/14\/135[67]\d\//)
  await phone.network(true)
  await atHome
  expect(phone.errors).toEqual([])
})

test('ground that the phone does not know never passes for water', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.filesKept()
  // One tile of these seas, in which the island is no larger than a dot.
  const isKept = () => caches.match('/tiles/satellite/5/26/12.jpg').then(Boolean)
  // At zoom 5 the world has 32 columns, and column 26 spans 112.5 to 123.75 degrees east, which
  // includes the 122.58 set below.
  await expect.poll(() => phone.page.evaluate(isKept)).toBe(true)
  const context = phone.page.context()
  await context.setGeolocation({ latitude: 39.27, longitude: 122.58, accuracy: 8 })

  await phone.network(false)
  await phone.open()
  await phone.see('无网络')
  await phone.mapDrawn()
  const beside = { right: -60, down: -120 }
  expect(await phone.brightness(beside)).toBeGreaterThan(180)
  await phone.withoutGraphics()
  await phone.page.waitForTimeout(1000)
  expect(await phone.brightness(beside)).toBeGreaterThan(180)

  // A signal through which no tile comes.
  const tiles = '**/tiles/**'
  // A handler that does nothing leaves the requests hanging, neither answered nor failed.
  await phone.page.route(tiles, () => {})
  await phone.network(true)
  await phone.open()
  await phone.see('地图加载中，暂不完整')
  expect(await phone.brightness(beside)).toBeGreaterThan(110)
  await phone.see('图源连不上')
  expect(await phone.brightness(beside)).toBeGreaterThan(180)
  await phone.page.unroute(tiles)
  await phone.gone(/^图源/)
  await expect.poll(() => phone.brightness(beside)).toBeLessThan(150)
  expect(phone.errors).toEqual([])
})

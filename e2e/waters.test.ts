/*
 * Opens waters and fishing spots from the map and follows them down to single catches and back up.
 * Two tests repeat the tap without a network and expect the kept data, marked with its time; the
 * third deletes a catch and expects each level above it to notice.
 */
import { expect, test } from 'vitest'
import { wgs84 } from '../src/base/coordinates'
import { testWorld } from './world'

const world = testWorld()

test('a water on the map tells who caught what there and from which spots, also without a network', async () => {
  const phone = await world.phone({ position: { latitude: 24.589, longitude: 118.0695 } })
  await phone.startSignedIn('13900000001')
  await phone.tapTab('地图')
  const middle = { right: 0, down: 0 }
  await phone.tapMap(middle, '杏林湾')
  for (const text of ['天气与鱼情', '集美小潮', /共计渔获/, /个精选钓点/]) await phone.see(text)
  await phone.tap('本水域渔获')
  await phone.tap('只看大物')
  await phone.see(/公斤$/)
  await phone.tap('数据分析')
  await phone.see('大物记录榜')
  await phone.tap('钓点')
  await phone.tap(/园博苑北岸/)
  await phone.see('今日推荐指数')
  await phone.back()
  await phone.back()

  // The app stays open here, so only the data has to come from the phone.
  await phone.network(false)
  await phone.tapMap(middle, '杏林湾')
  await phone.see(/^显示的是 .* 的数据/)
  await phone.see('集美小潮')
  expect(phone.errors).toEqual([])
})

test('a catch that its angler deletes is gone from the spot and the water below', async () => {
  const spot = wgs84(24.5822, 118.0612)
  const fishTime = Date.now() - 60_000
  // Published before the phone loads anything, so the total read below includes it. The odd weight
  // makes the catch easy to find by its text.
  world.publishCatch({ userId: 10016, speciesId: '101', position: spot, fishTime, fishWeight: 48.6 })
  const phone = await world.phone({ position: { latitude: 24.589, longitude: 118.0695 } })
  await phone.startSignedIn('13800000016')
  await phone.tapTab('地图')
  await phone.find('杏林湾', '水域')
  // Gives 12 for a label whose first number is 12.
  const total = async () => Number((await phone.page.getByText(/^共计渔获/).textContent())?.match(/\d+/))
  const before = await total()
  await phone.tap(/园博苑北岸/)
  await phone.tap(/48.6 公斤/)
  await phone.see('捕获时指数')
  await phone.tap('更多')
  await phone.tap('删除')
  await phone.see('确认删除吗？')
  // The first tap only opens the question; this one answers it.
  await phone.tap('删除')
  await phone.see('今日推荐指数')
  await phone.gone('48.6 公斤')
  await phone.back()
  // Polled, because the water's page may show the old total for a moment. With 12 before, it has
  // to reach 11.
  await expect.poll(total).toBe(before - 1)
  expect(phone.errors).toEqual([])
})

test('a spot on the map tells whether to go today, who caught what and where else to fish, also without a network', async () => {
  const phone = await world.phone({ position: { latitude: 24.4339, longitude: 118.0993 } })
  await phone.startSignedIn('13900000002')
  await phone.tapTab('地图')
  // Close above it lie the catches that were made there.
  const spot = { right: 0, down: 20 }
  await phone.tapMap(spot, '今日推荐指数')
  await phone.see('白城礁石')
  for (const text of ['近30天上鱼记录', '天气建议', '渔获记录', /\d+条评价/]) await phone.see(text)
  await phone.tap(/^胡里山炮台礁石/)
  await phone.see('福建省厦门市思明区胡里山炮台附近')

  // Opening the app anew without a network needs its own files as well as the data, so both must
  // be on the phone before the cut.
  await phone.filesKept()
  await phone.network(false)
  await phone.open()
  await phone.tapMap(spot, '今日推荐指数')
  await phone.see(/^显示的是 .* 的数据/)
  await phone.see('近30天上鱼记录')
  expect(phone.errors).toEqual([])
})

/*
 * Takes one area measurement through its whole life on a single phone: drawn, cut off by a
 * restart, resumed, saved, opened offline, edited and deleted. The steps build on what earlier
 * ones left stored, so their order matters. The area read after drawing is what later screens must
 * show again.
 */
import { expect, test } from 'vitest'
import type { Phone } from './phone'
import { testWorld } from './world'

const world = testWorld()

/** Quick taps of a finger, so many pixels from the upper left corner. */
async function draw(phone: Phone, ...corners: [x: number, y: number][]) {
  await phone.atRest()
  for (const corner of corners) await phone.page.touchscreen.tap(...corner)
}

test('a pond is measured though the app ends, saved, and found again after a restart without a network', async () => {
  let phone = await world.phone()
  await phone.startAnew()
  await phone.mapDrawn()
  await phone.filesKept()
  await phone.tapTab('工具箱')
  await phone.tap('测面积')
  await phone.see('0.0 m²')
  // The last tap lies 2 pixels right of the first and 2 below it, near enough to close the shape
  // with 4 points.
  await draw(phone, [90, 150], [210, 130], [260, 220], [110, 280], [92, 152])
  await phone.see('已闭合，点击完成可保存')
  const result = await phone.page.getByText(/^[\d.]+ km²$/).textContent()

  // The closing corner, which is the first one again.
  await expect.poll(() => phone.stored()).toMatch(/unsaved_drawings.*"ref"/)
  phone = await phone.restart()
  await phone.see('“测面积”画的点还没有保存')
  await phone.tap('继续')
  await phone.see(result!)
  await phone.back()
  await phone.tap('继续测量')
  await phone.tap('完成')
  await phone.type('名称', '我的塘')
  await phone.tap('保存并完成')
  await phone.see('测量已保存')
  await phone.network(false)
  await phone.open()
  await phone.tapMap({ right: -20, down: -120 }, '点位数量')
  await phone.see('我的塘')
  await phone.see('4 个点位')
  await phone.see(result!)

  await phone.tap('编辑')
  await phone.page.locator('.adm-mask').waitFor({ state: 'hidden' })
  await draw(phone, [40, 220])
  await phone.tap('退出')
  await phone.see('退出测量')
  await phone.tap('退出')
  await phone.tapMap({ right: -20, down: -120 }, '点位数量')
  // The corner tapped during the edit was dropped on leaving, so there are not 5.
  await phone.see('4 个点位')
  await phone.tap('删除')
  await phone.see('确认删除“我的塘”？')
  await phone.tap('删除')
  await phone.see('测量已删除')
  expect(phone.errors).toEqual([])
})

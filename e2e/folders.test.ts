/*
 * Makes two markers, moves both into a new folder and looks for them again after the app was
 * opened without a network. The files must be kept before that, or there would be nothing to open.
 */
import { expect, test } from 'vitest'
import type { Phone } from './phone'
import { testWorld } from './world'

const world = testWorld()

async function keepMarker(phone: Phone, place: { right: number; down: number }, name: string) {
  await phone.pressMap(place)
  await phone.tap('加标记')
  await phone.type('标记名称', name)
  await phone.tap('保存标记')
  await phone.see('标记已创建')
  // Until its page has slid away, a finger does not reach the map.
  await phone.gone('保存标记')
}

test('markers moved into a new folder are found there, in the search and on the map after a restart without a network', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.mapDrawn()
  await phone.filesKept()
  await keepMarker(phone, { right: -60, down: -80 }, '北礁')
  await keepMarker(phone, { right: 60, down: -100 }, '南礁')
  await phone.tap('文件夹')
  await phone.tap('新建文件夹')
  await phone.type('输入文件夹名称', '秋天的点')
  await phone.tap('创建')
  await phone.see('文件夹已创建')
  // The label includes the count, so this tap also proves that both markers were saved.
  await phone.tap(/^标记2 条对象/)
  await phone.tap('批量管理')
  await phone.tap('批量')
  await phone.tap('全选')
  await phone.tap('批量移动')
  await phone.tap('秋天的点')
  await phone.see('已移动2条对象')
  await phone.see('该文件夹暂无数据')

  await phone.network(false)
  await phone.open()
  await phone.tap('文件夹')
  await phone.tap(/^秋天的点2 条对象/)
  await phone.see('北礁')
  // Whichever of the two gets hidden, both are still located below, once from the folder and once
  // from the search.
  await phone.tap(phone.page.getByLabel('隐藏对象').last())
  await phone.see('对象已隐藏')
  await phone.tap(/^南礁/)
  await phone.see('已定位到南礁')
  await phone.tap('搜索')
  await phone.type('搜索水域、钓点、钓场、渔具店...', '北')
  await phone.tap(/^北礁/)
  await phone.see('已定位到北礁')
  expect(phone.errors).toEqual([])
})

import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

test('signed in, the map shows places, ban zones and waters, and says what a tapped one is', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.tapTab('鱼情')
  await phone.signIn()
  await phone.see('今日黄金时段')
  await phone.tapTab('地图')

  await phone.tap('搜索')
  await phone.type('搜索水域、钓点、钓场、渔具店...', '筼筜湖导流堤站')
  const places = phone.page.waitForResponse(/newMapData/)
  await phone.tap(/^筼筜湖导流堤站/)
  await phone.see('基本指标')
  await places
  await phone.back()
  // Until the place is drawn, the ban zone below it would take the tap.
  await phone.page.waitForTimeout(1500)

  // The station stands in the middle now, on a lake that nobody may fish in.
  await phone.tapMap({ right: 0, down: 0 }, '基本指标')
  await phone.back()
  await phone.tapMap({ right: 0, down: -100 }, '违规处罚提醒')
  await phone.tap('隐藏图层')
  await phone.see('已隐藏禁钓区图层，可到【图层】中重新开启')
  await phone.tapMap({ right: 0, down: -100 }, '天气与鱼情')
  expect(phone.errors).toEqual([])
})

test('without the server the known map opens, and a pressed point can be used', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.mapDrawn()
  await phone.page.route('**/api/**', route => route.abort())
  await phone.open()
  await phone.mapDrawn()
  await phone.pressMap({ right: -60, down: -80 })
  await phone.see('未知位置')
  await phone.see('导航')
  expect(phone.errors).toEqual([])
})

import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

test('a corrected telephone number is called on all phones once the staff accepts it, and its sender hears of it', async () => {
  const customer = await world.phone()
  await customer.startAnew()
  await customer.find('老船长渔具')
  await customer.see('暂无评价')

  const sender = await world.phone()
  await sender.startSignedIn('13900000041')
  await sender.tapTab('地图')
  await sender.find('老船长渔具')
  await sender.tap('反馈')
  await sender.tap('联系方式')
  await sender.type('联系电话', '0592-1234567；13900000042')
  await sender.type('补充说明', '打过去换人了')
  await sender.tap('提交反馈')
  await sender.see('提交成功，感谢您的反馈！')

  const secretary = await world.phone()
  await secretary.startSignedIn('13900000043')
  world.employ('13900000043')
  await secretary.tap('消息通知')
  await secretary.tap(/收到纠错/)
  await secretary.see('采纳后')
  await secretary.tap('采纳')
  await secretary.see('已采纳，地图上已经更新。谢谢您的反馈！')
  await secretary.gone('采纳后')

  await customer.back()
  await customer.find('老船长渔具')
  await customer.tap('电话')
  await customer.see('0592-1234567')

  await sender.back()
  await sender.tapTab('我的')
  await sender.tap(/^提交工单/)
  await sender.tap('我提交的')
  await sender.see('已采纳，地图上已经更新。谢谢您的反馈！')
  expect([...customer.errors, ...sender.errors, ...secretary.errors]).toEqual([])
})

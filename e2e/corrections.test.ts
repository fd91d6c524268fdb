/*
 * Follows one correction through three phones that are open at once: a customer, the sender and a
 * secretary. The order matters, as the secretary can only answer what was sent, and the customer
 * looks the shop up again only after the new number has been entered with the club command.
 */
import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

test('a corrected telephone number is called on all phones once the operator enters it, and its sender hears of it', async () => {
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
  world.club('staff 13900000043')
  await secretary.tap('消息通知')
  await secretary.tap(/收到纠错/)
  await secretary.see(/联系方式，0592-1234567/)
  // The answer is split at its spaces, and the second word is the number by which the next command
  // names the place.
  const [, number] = world.club('find 老船长渔具').split(' ')
  world.club(`place ${number} phone 0592-1234567；13900000042`)
  await secretary.type('回复内容', '已经改好了，谢谢')
  await secretary.tap('提交回复')

  await customer.back()
  await customer.find('老船长渔具')
  await customer.tap('电话')
  await customer.see('0592-1234567')

  await sender.back()
  await sender.tapTab('我的')
  await sender.tap('消息通知')
  await sender.see('已经改好了，谢谢')
  expect([...customer.errors, ...sender.errors, ...secretary.errors]).toEqual([])
})

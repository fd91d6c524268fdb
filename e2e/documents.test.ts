/*
 * Covers the pages that show documents and the page of controls. The documents appear in an
 * iframe, so their text is looked for through a frame locator, while buttons and titles belong to
 * the app around it.
 */
import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

test('the documents can be read before the agreement, at the second try if need be', async () => {
  const phone = await world.phone()
  await phone.open()
  // Set before the tap, so that the first load fails. The same pattern has to be taken away before
  // the second try.
  await phone.page.route('**/map_privacy.html', route => route.abort())
  await phone.tap('《隐私政策》')
  await phone.see('页面加载失败')
  await phone.page.unroute('**/map_privacy.html')
  await phone.tap('重试')
  await phone.page.frameLocator('iframe').getByText('我们收集什么').waitFor()
  await phone.tap('返回')
  await phone.see('欢迎使用Ostrelle')
})

test('a web page is loaded again where its link has led, and one press of the back key closes it', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.tapTab('我的')
  await phone.tap(/^用户协议/)
  const frame = phone.page.frameLocator('iframe')
  const policy = frame.getByText('我们收集什么')
  await phone.tap(frame.getByText('《隐私政策》').first())
  await policy.waitFor()
  await phone.tap('刷新')
  await policy.waitFor()
  await phone.tap(frame.getByText('《用户协议》').first())
  await frame.getByText('协议的范围').waitFor()
  // Two links were followed inside the frame, yet a single press must leave the document and not
  // step back through them.
  await phone.back()
  await phone.gone('用户协议及隐私政策')
  await phone.see('服务与设置')
  await phone.back()
  await phone.page.locator('[aria-current=page]', { hasText: '地图' }).waitFor()
  expect(phone.errors).toEqual([])
})

test('the workshop shows every control', async () => {
  const phone = await world.phone()
  await phone.open('/workshop')
  await phone.tap('同意并继续')
  await phone.see('MapView, PinDropMarker')
  await phone.tap('长度')
  await phone.tap('确定')
  await phone.see('36.6厘米')
  expect(phone.errors).toEqual([])
})

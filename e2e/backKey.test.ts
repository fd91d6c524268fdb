import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()
const lastPage = '再次右滑退出 App'

test('the first page of all says that one more press leaves', async () => {
  const phone = await world.phone()
  await phone.open()
  await phone.see('同意并继续')
  await Promise.all([phone.see(lastPage), phone.back()])
  await phone.agree()
})

test('in a tab that a link has opened the key lives on after two presses', async () => {
  const opener = await world.phone()
  await opener.startAnew()
  const phone = await opener.openInNewTab()
  await phone.see('地图')
  for (let round = 0; round < 2; round++) {
    await Promise.all([phone.see(lastPage), phone.back()])
    await phone.page.waitForTimeout(300)
    await phone.back()
    await phone.page.waitForTimeout(1000)
    await phone.tapTab('工具箱')
    await phone.back()
    await phone.page.locator('[aria-current=page]', { hasText: '地图' }).waitFor()
    await phone.page.waitForTimeout(2000)
  }
  expect(phone.errors).toEqual([])
})

test('two quick taps on "返回" close one page', async () => {
  const phone = await world.phone()
  await phone.startSignedIn('13900000008')
  await phone.tap('设置')
  await phone.tap(/^关于我们/)
  await phone.see('关于我们')
  await phone.page.waitForTimeout(400)
  const { x, y } = (await phone.page.getByLabel('返回').last().boundingBox())!
  for (const pause of [120, 0]) {
    await phone.page.touchscreen.tap(x + 10, y + 10)
    await phone.page.waitForTimeout(pause)
  }
  await phone.page.waitForTimeout(500)
  await phone.see('字体大小')
})

test('a second tap on "继续" does not remove the account', async () => {
  const phone = await world.phone()
  await phone.startSignedIn('13900000009')
  await phone.tap('账号注销')
  await phone.tap('注销账号')
  const { x, y } = (await phone.page.getByText('继续', { exact: true }).boundingBox())!
  await phone.page.waitForTimeout(800)
  for (let taps = 0; taps < 3; taps++) {
    await phone.page.touchscreen.tap(x + 10, y + 10)
    await phone.page.waitForTimeout(150)
  }
  await phone.see('二次确认')
  await phone.tap('取消')
  await phone.see('注销须知')
})

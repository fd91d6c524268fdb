/*
 * Checks an angler's list of catches from two sides: a deleted catch must vanish from the pages
 * already opened on the way to it, and a long list must not keep asking while the network is off.
 * The first test therefore goes back page by page instead of loading the app anew.
 */
import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

test('an angler looks back on his catches, and one that he deletes is gone from every page', async () => {
  world.publishSecretCatch()
  const phone = await world.phone()
  await phone.startSignedIn('13800000014')
  await phone.tap(/^渔获/)
  await phone.see('48.6 kg')
  await phone.tap(/钓点足迹/)
  await phone.see('三号码头')
  await phone.tap(/三号码头/)
  await phone.see(/^48.6 kg/)
  await phone.tap(/^查看渔获/)
  await phone.see('捕获时指数')
  await phone.tap('更多')
  await phone.tap('删除')
  await phone.tap('删除')
  await phone.see('暂无钓获记录')
  await phone.back()
  await phone.gone('三号码头')
  await phone.back()
  await phone.see('近期渔获')
  await phone.gone('48.6 kg')
  expect(phone.errors).toEqual([])
})

test('a long list that loses the network says so once, and goes on when it is back', async () => {
  const phone = await world.phone()
  await phone.startSignedIn('13800000001')
  await phone.tap(/^渔获/)
  await phone.tap(/累计渔获/)
  await phone.see(/kg/)
  await phone.network(false)
  await phone.page.mouse.move(180, 400)
  const end = phone.page.getByText('加载失败，点击重试')
  await expect
    .poll(async () => {
      await phone.page.mouse.wheel(0, 5000)
      return end.isVisible()
    })
    .toBe(true)
  let asked = 0
  // Listening starts once the failure is on the screen, so the requests made while scrolling don't
  // count.
  phone.page.on('request', request => {
    if (request.url().includes('/api/')) asked++
  })
  await phone.page.waitForTimeout(2000)
  expect(asked).toBeLessThan(5)
  await phone.network(true)
  // Nobody taps the line to retry; it has to go by itself.
  await end.waitFor({ state: 'detached' })
  expect(phone.errors).toEqual([])
})

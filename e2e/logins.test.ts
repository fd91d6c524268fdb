/*
 * Ends logins at awkward moments and checks what is left for the user: typed text, waiting
 * catches, and pages already seen. The world ends logins on the server's side, so a phone learns
 * of it only with its next call. Each scenario uses telephone numbers of its own, because all of
 * them share one world.
 */
import { expect, test } from 'vitest'
import { wgs84 } from '../src/base/coordinates'
import type { Phone } from './phone'
import { testWorld } from './world'

const world = testWorld()

/** Ended any earlier, the login could be missed by a question that the page asks by itself. */
const endLoginWithNextSave = (phone: Phone) =>
  phone.once('**/users/modifyInfo', route => {
    // The logins end before the request goes on, so the save itself is the first call to be
    // refused.
    world.endLogins()
    return route.continue()
  })

test('an expired login takes nothing away', async () => {
  const phone = await world.phone()
  await phone.startSignedIn('13800000002')
  await phone.tap('设置')
  await phone.tap(/^个人信息/)
  await phone.type('请输入昵称', '环岛路老海')
  await endLoginWithNextSave(phone)
  await phone.tap('保存修改')
  await phone.see('先去逛逛')
  await phone.signIn('13800000002')
  // Nobody taps save again after the login: the refused save has to be repeated by itself.
  await phone.see('提交成功，审核后自动更新')

  await phone.tap(/^个人信息/)
  await phone.type('请输入昵称', '阿海')
  // The handler serves one call only, so it is set again for the second save. The third save needs
  // none, as nobody has signed in since.
  await endLoginWithNextSave(phone)
  await phone.tap('保存修改')
  await phone.see('先去逛逛')
  await phone.back()
  await phone.see('登录状态已失效，请重新登录')
  await phone.tap('保存修改')
  await phone.see('先去逛逛')
  await phone.back()
  // The name must still be in its field after two saves that ended at the login page.
  expect(await phone.page.getByLabel('请输入昵称').inputValue()).toBe('阿海')
  await phone.back()
  await phone.tap('放弃')
  await phone.back()
  await phone.see('未登录用户')
  expect(phone.errors).toEqual([])
})

test('another account finds nothing of the one before, but what it came for', async () => {
  const phone = await world.phone()
  await phone.startSignedIn('13900000002')
  await phone.tap('设置')
  await phone.tap(/^个人信息/)
  await phone.see('保存修改')
  await endLoginWithNextSave(phone)
  await phone.tap('保存修改')
  await phone.signIn('13900000003')
  // The form belonged to the account before, so it must close instead of being saved for the new
  // one.
  await phone.gone('保存修改')
  await phone.tapTab('我的')
  await phone.see(/钓友\d{4}/)

  await phone.tap(/^退出登录/)
  await phone.tap('确认退出')
  await phone.tap('消息通知')
  await phone.signIn('13900000004')
  await phone.see('工单消息')
  expect(phone.errors).toEqual([])
})

test('catches that wait when another account signs in are named, and go out once their user is back', async () => {
  const phone = await world.phone()
  await phone.startSignedIn('13900000005')
  await phone.tapTab('地图')
  await phone.tap('发渔获')
  await phone.tap('批量选择')
  await phone.tap(phone.page.getByRole('button', { name: /^选择 IMG/ }).first())
  await phone.tap('完成(1)')
  const save = phone.page.getByRole('button', { name: '入护' })
  // The page must be ready before the logins end, so that the save is what meets the expired
  // login.
  await save.waitFor()
  world.endLogins()
  await phone.tap(save)
  await phone.see('先去逛逛')
  await phone.back()
  await phone.see('等待自动入护')
  await phone.back()
  await phone.gone('我的渔获')
  await phone.tapTab('我的')
  await phone.tap('立即登录')
  await phone.signIn('13900000006')
  await phone.see('之前登录的账号还有1条渔获没有发布')
  await phone.tap('知道了')
  await phone.tap(/^退出登录/)
  await phone.tap('确认退出')
  await phone.tap('立即登录')
  world.minuteLater()
  await phone.signIn('13900000005')
  await phone.tap(/^渔获/)
  await phone.see('历史巅峰记录')
  expect(phone.errors).toEqual([])
})

test('what only its angler may see does not seem to be gone when his login is', async () => {
  // The catch is not shared, so only user 10014 may see it.
  world.publishCatch({
    userId: 10014,
    speciesId: '107',
    fishWeight: 48.6,
    fishTime: Date.now() - 60_000,
    position: wgs84(31.2, 120.2),
    address: '三号码头',
    isShared: false,
  })
  const phone = await world.phone()
  await phone.startSignedIn('13800000014')
  await phone.tap(/^渔获/)
  await phone.tap(/48.6 kg/)
  await phone.see('捕获时指数')
  await phone.back()
  world.endLogins()
  // The catch was opened once while the login was valid. This second visit is refused, and after
  // the login page is left, the earlier data must show with a note of its age.
  await phone.tap(/48.6 kg/)
  await phone.see('先去逛逛')
  await phone.back()
  await phone.see('三号码头')
  await phone.see(/^显示的是.*的数据$/)
  expect(phone.errors).toEqual([])
})

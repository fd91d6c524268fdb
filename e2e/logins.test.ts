import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

test('an expired login takes nothing away', async () => {
  const phone = await world.phone()
  await phone.startSignedIn('13800000002')
  await phone.tap('设置')
  await phone.tap(/^个人信息/)
  await phone.type('请输入昵称', '环岛路老海')
  world.endLogins()
  await phone.tap('保存修改')
  await phone.see('先去逛逛')
  await phone.signIn('13800000002')
  await phone.see('提交成功，审核后自动更新')

  await phone.tap(/^个人信息/)
  await phone.type('请输入昵称', '阿海')
  world.endLogins()
  await phone.tap('保存修改')
  await phone.see('先去逛逛')
  await phone.back()
  await phone.see('登录状态已失效，请重新登录')
  expect(await phone.page.getByLabel('请输入昵称').inputValue()).toBe('阿海')
  await phone.back()
  await phone.back()
  await phone.see('未登录用户')
  expect(phone.errors).toEqual([])
})

test('another account finds nothing of the one before', async () => {
  const phone = await world.phone()
  await phone.startSignedIn('13900000002')
  await phone.tap('设置')
  await phone.tap(/^个人信息/)
  await phone.see('保存修改')
  world.endLogins()
  await phone.tap('保存修改')
  await phone.signIn('13900000003')
  await phone.gone('保存修改')
  await phone.tapTab('我的')
  await phone.see(/钓友\d{4}/)
  expect(phone.errors).toEqual([])
})

test('a second window follows the end of a login, and the next one', async () => {
  const phone = await world.phone()
  await phone.startSignedIn('13800000001')
  const other = await phone.openInNewTab()
  await other.tapTab('我的')
  await other.see('退出登录')
  await phone.tap(/^退出登录/)
  await phone.tap('确认退出')
  await other.see('未登录用户')
  await other.tap('立即登录')
  await other.signIn('13800000003')
  for (const each of [other, phone]) {
    // Another account starts on a fresh main screen, which may take the place of the tapped one.
    await expect
      .poll(
        async () => {
          await each.tapTab('我的')
          return each.page.getByText('集美小潮').isVisible()
        },
        { interval: 500 },
      )
      .toBe(true)
  }
  expect([...phone.errors, ...other.errors]).toEqual([])
})

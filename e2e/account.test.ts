/*
 * Walks through the life of an account on phones of one test world: settings and avatar, removal
 * on the same phone or on another, and a sign-out by the operator. A helper signs a phone in, and
 * from there the tests tap and read the visible Chinese labels. Where a phone restarts, the object
 * that the restart returns carries on, so the errors of both are checked at the end. Each test
 * signs in with a number of its own, so a removed or signed-out account does not disturb the
 * others.
 */
import { createCanvas } from '@napi-rs/canvas'
import { expect, test } from 'vitest'
import type { Phone } from './phone'
import { testWorld } from './world'

const world = testWorld()

async function signedIn(number: string): Promise<Phone> {
  const phone = await world.phone()
  await phone.startSignedIn(number)
  return phone
}

async function removeAccount(phone: Phone) {
  await phone.tap('注销账号')
  await phone.tap('继续')
  await phone.tap('确认注销')
}

test('an angler enlarges the text, changes the avatar, and leaves', async () => {
  const phone = await signedIn('13800000002')
  await phone.see('环岛路阿海')
  await phone.tap('设置')
  await phone.tap(/^字体大小/)
  await phone.tap('超大 (1.5x)')
  await phone.see('超大')
  await phone.tap(/^隐私政策/)
  // The chosen size has to reach the document inside the frame too, which is a page of its own and
  // inherits no style from the app.
  await phone.page.frameLocator('iframe').locator('html[style*="1.5"]').waitFor()
  await phone.back()

  await phone.tap(/^个人信息/)
  const buffer = createCanvas(900, 600).toBuffer('image/png')
  const picture = { name: 'me.png', mimeType: 'image/png', buffer }
  // The signature and the size of a PNG fit into its first 33 bytes, so this cut file still passes
  // for a picture of 900 by 600. It fails only when its pixels are decoded.
  await phone.choosePicture('头像', { ...picture, buffer: buffer.subarray(0, 90) })
  await phone.see('图片已损坏或格式不支持，请换一张')
  await phone.choosePicture('头像', picture)
  await phone.see('上传成功')
  await phone.tap('保存修改')
  await phone.see('提交成功，审核后自动更新')

  await phone.tap(/^退出登录/)
  await phone.tap('确认退出')
  await phone.see('先去逛逛')
  await phone.tap('先去逛逛')
  await phone.tapTab('我的')
  await phone.see('未登录用户')
  expect(phone.errors).toEqual([])
})

test('a removed account ends on the login page, with no way back', async () => {
  const phone = await signedIn('13900000007')
  await phone.tap('账号注销')
  await removeAccount(phone)
  await phone.see('账号已注销')
  await phone.back()
  await phone.see('先去逛逛')
  expect(phone.errors).toEqual([])
})

test('whoever removes an account from another phone takes nothing from this one', async () => {
  const phone = await signedIn('13900000008')
  await phone.tapTab('地图')
  await phone.markPlace({ right: -60, down: -80 })

  world.minuteLater()
  const stranger = await signedIn('13900000008')
  await stranger.tap('账号注销')
  await removeAccount(stranger)
  await stranger.see('账号已注销')

  const again = await phone.restart()
  await again.tap('先去逛逛')
  await again.tapTab('我的')
  await again.see('未登录用户')
  // Anchored at both ends, so that 11 or 10 markers would not pass for one.
  await again.see(/^1 *标记$/)

  world.minuteLater()
  await again.tap('立即登录')
  await again.signIn('13900000008')
  await again.see('这些标记是您的吗？')
  // The number is the same, but its account was removed, so the marker counts as that of an
  // earlier account and the app has to ask before it takes it over.
  await again.see('以前账号（139****0008）的1个标记')
  await again.tap('是我的')
  await again.see(/^1 *标记$/)
  await again.tap('同步云端')
  await again.see('同步成功')
  expect([...phone.errors, ...again.errors]).toEqual([])
})

test('whoever finds a phone that the operator has signed out sees nothing of its user, who finds all when he is back', async () => {
  const phone = await signedIn('13900000009')
  await phone.tapTab('地图')
  await phone.markPlace({ right: -60, down: -80 })
  await phone.pressMap({ right: 60, down: -80 })
  await phone.tap('加标记')
  await phone.type('标记名称', '蚝石')
  // The restart may come only when the typed name is in the phone's storage. Without this wait the
  // draft could be lost, and the last check would fail now and then.
  await expect.poll(() => phone.stored()).toContain('蚝石')
  world.signOut('13900000009')

  const found = await phone.restart()
  await found.see('账号已退出登录，请重新登录')
  await found.tap('先去逛逛')
  await found.tapTab('我的')
  // The marker is still on the phone but not counted for whoever holds it now. After the sign-in
  // below the count is 1 again.
  await found.see(/^0 *标记$/)
  await found.tap('立即登录')
  await found.signIn('13900000009')
  await found.see(/^1 *标记$/)
  await found.tapTab('地图')
  await found.see('“蚝石”还没有保存')
  expect([...phone.errors, ...found.errors]).toEqual([])
})

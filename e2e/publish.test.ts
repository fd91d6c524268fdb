/*
 * Publishes catches with and without a network. The first test goes through the form, the water's
 * list and the edit page while online; the other two start from `caughtAtSea`, which leaves a
 * finished catch waiting on a phone that is offline. They compare the world's count of published
 * catches with an earlier one, because the screen alone can't tell whether a catch went out too
 * early or twice.
 */
import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

test('a photo becomes a catch in a few taps, counts at its water, and is edited on its page', async () => {
  // This position lies at 杏林湾, the water that the form has to name after 定位.
  const phone = await world.phone({ position: { latitude: 24.589, longitude: 118.0695 } })
  await phone.startSignedIn('13900000061')
  await phone.tapTab('地图')
  await phone.tap('发渔获')
  await phone.tap('从手机相册选择')
  await phone.tap(phone.page.getByRole('button', { name: /^选择 IMG/ }).nth(1))
  await phone.tap(/^完成/)
  // When the photo was taken, the user may have been elsewhere.
  await phone.see('请选择位置')
  await phone.tap('定位')
  await phone.see('杏林湾')
  await phone.tap('下一步')
  await phone.see('AI智能识别')
  await phone.type('描述', '蚯蚓，浮漂调四钓二')
  await phone.tap('发布')
  await phone.see('发布成功')

  await phone.find('杏林湾', '水域')
  await phone.tap('本水域渔获')
  await phone.see('蚯蚓，浮漂调四钓二')
  await phone.tap(phone.page.getByRole('button', { name: /^查看渔获/ }).first())
  await phone.see('捕获时指数')
  await phone.tap('更多')
  await phone.tap('编辑')
  await phone.type('描述', '蚯蚓，浮漂调五钓三')
  await phone.tap('发布')
  await phone.see('更新成功')
  await phone.see('蚯蚓，浮漂调五钓三')
  await phone.back()
  await phone.see('本水域渔获')
  await phone.see('蚯蚓，浮漂调五钓三')
  expect(phone.errors).toEqual([])
})

/** A phone that has photographed and filled in a catch without a network. */
async function caughtAtSea(number: string) {
  const phone = await world.phone({ camera: true })
  await phone.startSignedIn(number)
  await phone.tapTab('地图')
  // The form and the camera are opened after the network is cut, so the app's files must be on the
  // phone by then.
  await phone.filesKept()
  await phone.network(false)
  await phone.tap('发渔获')
  await phone.tap('拍照')
  // The button that opened the camera has the same name; the last one is the shutter.
  await phone.tap(phone.page.getByRole('button', { name: '拍照' }).last())
  await phone.tap('下一步')
  await phone.tap('+ 手动添加鱼种信息')
  await phone.tap('黑鲷')
  await phone.type('描述', '礁石边，沙蚕')
  await phone.tap('发布')
  await phone.see('已保存，有网络时自动发布')
  return phone
}

test('a waiting catch that is opened again goes out as its angler leaves it, and not before', async () => {
  const phone = await caughtAtSea('13900000063')
  await phone.tap('发渔获')
  await phone.tap(/^黑鲷等待发布/)
  await phone.see('1张等待上传')
  // Taken while the phone is still offline, so a catch that slips out on reconnecting would show
  // in the count.
  const before = world.publishedCatches()
  await phone.network(true)
  // The photo may go up while the form is open. The catch itself has to wait for 发布, which the
  // unchanged count below confirms.
  await phone.gone('1张等待上传')
  await phone.tap('位置公开')
  await phone.tap('隐藏位置')
  await phone.tap('下一步')
  await phone.see('位置隐藏')
  expect(world.publishedCatches()).toBe(before)
  await phone.tap('发布')
  await phone.see('发布成功')
  expect(world.publishedCatches()).toBe(before + 1)
  expect(phone.errors).toEqual([])
})

test('a catch that is filled in without a network goes out by itself, once', async () => {
  const phone = await caughtAtSea('13900000062')
  const before = world.publishedCatches()
  // The server gets it, but the phone never learns of it.
  await phone.page.route('**/catch/save', route =>
    route
      .fetch()
      .then(() => route.abort())
      .catch(() => undefined),
  )
  await phone.network(true)
  // From here on the two sides disagree: the server has the catch, while the phone's request was
  // aborted and the catch still waits there.
  await expect.poll(() => world.publishedCatches()).toBe(before + 1)
  const later = await phone.restart()
  await later.see('发布成功')
  // The phone has reported success after its restart, yet the count is the same: the repeated
  // catch wasn't counted as a second one.
  expect(world.publishedCatches()).toBe(before + 1)
  expect([...phone.errors, ...later.errors]).toEqual([])
})

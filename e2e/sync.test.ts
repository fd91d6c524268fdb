/*
 * Moves a user's markers and folders between phone and cloud. The first test uses two phones with
 * one account, one sending and one fetching; the second empties the database of a single phone,
 * once under the running app and once while the app is closed.
 */
import { createCanvas } from '@napi-rs/canvas'
import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

const photo = {
  name: 'rock.jpg',
  mimeType: 'image/jpeg',
  buffer: createCanvas(900, 600).toBuffer('image/jpeg'),
}

test('a marker made on one phone appears on the other, with its photo', async () => {
  const [first, second] = [await world.phone(), await world.phone()]
  for (const phone of [first, second]) {
    await phone.startSignedIn('13900000031')
    await phone.tapTab('地图')
    await phone.mapDrawn()
    world.minuteLater()
  }
  await first.markPlace({ right: -60, down: -80 }, '退潮礁', photo)
  await first.tap('文件夹')
  await first.tap('同步云端')
  // A backup goes on without its page.
  await first.back()
  await first.see('同步成功')

  // For a while the network is too weak for pictures.
  let tries = 0
  // Requests one to four for pictures fail and the fifth goes through, so the photo appears only
  // if the app keeps asking.
  await second.page.route('**/files/**', route => (++tries > 4 ? route.fallback() : route.abort()))
  await second.tap('文件夹')
  await second.tap('拉取云端')
  await second.see('下拉成功')
  await second.tap(/^标记1 条对象/)
  await second.tap(/^退潮礁/)
  await second.see('已定位到退潮礁')
  await second.tapMap({ right: 0, down: -15 }, '编辑')
  // An image that failed to load has a naturalWidth of 0, so its mere presence in the page isn't
  // enough.
  await second.page.waitForFunction(() =>
    [...document.images].some(({ src, naturalWidth }) => src.includes('/files/') && naturalWidth > 0),
  )
  expect([...first.errors, ...second.errors]).toEqual([])
})

test('whoever signs in on a new phone gets all that he had filed, and keeps it when the phone gets full', async () => {
  const phone = await world.phone()
  await phone.startSignedIn('13800000001')
  await phone.tapTab('地图')
  await phone.tap('文件夹')
  await phone.tap('同步云端')
  await phone.see('同步成功')
  await phone.tap(/^厦门岛/)
  await phone.tap(/^南岸礁石/)
  await phone.see('白城老钓位')
  await phone.tap(/^白城老钓位/)
  await phone.see('已定位到白城老钓位')

  await phone.clearDatabase()
  await phone.tap('文件夹')
  await phone.tap('新建文件夹')
  await phone.type('输入文件夹名称', '漳州')
  await phone.tap('创建')
  await phone.see('漳州')
  await phone.open()
  await phone.tapTab('我的')
  // The one item is the new folder 漳州; the rest came from the cloud.
  await phone.see(/^1项还只在这部手机上/)
  await phone.tapTab('地图')
  await phone.tap('文件夹')
  // Clearing under the running app lost nothing: both the new folder and the older one outlive the
  // reload.
  await phone.see('漳州')
  await phone.see('厦门岛')

  // This address has the same origin but doesn't run the app, so nothing can write the contents
  // back. This time they are really gone and have to be fetched again.
  await phone.open('/robots.txt')
  await phone.clearDatabase()
  await phone.open()
  await phone.see('本机内容已被清除')
  await phone.tap('拉取云端')
  await phone.see('下拉成功')
  await phone.tap('文件夹')
  await phone.see('厦门岛')
  expect(phone.errors).toEqual([])
})

/*
 * Follows a marker from the pressed place through its form to saving, editing and deleting, with
 * restarts and a lost network in between. The tests tap the map at offsets from its middle, so a
 * marker is found again where it was put as long as the map stands the same. Before a restart they
 * wait until the draft is in the phone's store, since what isn't written by then would be lost.
 */
import { createCanvas } from '@napi-rs/canvas'
import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

test('a pressed place becomes a marker, which stands there after a restart without a network', async () => {
  const phone = await world.phone()
  const place = { right: -60, down: -80 }
  await phone.startAnew()
  // The files must be kept before the network goes, or the app couldn't open offline.
  await phone.filesKept()
  await phone.markPlace(place)

  await phone.network(false)
  await phone.open()
  await phone.tapMap(place, '编辑')
  await phone.tap('编辑')
  await phone.type('标记名称', '老地方')
  // Going back with a changed name brings up a question instead of closing the form; "继续编辑"
  // returns to it with the change intact.
  await phone.back()
  await phone.tap('继续编辑')
  await phone.tap('保存标记')
  await phone.see('标记已更新')
  // The tap has brought it to the middle.
  await phone.tapMap({ right: 0, down: -15 }, '删除')
  await phone.see('老地方')
  await phone.tap('删除')
  await phone.tap('确认删除')
  await phone.see('已删除“老地方”')
  expect(phone.errors).toEqual([])
})

test('what was begun in a marker form is there after the system has ended the app, with its photo', async () => {
  const buffer = createCanvas(90, 60).toBuffer('image/jpeg')
  const place = { right: -60, down: -80 }
  // Each restart hands back another phone, so the variable is assigned anew and the old one must
  // not be used any longer.
  let phone = await world.phone()
  await phone.startAnew()
  await phone.mapDrawn()
  await phone.pressMap(place)
  await phone.tap('加标记')
  await phone.type('标记名称', '蚝石')
  await phone.chooseFiles('添加图片', { name: 'rock.jpg', mimeType: 'image/jpeg', buffer })
  // A function, because it has to look on the page of the phone that is current when it is called,
  // not on the first one's.
  const photo = () => phone.page.getByLabel('移除图片')
  // The photo is stored later than it is chosen. Ending the app before its local address is in the
  // draft would lose it.
  await expect.poll(() => phone.stored()).toContain('local://')

  phone = await phone.restart()
  await phone.see('“蚝石”还没有保存')
  await phone.tap('放弃')
  await phone.see('“蚝石”将无法找回。')
  // Leaves the warning without confirming, so the draft must survive and be offered again after
  // the next restart.
  await phone.back()
  phone = await phone.restart()
  await phone.tap('继续')
  await photo().waitFor()
  await phone.tap('保存标记')
  await phone.see('标记已创建')
  await phone.gone('“蚝石”还没有保存')

  await phone.tapMap(place, '编辑')
  await phone.tap('编辑')
  await phone.type('备注', '三点前必须上岸')
  await expect.poll(() => phone.stored()).toContain('三点前必须上岸')
  phone = await phone.restart()
  // A draft of an existing marker is announced as a change, unlike the new one above.
  await phone.see('“蚝石”的修改还没有保存')
  await phone.tap('继续')
  await photo().waitFor()
  await phone.tap('保存标记')
  await phone.see('标记已更新')
  expect(phone.errors).toEqual([])
})

test('a pressed place stays in sight above its sheet, which a tap on the map closes', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.mapDrawn()
  await phone.pressMap({ right: 0, down: 150 })
  const boxOf = (thing: string) => phone.boxAtRest(phone.page.locator(thing))
  const [pin, sheet] = [await boxOf('[class*=_ripple_] + [class*=_pin_]'), await boxOf('.adm-popup-body')]
  // Heights count downwards from the top: the pin's lower edge must have a smaller y than the
  // sheet's upper edge.
  expect(pin.y + pin.height).toBeLessThan(sheet.y)
  await phone.page.touchscreen.tap(180, 60)
  await phone.gone('加标记')
  expect(phone.errors).toEqual([])
})

test('two quick taps on "标点" mark the map\'s middle once, which says that the user is elsewhere', async () => {
  const phone = await world.phone({ position: null })
  await phone.startAnew()
  await phone.mapDrawn()
  await phone.tapTab('工具箱')
  // Two taps in quick succession must lead to one sheet, and its note about the middle must still
  // stand in the form afterwards.
  await phone.tapQuickly('标点', 2)
  await phone.see('这是地图中心，不是您的位置')
  await phone.tap('加标记')
  await phone.see('添加标记')
  await phone.see('这是地图中心，不是您的位置')
  expect(phone.errors).toEqual([])
})

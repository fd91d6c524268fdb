/*
 * Takes two ways to a species: by a picture and by a name. The first scenario offers the camera's
 * picture, which must be refused, and then one from the album, which must be recognised. The
 * second goes from the species to a catch and on to the species again, then walks back.
 */
import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

test('a photo brings up its species, and what is no fish is refused', async () => {
  const phone = await world.phone({ camera: true })
  await phone.startAnew()
  await phone.tapTab('工具箱')
  await phone.tap(/^拍照识鱼/)
  // Asks for the enabled button, so the tap waits until a picture can be taken.
  await phone.tap(phone.page.locator('button[aria-label="拍照"]:enabled'))
  await phone.see('没有认出是什么鱼，请换张照片再试。虾、蟹和贝类还不能识别')
  await phone.tap('相册')
  await phone.tap(phone.page.getByRole('button', { name: /^选择 IMG/ }).first())
  await phone.tap('完成(1)')
  await phone.see(/^置信度 \d+%/)
  await phone.see('鲫鱼')
  expect(phone.errors).toEqual([])
})

test('a species is found by a name that anglers use, tells of itself, and leads to a catch and back', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.tapTab('我的')
  await phone.tap('鱼类百科')
  await phone.see('热门鱼种')
  await phone.type('搜索鱼种', '花鲈')
  await phone.page.keyboard.press('Enter')
  await phone.tap('海鲈')
  await phone.see('Lateolabrax maculatus')
  await phone.tap('垂钓技巧')
  await phone.tap('抽动手法')
  await phone.see(/明暗交界处/)
  await phone.tap(/^钓友渔获/)
  // The last one moves away, as more come whenever it is reached.
  await phone.tap(phone.page.getByRole('button', { name: '查看渔获' }).first())
  await phone.see(/AI识别结果/)
  await phone.tap(phone.page.getByRole('button', { name: '海鲈', exact: true }).last())
  await phone.see('Lateolabrax maculatus')

  await phone.back()
  await phone.back()
  await phone.back()
  // Cut off only now, so the list of species has to appear without the server.
  await phone.network(false)
  await phone.tap('返回首页')
  await phone.see('全部鱼种')
  expect(phone.errors).toEqual([])
})

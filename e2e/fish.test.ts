import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

test('a photo brings up its species, and what is no fish is refused', async () => {
  const phone = await world.phone({ camera: true })
  await phone.startAnew()
  await phone.tapTab('工具箱')
  await phone.page
    .getByRole('button', { name: /^拍照识鱼/ })
    .first()
    .click()
  await phone.page.locator('button[aria-label="拍照"]:enabled').click()
  await phone.see('没有认出这条鱼，请换张照片再试')
  await phone.tap('相册')
  await phone.page
    .getByRole('button', { name: /^选择 IMG/ })
    .first()
    .click()
  await phone.tap('完成(1)')
  await phone.see(/^置信度 \d+%/)
  await phone.see('鲫鱼')
  expect(phone.errors).toEqual([])
})

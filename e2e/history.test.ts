import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

test('the map shows what a place looked like years ago, and the back key brings today back', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  // On a slow phone the later picture comes while the first still leads to it.
  const [old, later] = [/satellite-2012/, /satellite-2022/].map(picture =>
    phone.page.waitForResponse(picture),
  )
  await phone.tap('历史影像')
  expect((await old)!.ok()).toBe(true)
  await phone.tap('暂停')
  await phone.tap(/^2022/)
  expect((await later)!.ok()).toBe(true)
  await phone.back()
  await phone.see('搜索')
  expect(phone.errors).toEqual([])
})

/*
 * Takes several photos at once and makes a catch of each. One is saved before the restart and the
 * other after it, on the phone that `restart` returns, so the second half rests on what was
 * stored.
 */
import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

test('photos become catches one by one, and what is left is there again after the app was killed', async () => {
  const phone = await world.phone()
  await phone.startSignedIn('13900000041')
  await phone.tapTab('地图')
  await phone.tap('发渔获')
  await phone.tap('批量选择')
  const choices = phone.page.getByRole('button', { name: /^选择 IMG/ })
  for (const number of [0, 2]) await phone.tap(choices.nth(number))
  await phone.tap('完成(2)')
  const save = phone.page.getByRole('button', { name: '入护' })
  await expect.poll(() => save.count()).toBe(2)
  await phone.tap(save.first())
  await phone.see('入护成功')
  await phone.see('已完成')

  const later = await phone.restart()
  await later.tap('发渔获')
  // Two photos were chosen and one is saved, so one is left.
  await later.tap(/^快速记录 1条/)
  await later.tap('请选择位置')
  await later.see('位置与隐私')
  await later.tap('定位')
  await later.gone('请选择位置')
  await later.tap('确认')
  await later.tap('入护')
  await later.see('入护成功')
  await later.back()
  await later.see('地图')
  expect([...phone.errors, ...later.errors]).toEqual([])
})

/*
 * Plays a track to its end and saves its poster, with the page's errors checked last.
 */
import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

test('a track runs to its end, and its poster is saved', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.open('/workshop')
  await phone.tap('散步')
  await phone.tap('5.0x')
  await phone.see('轨迹回放完成')
  await phone.see('回放进度 100%')
  await phone.see('2.06 km')

  await phone.tap('分享图')
  // The wait begins before the tap, or a quick download could pass unnoticed.
  const saved = phone.page.waitForEvent('download')
  await phone.tap('保存图片')
  expect((await saved).suggestedFilename()).toMatch(/^track_poster_\d+\.png$/)
  await phone.see('轨迹海报已保存到相册')
  expect(phone.errors).toEqual([])
})

/*
 * Chooses avatars that don't get through: one whose upload is cut, one that is damaged. The first
 * has to arrive after a restart without being counted twice.
 */
import { createCanvas } from '@napi-rs/canvas'
import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

const photo = {
  name: 'me.jpg',
  mimeType: 'image/jpeg',
  buffer: createCanvas(900, 600).toBuffer('image/jpeg'),
}

test('an avatar whose upload was cut goes up by itself after a restart, once', async () => {
  const before = world.uploadedPictures()
  const phone = await world.phone()
  await phone.startSignedIn('13900000011')
  await phone.tap('设置')
  await phone.tap(/^个人信息/)
  // The picture arrives, but the phone never learns of it.
  let cut = () => {}
  // Hands the resolver out, so that the route below can report when the cut is done.
  const wasCut = new Promise<void>(resolve => (cut = resolve))
  await phone.page.route('**/upload', async route => {
    await route.fetch()
    // The network goes before the request fails, so an immediate new try can't succeed.
    await phone.network(false)
    await route.abort()
    cut()
  })
  await phone.choosePicture('头像', photo)
  await wasCut
  await phone.see('等待上传，联网后自动继续')
  await phone.tap('保存修改')
  await phone.see('已保存，头像上传后自动提交')

  const later = await phone.restart()
  await later.see('提交成功，审核后自动更新')
  // The server received the picture before the cut, so sending it again must not add a second.
  expect(world.uploadedPictures()).toBe(before + 1)
  expect([...phone.errors, ...later.errors]).toEqual([])
})

test('a damaged picture is refused with the reason', async () => {
  const phone = await world.phone()
  await phone.startSignedIn('13900000012')
  await phone.tap('设置')
  await phone.tap(/^个人信息/)
  // Name and type still promise a JPEG, but 90 bytes are too few to decode.
  await phone.choosePicture('头像', { ...photo, buffer: photo.buffer.subarray(0, 90) })
  await phone.see('图片已损坏或格式不支持，请换一张')
  expect(phone.errors).toEqual([])
})

/*
 * Plays what a user does with pictures: looks through a shop's gallery, picks photos from albums
 * for a form, and gets on after access was refused. Each test asks the shared world for a phone,
 * starts anew and ends by checking that the phone has met no errors. Files for the browser's file
 * chooser are made in memory, so none lie beside the tests.
 */
import { createCanvas } from '@napi-rs/canvas'
import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

/**
 * The height is one and a half times the side: 3000 gives a JPEG of 3000 by 4500 pixels.
 */
const photo = (name: string, side: number) => ({
  name,
  mimeType: 'image/jpeg',
  buffer: createCanvas(side, side * 1.5).toBuffer('image/jpeg'),
})

test('the pictures of a shop open full screen', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.find('老船长渔具')
  // Further down, reviews have pictures, too.
  await phone.tap(phone.page.getByRole('button', { name: '查看图片' }).first())
  await phone.see('1 / 2')
  await phone.swipe('left')
  await phone.see('2 / 2')
  await phone.back()
  await phone.see('渔具店详情')
  expect(phone.errors).toEqual([])
})

test('photos are chosen from albums, looked at, and put on a form', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.open('/workshop')
  await phone.tap('添加图片')
  await phone.tap('从手机相册选择')
  await phone.see('仅可访问部分照片')
  await phone.tap('所有照片')
  await phone.tap(/^相机/)
  const tiles = phone.page.getByRole('button', { name: /^查看 IMG/ })
  await phone.tap(tiles.first())
  await phone.see('1 / 92')
  await phone.swipe('left')
  await phone.see('2 / 92')
  await phone.tap(/^选择 IMG/)
  await phone.back()

  // `buffer` stands after the spread and so replaces the real JPEG: name and type still promise a
  // picture, but one byte can't be decoded as one.
  const broken = { ...photo('broken.jpg', 9), buffer: Buffer.from('?') }
  await phone.chooseFiles('允许访问更多照片', photo('mine.jpg', 3000), broken)
  await phone.tap('所有照片')
  await phone.tap(/^已添加/)
  await phone.tap('选择 mine.jpg')
  await phone.tap('选择 broken.jpg')
  await phone.tap('完成(3)')
  await phone.see('图片已损坏或格式不支持：broken.jpg')
  await phone.see('控件工坊')
  const pictures = phone.page.getByRole('button', { name: '移除图片' })
  await expect.poll(() => pictures.count()).toBe(3)
  // Nobody learns from a photo where and when it was taken.
  const inHand = await phone.page.evaluate(() =>
    Promise.all(
      [...document.querySelectorAll<HTMLImageElement>('section img[src^="blob:"]')]
        // The gallery may still be sliding away.
        .filter(picture => !picture.closest('[inert]'))
        .map(async ({ src }) => (await fetch(src)).text()),
    ),
  )
  // The list fixes the number, too: two blob pictures, neither with the marker text. Read as text,
  // a JPEG keeps its ASCII parts, so the words would be found.
  expect(inHand.map(file => /Exif|Sample phone/.test(file))).toEqual([false, false])
  expect(phone.errors).toEqual([])
})

test('whoever refused the photos can allow them', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.open('/workshop')
  await phone.tap('相册权限')
  await phone.tap('添加图片')
  await phone.tap('从手机相册选择')
  await phone.tap('打开设置')
  await phone.see('仅可访问部分照片')
  await phone.page
    .getByRole('button', { name: /^查看 IMG/ })
    .first()
    .waitFor()
  expect(phone.errors).toEqual([])
})

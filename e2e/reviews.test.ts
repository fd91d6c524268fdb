/*
 * Leads a guest from a shop's details through sign-in to a published review. The number of reviews
 * read at the start is the baseline for the end, and the count of uploaded pictures shows that
 * sending twice stored nothing twice.
 */
import { createCanvas } from '@napi-rs/canvas'
import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

const photo = (name: string, width: number) => ({
  name,
  mimeType: 'image/jpeg',
  buffer: createCanvas(width, 600).toBuffer('image/jpeg'),
})

test('a guest reads what others say of a shop, signs in to add his own words and photo, and sees them there', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.find('江头渔具城')
  // The match for 全部12条 is the array ['12'], which Number turns into 12.
  const count = async () => Number((await phone.page.getByText(/^全部\d+条$/).textContent())?.match(/\d+/))
  await phone.see(/有用\(\d+\)/)
  const before = await count()

  await phone.tap('评价')
  await phone.signIn('13900000021')
  await phone.see('评价 江头渔具城')
  await phone.tap('5星')
  await phone.see('非常满意')
  await phone.choosePicture('添加图片', photo('shop.jpg', 900))
  await phone.tap('移除图片')
  await phone.see('确定删除这张照片吗？')
  await phone.tap('取消')
  // Nine characters with the comma, one short of the ten that the form asks for.
  await phone.type('评价内容', '老板耐心，虾很新鲜')
  await phone.tap('提交评价')
  await phone.see('评价内容至少10个字')

  // The tags are part of the words: they have to show up as plain text, not as bold type.
  const words = '老板耐心，活虾<b>很新鲜</b>，会再来。'
  await phone.type('评价内容', words)
  const saved = '**/water/saveComment'
  // The server has it, but the phone doesn't hear so.
  await phone.page.route(saved, async route => {
    await route.fetch()
    await route.abort()
  })
  await phone.tap('提交评价')
  await phone.see(/网络/)
  await phone.page.unroute(saved)
  await phone.choosePicture('添加图片', photo('shrimps.jpg', 800))
  await phone.tap('提交评价')
  await phone.see('评价成功')

  await phone.see('渔具店详情')
  await phone.see(words)
  await expect.poll(count).toBe(before + 1)
  await phone.see(`(${before + 1}条评价)`)
  await phone.tap(/^全部/)
  const review = phone.page.getByRole('article').filter({ hasText: words, visible: true })
  // Both belong to one review: the picture whose removal was cancelled and the one added after the
  // failed try.
  await expect.poll(() => review.locator('img[src*="/files/"]').count()).toBe(2)
  expect(world.uploadedPictures()).toBe(2)
  expect(phone.errors).toEqual([])
})

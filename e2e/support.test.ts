/*
 * Sends support tickets from phones that lose the network or are ended halfway, and goes on with
 * them after a restart. The world plays the support staff: its answers have to reach a phone that
 * is already running. Errors are gathered from the phone before and after the restart.
 */
import { createCanvas } from '@napi-rs/canvas'
import { expect, test } from 'vitest'
import type { Phone } from './phone'
import { testWorld } from './world'

const world = testWorld()

const photo = {
  name: 'screen.jpg',
  mimeType: 'image/jpeg',
  buffer: createCanvas(600, 900).toBuffer('image/jpeg'),
}

/**
 * Matches the whole name, since the entry that leads to the form is found by the same opening
 * words.
 */
const submit = (phone: Phone) => phone.tap(phone.page.getByRole('button', { name: '提交工单', exact: true }))

test('a ticket outlives a cut network and the end of the app; its answer raises the bell, and the next one comes into sight', async () => {
  const killed = await world.phone()
  await killed.startSignedIn('13900000031')
  await killed.tap(/^提交工单/)
  await killed.type('问题描述', '潮汐曲线不动了')
  await killed.chooseFiles('添加图片', photo)
  // The picture must be in the form before the network goes, or the restart would have none to
  // bring back.
  await killed.page.getByLabel('移除图片').waitFor()
  await killed.network(false)
  await submit(killed)
  await killed.see('图片上传失败，请重试')

  const phone = await killed.restart()
  await phone.tapTab('我的')
  await phone.tap(/^提交工单/)
  // The draft may be filled in after the field appears, so its value is polled.
  await expect.poll(() => phone.page.getByLabel('问题描述').inputValue()).toBe('潮汐曲线不动了')
  await phone.page.getByLabel('移除图片').waitFor()
  await submit(phone)
  await phone.see('工单提交成功')
  // One picture was chosen and two sends were tried; only the second got through.
  expect(world.uploadedPictures()).toBe(1)

  world.answerTicket('请在潮汐页下拉刷新')
  await phone.tap(phone.page.getByRole('button', { name: '消息通知' }).getByText('1'))
  await phone.see('未读 1 / 共 1')
  await phone.tap(/请在潮汐页下拉刷新/)
  await phone.see('官方回复')
  await phone.type('回复内容', '好了，谢谢')
  await phone.tap('提交回复')
  world.answerTicket('不客气')
  await phone.see('不客气')
  expect([...killed.errors, ...phone.errors]).toEqual([])
})

test('a ticket that was being sent when the app ended goes out after the next start', async () => {
  const killed = await world.phone()
  await killed.startSignedIn('13900000032')
  await killed.tap(/^提交工单/)
  await killed.type('问题描述', '地图打不开')
  // It arrives, and the phone never learns of it.
  const arrived = new Promise<void>(resolve => {
    void killed.page.route('**/saveTicket', async route => {
      await route.fetch()
      resolve()
    })
  })
  await submit(killed)
  // Ends the app only after the server has answered, while the page still waits for that answer.
  await arrived
  const phone = await killed.restart()
  await phone.see('工单提交成功')
  await phone.tapTab('我的')
  await phone.tap(/^提交工单/)
  await expect.poll(() => phone.page.getByLabel('问题描述').inputValue()).toBe('')
  expect([...killed.errors, ...phone.errors]).toEqual([])
})

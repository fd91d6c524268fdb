/*
 * Takes photos in the real app with the browser's camera and checks the saved picture, its
 * direction, and that the camera goes off whenever it isn't needed. Each test starts from
 * `cameraPhone`, which wraps `getUserMedia` so that the page collects each track it was ever
 * given. `cameraOff` reads that collection, so its number counts from the start of the page and
 * grows through a test.
 */
import { readFileSync } from 'node:fs'
import { loadImage } from '@napi-rs/canvas'
import { expect, test } from 'vitest'
import { hasStampComment } from '../src/shared/stampMark'
import type { Phone } from './phone'
import { testWorld } from './world'

const world = testWorld()

/** A phone that needs half a second to turn its camera on, and tells whether it is. */
async function cameraPhone() {
  const phone = await world.phone({ camera: true })
  // Has to come before `startAnew`, as an init script takes effect only from the next page load.
  await phone.page.addInitScript(() => {
    const tracks: MediaStreamTrack[] = []
    const { mediaDevices } = navigator
    const open = mediaDevices.getUserMedia.bind(mediaDevices)
    mediaDevices.getUserMedia = async wishes => {
      const stream = await open(wishes)
      // Noted before the delay, so that a test can tell that the camera is on while the app still
      // waits for it.
      tracks.push(...stream.getTracks())
      await new Promise(done => setTimeout(done, 500))
      return stream
    }
    Object.assign(window, { cameraTracks: tracks })
  })
  await phone.startAnew()
  await phone.tapTab('工具箱')
  return phone
}

/** Waits until the camera was turned on so many times, and none is on any more. */
const cameraOff = (phone: Phone, times: number) =>
  phone.page.waitForFunction(times => {
    const { cameraTracks } = window as unknown as { cameraTracks: MediaStreamTrack[] }
    // The count matters as well: `every` holds for an empty list, and would pass before the camera
    // was ever asked for.
    return cameraTracks.length === times && cameraTracks.every(track => track.readyState === 'ended')
  }, times)

test('a photo is kept with its stamp, as sharp as the camera', async () => {
  const phone = await cameraPhone()
  await phone.tap('水印相机')
  const stamp = phone.page.getByLabel(
    /^水印：\d{4}-.*Lat 24\.4545\d\dN {2}Lng 118\.0745\d\dE {2}WGS84，福建省厦门市/,
  )
  await stamp.waitFor()
  // Two quick taps must still give one photo.
  await phone.tapQuickly('拍照', 2)
  await phone.see('使用照片')
  await cameraOff(phone, 1)
  await stamp.last().waitFor()
  await phone.tap('使用照片')
  // Waits for the download before the tap that starts it, which might otherwise be over too soon
  // to be noticed.
  const saved = phone.page.waitForEvent('download')
  await phone.tap('保存')
  const path = await (await saved).path()
  const picture = await loadImage(path)
  expect([picture.width, picture.height]).toEqual([3840, 2160])
  expect(await hasStampComment(new Blob([readFileSync(path)])), 'whatever a chooser calls it').toBe(true)
  await phone.see('已保存到相册')
  await phone.see('月相')
  // Still one: saving the photo must not have turned the camera on again.
  await cameraOff(phone, 1)
  expect(phone.errors).toEqual([])
})

test('a photo taken with the phone on its side stands upright', async () => {
  const phone = await cameraPhone()
  await phone.tap('水印相机')
  await phone.page.getByLabel(/^水印：/).waitFor()
  await phone.page.evaluate(() => {
    // Gravity of 9.8 along x means that the phone lies on its side. In the second reading nearly
    // all of it is along z, which says little about the direction, so the first has to go on
    // counting.
    for (const [x, y] of [
      [9.8, 0.2],
      // Then it looks down at the fish.
      [0.3, 1.5],
    ])
      dispatchEvent(new DeviceMotionEvent('devicemotion', { accelerationIncludingGravity: { x, y, z: 9 } }))
  })
  await phone.tap('拍照')
  const photo = phone.page.getByAltText('刚拍的照片')
  await expect
    .poll(() => photo.evaluate((picture: HTMLImageElement) => [picture.naturalWidth, picture.naturalHeight]))
    .toEqual([2160, 3840])
})

test('the camera goes off with its page, also when that closes before the camera is on', async () => {
  const phone = await cameraPhone()
  await phone.tap('水印相机')
  // The track is there, but the app gets its stream only half a second later. Closing now makes it
  // turn off a camera that reaches it after its page has gone.
  await phone.page.waitForFunction(() => (window as unknown as { cameraTracks: object[] }).cameraTracks[0])
  await phone.tap('关闭')
  await cameraOff(phone, 1)
  await phone.tap('水印相机')
  await phone.page.getByLabel(/^水印：/).waitFor()
  await phone.tap('水印设置')
  await phone.see('文字颜色')
  // The settings cover the camera page and turn the camera off; going back asks for it a third
  // time.
  await cameraOff(phone, 2)
  await phone.back()
  await phone.page.getByLabel(/^水印：/).waitFor()
  await phone.back()
  await cameraOff(phone, 3)
  expect(phone.errors).toEqual([])
})

test('a photo that the system has cut short before it was saved is there again, until its owner gives it up', async () => {
  const killed = await cameraPhone()
  await killed.tap('水印相机')
  await killed.tap('拍照')
  await killed.see('使用照片')
  // The photo has to be in storage before the restart, or there would be nothing to find again.
  await expect.poll(() => killed.stored()).toContain('unsaved_shots')

  const phone = await killed.restart()
  await phone.tapTab('工具箱')
  await phone.tap('水印相机')
  await phone.see('使用照片')
  await phone.back()
  await phone.tap('放弃')
  // After the photo is given up, the camera page must open with its shutter, not with the old
  // photo.
  await phone.back()
  await phone.tap('水印相机')
  await phone.tap('拍照')
  await phone.tap('重拍')
  await phone.page.getByLabel(/^水印：/).waitFor()
  // The restart gives another phone with errors of its own, so both lists are looked at.
  expect([...killed.errors, ...phone.errors]).toEqual([])
})

/*
 * Runs the app in a browser page that plays an Android phone, and checks what the app asks of the
 * phone. Each test takes a phone from the test world and turns it into an Android one before the
 * app is first opened, because the played plugins come in with the next page load. After that the
 * test taps as a user does, and may change the phone's settings midway. The results are read from
 * the screen or from the list of deeds that the played phone keeps.
 */
import { expect, test } from 'vitest'
import { asAndroid } from './androidPhone'
import { testWorld } from './world'

const world = testWorld()

test('pages of others open outside of the app, where they cannot call the phone', async () => {
  const phone = await world.phone()
  const android = await asAndroid(phone)
  const asked: string[] = []
  // Answers for the foreign site and notes each request. The list has to stay empty to the end:
  // neither the link nor the script may load that site in the app.
  await phone.page.route('https://elsewhere.example/**', route => {
    asked.push(route.request().url())
    return route.fulfill({ body: '' })
  })
  const links = `<a href="https://elsewhere.example/link">链接</a>
    <button onclick="location = 'https://elsewhere.example/script'">脚本</button>
    <script src="/bridge.js"></script>`
  await phone.page.route('**/xieyi.html', route => route.fulfill({ contentType: 'text/html', body: links }))
  await phone.open()
  await phone.tap('《用户协议》')
  const frame = phone.page.frameLocator('iframe')
  await phone.tap(frame.getByText('链接'))
  await expect.poll(android.done).toEqual(['opened https://elsewhere.example/link'])
  // The wait starts before the tap, because a console message that comes earlier would be missed.
  // The browser names the frame-src rule when it refuses to load a frame.
  const blocked = phone.page.waitForEvent('console', message => message.text().includes('frame-src'))
  await phone.tap(frame.getByText('脚本'))
  await blocked
  expect(asked).toEqual([])
})

test('the back key leaves the app running, and with it the recording of a track', async () => {
  const phone = await world.phone()
  const android = await asAndroid(phone)
  await phone.startAnew()
  // Each poll presses once more until the list matches. It must hold this one deed alone, so an
  // app that ended itself at any press would fail here.
  await expect
    .poll(async () => {
      await android.pressBack()
      return android.done()
    })
    .toEqual(['went to the background'])
})

test('two quick presses of the back key open one question, which the next closes', async () => {
  const phone = await world.phone()
  const android = await asAndroid(phone)
  await phone.startAnew()
  await phone.pressMap({ right: 0, down: 0 })
  await phone.tap('加标记')
  await phone.type('标记名称', '礁石')
  const question = phone.page.getByRole('dialog', { name: '放弃编辑' })
  // Both presses reach the page in one go. A locator that waits accepts a single match, so two
  // open questions would fail the test as well as none.
  await android.pressBack(2)
  await question.waitFor()
  await android.pressBack()
  await question.waitFor({ state: 'detached' })
  // The name is still unsaved after the question was closed, so the key has to ask again.
  await android.pressBack()
  await question.waitFor()
})

test('locating leads to the switch that is off, and is content with roughly where the user is; a track is not', async () => {
  const phone = await world.phone()
  const android = await asAndroid(phone, { location: false, position: 'prompt', chooses: 'approximate' })
  await phone.startAnew()
  await phone.tap('定位')
  await phone.tap('去开启')
  await phone.see('只能显示大致位置')
  await phone.tap('定位')
  await phone.see('只能显示大致位置')
  // Locating was tapped twice but the position was asked for once: a rough position is enough
  // here, and a second question would add a third deed.
  const located = ['opened the settings: location', 'asked for the position']
  expect(await android.done()).toEqual(located)

  // This alters what the user will answer, not what the app may do. The permission becomes exact
  // when the app asks again, which recording a track does.
  await android.change({ chooses: 'exact' })
  await phone.tapTab('工具箱')
  await phone.tap('轨迹记录')
  await phone.tap('开始记录')
  await phone.see('录制中')
  await expect
    .poll(android.done)
    .toEqual([...located, 'asked for the position', 'began to measure in the background'])
})

test('photos come from the phone’s album whole and upright, also those that only the phone can read', async () => {
  const phone = await world.phone()
  const android = await asAndroid(phone)
  await phone.startAnew()
  await phone.open('/workshop')
  await phone.tap('添加图片')
  await phone.tap('从手机相册选择')
  await phone.tap('选择 IMG_1.heic')
  await phone.tap('完成(1)')
  const pictures = phone.page.locator('section img[src^="blob:"]')
  const sizes = () =>
    pictures.evaluateAll(all =>
      all.map(picture => {
        const { naturalWidth, naturalHeight } = picture as HTMLImageElement
        return [naturalWidth, naturalHeight]
      }),
    )
  // The played phone draws a picture 0.75 times as wide as it is high, so a height of 2560 gives a
  // width of 1920. The original is in a format that the page cannot show, so these sizes prove
  // that the phone's own conversion was used.
  await expect.poll(sizes).toContainEqual([1920, 2560])
  expect(await android.done()).toEqual(['asked for the photos'])
})

test('a photo with a stamp goes into the phone’s album, and a full phone says why not', async () => {
  const phone = await world.phone({ camera: true })
  const android = await asAndroid(phone, { full: true })
  await phone.startAnew()
  await phone.tapTab('工具箱')
  await phone.tap('水印相机')
  await phone.tap('拍照')
  await phone.tap('使用照片')
  await phone.tap('保存')
  await phone.see('手机空间不足，未能保存')
  await android.change({ full: false })
  await phone.tap('使用照片')
  await phone.tap('保存')
  await phone.see('已保存到相册')
  // The failed attempt leaves no trace in the list, because the played album throws before it
  // notes the deed.
  expect(await android.done()).toEqual(['saved watermark as image/jpeg'])
})

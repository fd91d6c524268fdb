/*
 * Follows a user from a search to a place and on to following it, correcting it, switching map
 * layers and adding a map by QR code. Several tests cut the network and restore it, to see what
 * the phone still shows by itself and what it sends afterwards. `mapCode` describes a map and has
 * `drawCode` draw it; the picture then goes in through the file chooser, or through `filmOf`
 * before the fake camera. The tests share one world, so uploads are compared with a count taken
 * shortly before.
 */
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createCanvas, loadImage } from '@napi-rs/canvas'
import { expect, test } from 'vitest'
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer'
import type { Phone } from './phone'
import { testWorld } from './world'

const world = testWorld()

test('a word leads to a place, and the place to a map app', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.tap('搜索')
  // Two cities have a district of this name.
  await phone.type('搜索水域、钓点、钓场、渔具店...', '西湖区')
  await phone.see('江西省南昌市')
  await phone.see('浙江省杭州市')
  await phone.type('搜索水域、钓点、钓场、渔具店...', '演武大桥观景台')
  await phone.tap(/^演武大桥观景台/)
  await phone.see('今日推荐指数')
  await phone.tap('导航前往')
  await phone.see('选择地图应用')
  await phone.tap('取消')
  await phone.back()

  await phone.tap('搜索')
  await phone.see('历史记录')
  // The next search repeats one that was made with a network, so its result can still be shown,
  // marked as older data. The one after it is new to the phone and has to fail.
  await phone.network(false)
  await phone.tap(/^演武大桥观景台/)
  await phone.see('全部 (1)')
  await phone.see(/^显示的是 .* 的数据$/)
  await phone.type('搜索水域、钓点、钓场、渔具店...', '曾厝垵海堤')
  await phone.see('网络异常，请稍后重试')
  await phone.network(true)
  // Nothing is typed or tapped after the network is back: the failed search has to repeat itself.
  await phone.see('全部 (1)')
  expect(phone.errors).toEqual([])
})

// The login number is 139 and the last eight digits of the clock in milliseconds: 1700000012345
// gives 13900012345.
test('a followed lake is followed on every page, also without a network, until its owner gives it up', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.tapTab('鱼情')
  // Who tries again has followed nothing yet.
  await phone.signIn(`139${String(Date.now()).slice(-8)}`)
  await phone.see('实战策略')
  const openLake = async () => {
    await phone.tapTab('地图')
    await phone.find('太湖', '水域')
  }
  await openLake()
  await phone.tap('收藏')
  await phone.see('已收藏')

  await phone.open()
  await openLake()
  await phone.see('已收藏')
  // The phone stores the list after it has shown it.
  await expect.poll(() => phone.stored()).toMatch(/followedPlaces@[^@]*太湖/)
  // The app is opened without a network below, so its files have to be on the phone before the
  // network goes.
  await phone.filesKept()
  await phone.network(false)
  await phone.open()
  await phone.tapTab('我的')
  await phone.tap(/收藏/)
  await phone.tap(/太湖/)
  await phone.see(/^显示的是 .* 的数据/)
  await phone.see('气压')
  await phone.see('已收藏')
  await phone.network(true)
  await phone.gone(/^显示的是 .* 的数据/)
  await phone.tap('已收藏')
  await phone.see('取消收藏')
  await phone.back()
  await phone.see('暂无收藏数据')
  expect(phone.errors).toEqual([])
})

test('a correction with a photo stays on the phone without a network, and goes out with it', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.find('第八市场')
  await phone.tap('反馈')
  await phone.see('正在纠错:')
  await phone.tap('已关闭')
  await phone.tap('关闭原因')
  await phone.tap('整修中')
  await phone.tap('添加图片')
  const buffer = await mapCode('市场')
  await phone.chooseFiles('从相册中选择', { name: 'market.png', mimeType: 'image/png', buffer })
  await phone.page.getByLabel('移除图片').waitFor()
  await phone.type('补充说明', '下月重新开张')

  // Counted before the first attempt, so that the failed upload and the successful one together
  // may add no more than one picture.
  const uploaded = world.uploadedPictures()
  await phone.network(false)
  await phone.tap('提交反馈')
  await phone.see('图片上传失败，请重试')
  await phone.network(true)
  // Leaving the form and opening it again shows that photo and reason were kept after the failure,
  // not just left standing on the screen.
  await phone.back()
  await phone.tap('反馈')
  await phone.page.getByLabel('移除图片').waitFor()
  await phone.see('整修中')
  await phone.tap('提交反馈')
  await phone.see('提交成功，感谢您的反馈！')
  expect(world.uploadedPictures()).toBe(uploaded + 1)
  await phone.see('附近更多菜市场')
  expect(phone.errors).toEqual([])
})

test('layers stay as the user switched them, until they want the usual ones back', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.tapTab('鱼情')
  await phone.signIn()
  await phone.see('实战策略')
  await phone.tapTab('地图')

  // Without `checked` the switch is found in either state, as a tap needs it. With true or false,
  // waiting for it means waiting for that state.
  const layer = (name: string, checked?: boolean) => phone.page.getByRole('switch', { name, checked })
  await phone.tap('图层')
  await phone.tap(layer('水域'))
  await phone.tap(layer('显示中心十字星'))
  await phone.tap('标准地图')

  // Opens the app afresh, so the states below have to come from what the phone has stored.
  await phone.open()
  await phone.tap('图层')
  await layer('水域', false).waitFor()
  await layer('显示中心十字星', false).waitFor()
  await phone.page.getByRole('button', { name: '标准地图', pressed: true }).waitFor()

  await phone.tap('恢复默认')
  await phone.tap('恢复')
  await phone.gone('确定要恢复所有图层到默认状态吗？')
  await layer('水域', true).waitFor()
  await layer('显示中心十字星', true).waitFor()
  expect(phone.errors).toEqual([])
})

const mapCode = (name: string) =>
  drawCode(JSON.stringify({ name, tileUrl: 'https://tiles.example.com/{z}/{x}/{y}.png' }))

/**
 * The login comes in the middle, since adding a map asks for it. It ends with the scanner open,
 * where the ways of the two tests part: one has no camera and picks a file, the other just waits.
 */
async function scanMapCode(phone: Phone, number: string) {
  await phone.startAnew()
  await phone.tap('图层')
  await phone.tap('添加底图')
  await phone.signIn(number)
  await phone.see('添加图源')
  await phone.tap('扫码添加')
}

test('another map app’s code adds its map, from a picture where there is no camera', async () => {
  const phone = await world.phone()
  await scanMapCode(phone, '13900000002')
  await phone.see(/未找到可用的相机/)
  const buffer = await mapCode('海图')
  await phone.chooseFiles('本地相册', { name: 'code.png', mimeType: 'image/png', buffer })
  await phone.see('添加成功')
  await phone.see('海图')
  expect(phone.errors).toEqual([])
})

test('the camera reads such a code, too', async () => {
  // A path as `camera` makes the browser play that file as its camera. The film must therefore be
  // written before the phone is asked for.
  const phone = await world.phone({ camera: await filmOf(await mapCode('航道图')) })
  await scanMapCode(phone, '13900000004')
  await phone.see('添加成功')
  await phone.see('航道图')
  expect(phone.errors).toEqual([])
})

/** What a camera sees that is held before this picture. */
async function filmOf(picture: Buffer): Promise<string> {
  const canvas = createCanvas(1280, 960)
  const code = await loadImage(picture)
  // Puts the code in the middle: one of 200 by 200 pixels starts at 540, 380.
  canvas.getContext('2d').drawImage(code, (1280 - code.width) / 2, (960 - code.height) / 2)
  // Motion JPEG is a row of JPEGs, so a single one makes a film that stands still. A new folder
  // for each film gives it a path of its own, and `launch` keeps one browser for each path.
  const file = join(mkdtempSync(join(tmpdir(), 'film-')), 'code.mjpeg')
  writeFileSync(file, canvas.toBuffer('image/jpeg'))
  return file
}

async function drawCode(text: string): Promise<Buffer> {
  const writer = createRequire(import.meta.url).resolve('zxing-wasm/writer/zxing_writer.wasm')
  // Hands the library its WebAssembly from the installed package, so that it needn't load it by
  // itself. The copy matters: a Buffer may be a view into a larger shared block, while the copy's
  // `buffer` holds just the file.
  prepareZXingModule({ overrides: { wasmBinary: Uint8Array.from(readFileSync(writer)).buffer } })
  const { image } = await writeBarcode(text, { format: 'QRCode', scale: 6 })
  return Buffer.from(await image!.arrayBuffer())
}

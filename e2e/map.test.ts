/*
 * Checks the map in the running app: what it draws, what a tap on it opens, and how it copes
 * without a network, server, position or graphics. Drawn things can't be found by their text, so
 * the tests tap at offsets from the map's middle or measure brightness at a point. Faults are set
 * up before the step that should meet them, and whatever must work offline is first looked at and
 * stored online.
 */
import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

test('signed in, the map shows places, ban zones and waters, and says what a tapped one is', async () => {
  const phone = await world.phone()
  // What draws them comes in a file of its own, which a weak network loses.
  await phone.once('**/maplibre-gl-worker*', route => route.abort())
  // The route above has to stand before this start, since it catches one request for the worker
  // and lets later ones through.
  await phone.startAnew()
  await phone.tapTab('鱼情')
  await phone.signIn()
  await phone.see('实战策略')
  await phone.tapTab('地图')

  // After a find, the place looked for lies in the middle of the map, so a tap there must hit it.
  const middle = { right: 0, down: 0 }
  await phone.find('老船长渔具')
  await phone.see('渔具店详情')
  await phone.back()
  await phone.tapMap(middle, '渔具店详情')
  await phone.back()

  await phone.find('同安湾', '海湾')
  await phone.see('导航')
  await phone.back()
  await phone.tapMap(middle, '违规处罚提醒')
  await phone.tap('隐藏图层')
  await phone.see('已隐藏禁钓区图层，可到【图层】中重新开启')

  // Nobody may fish in this one.
  await phone.find('汀溪水库', '水域')
  await phone.see('此水域禁钓')
  await phone.back()
  await phone.tapMap(middle, '此水域禁钓')
  await phone.back()

  // The phone knows each place that was looked at.
  await phone.filesKept()
  // Cut off only after filesKept, or the app could lack files that it needs to open again.
  await phone.network(false)
  await phone.open()
  await phone.find('老船长渔具')
  await phone.see('渔具店详情')
  await phone.back()
  await phone.tapMap(middle, '渔具店详情')
  expect(phone.errors).toEqual([])
})

test('a guest sees where fishing is forbidden, also after a start without a network', async () => {
  const phone = await world.phone({ position: { latitude: 24.4339, longitude: 118.1693 } })
  await phone.startAnew()
  // The zone is tapped 60 to the right of the guest's own position, where the map stands after the
  // start.
  const besideHim = { right: 60, down: 0 }
  await phone.tapMap(besideHim, '违规处罚提醒')
  await phone.tap('知道了')
  await phone.pressMap(besideHim)
  await phone.see('禁钓')
  await phone.back()

  // What he looks at last lies elsewhere, but the phone keeps the zones of the whole country a while after its start.
  await phone.find('集美学村')
  await phone.see('导航')
  await phone.back()
  // Waits for the request whose western edge is longitude 73, the one for the whole country. Going
  // offline before it was made would leave the zones near the guest out of the store.
  await phone.page.waitForFunction(() =>
    performance.getEntriesByType('resource').some(({ name }) => /banZone.*minLng=73&/.test(name)),
  )
  await phone.atRest()
  await phone.filesKept()
  await phone.network(false)
  await phone.open()
  await phone.tapMap(besideHim, '违规处罚提醒')
  expect(phone.errors).toEqual([])
})

test('a map that stays empty says that its source refuses the tiles', async () => {
  const phone = await world.phone()
  // The tiles are answered with 403 instead of being aborted: a refusal by the source is to be
  // told apart from a lost network.
  await phone.page.route('**/tiles/**', route => route.fulfill({ status: 403 }))
  await phone.startAnew()
  await phone.see('图源未提供此处地图')
  expect(phone.errors).toEqual([])
})

test('without the server the known map opens, and a pressed point can be used', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.mapDrawn()
  // Blocks the server's interface alone and only after the map was drawn once, so the second start
  // can use what is already known.
  await phone.page.route('**/api/**', route => route.abort())
  await phone.open()
  await phone.mapDrawn()
  await phone.pressMap({ right: -60, down: -80 })
  // Without the server no address can be found for the point, yet its sheet still has to offer
  // navigation.
  await phone.see('未知位置')
  await phone.see('导航')
  expect(phone.errors).toEqual([])
})

test('whoever has refused his position reads whose weather he sees, learns where to allow it, and is then shown where he is', async () => {
  const phone = await world.phone({ position: null })
  await phone.startAnew()
  await phone.tapTab('天气')
  await phone.see('不知道您在哪里，显示的是厦门市')
  await phone.tapTab('地图')
  await phone.tap('定位')
  await phone.see('在网站设置中允许使用位置')
  const context = phone.page.context()
  await context.setGeolocation({ latitude: 24.6, longitude: 118.1, accuracy: 8 })
  // The position is set before the permission is granted, so that one is ready as soon as the app
  // may ask.
  await context.grantPermissions(['geolocation'])
  await phone.tap('知道了')
  // The pressed state shows that the map now follows the position, without another tap on the
  // button.
  await phone.page.getByRole('button', { name: '定位', pressed: true }).waitFor()
  await phone.tapTab('天气')
  await phone.gone(/不知道您在哪里/)
})

test('a map whose graphics the phone has taken away comes back with all that has changed since', async () => {
  const phone = await world.phone()
  await phone.startSignedIn('13800000001')
  await phone.tapTab('地图')
  await phone.mapDrawn()
  const inTheSea = { right: 10, down: 150 }
  // Dark is below 130 here and bright above 170 later. The gap between them keeps a half-drawn map
  // from passing for either.
  expect(await phone.brightness(inTheSea)).toBeLessThan(130)
  // The switch and the map style are changed while the graphics are gone, so the map must take up
  // both when it is drawn again.
  await phone.withoutGraphics(async () => {
    await phone.tap('图层')
    await phone.tap(phone.page.getByRole('switch', { name: '钓点' }))
    await phone.tap('标准地图')
    await phone.back()
  })
  await expect.poll(() => phone.brightness(inTheSea)).toBeGreaterThan(170)

  // Some phones never give them back.
  await phone.withoutGraphics(async () => {
    await phone.see('地图无法显示，请重试')
    await phone.picture('without graphics')
    await phone.tap('重试')
    await phone.gone('地图无法显示，请重试')
    // Checked before the graphics return, which proves that the retry itself brought the map back.
    await expect.poll(() => phone.brightness(inTheSea)).toBeGreaterThan(170)
  })
  expect(phone.errors).toEqual([])
})

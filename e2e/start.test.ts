/*
 * Starts the app under bad conditions: an old browser, a silent server, no network, files lost on
 * the way. Routes on the phone's page swallow, abort or shorten single requests, and each test
 * then looks for the screen that a user should still reach. Consent comes first: a new phone has
 * to agree before it gets to the app's pages.
 */
import { expect, test } from 'vitest'
import type { Phone } from './phone'
import { testWorld } from './world'

const world = testWorld()

test('a phone whose browser is years old has map, places and weather', async () => {
  const phone = await world.phone({ old: true })
  await phone.startAnew()
  await phone.mapDrawn()
  await phone.find('汀溪水库', '水域')
  await phone.see('此水域禁钓')
  await phone.back()
  await phone.tapTab('天气')
  await phone.see(/体感/)
  expect(phone.errors).toEqual([])
})

test('a newcomer agrees, looks round and signs in', async () => {
  const phone = await world.phone()
  const asked: string[] = []
  // Listens from before the first page is opened, so that nothing asked for early escapes the
  // list.
  phone.page.on('request', request => asked.push(new URL(request.url()).pathname))

  await phone.open('/settings')
  await phone.tap('不同意')
  await phone.see('需要您的同意')
  await phone.back()
  await phone.see('欢迎使用Ostrelle')
  // Until the user agrees, the page may load its own files but ask for no data, tiles or pictures.
  expect(asked.filter(path => /^\/(api|tiles|files|stand-in)\//.test(path))).toEqual([])

  await phone.tap('同意并继续')
  await phone.see('字体大小')
  await phone.back()
  await phone.tapTab('鱼情')
  await phone.signIn()
  await phone.see('实战策略')

  await phone.open()
  await phone.tapTab('我的')
  await phone.see(/钓友\d{4}/)
  expect(phone.errors).toEqual([])
})

test('a server that stays silent holds nobody up', async () => {
  const phone = await world.phone()
  // A handler that neither answers nor aborts leaves the request pending for good, which is harder
  // on a start than an error.
  await phone.page.route('**/api/**', () => {})
  await phone.startAnew()
})

test('whoever follows a link to their own pages signs in first', async () => {
  const phone = await world.phone()
  await phone.open('/edit-profile')
  await phone.tap('同意并继续')
  await phone.signIn('13900000002')
  await phone.see('保存修改')
  expect(phone.errors).toEqual([])
})

test('a page opens without the network, says what is wrong, and recovers', async () => {
  const phone = await world.phone()
  const script = '**/WeatherPage-*.js'
  await phone.page.route(script, route => route.abort())
  await phone.startAnew()
  await phone.network(false)
  // Lifted only after the network is cut, so that the script can't slip through in between.
  await phone.page.unroute(script)
  await phone.tapTab('天气')
  await phone.see('请求失败，请稍后重试')
  await phone.network(true)
  await phone.see('体感')

  await phone.loaded('MoonPage')
  await phone.network(false)
  await phone.tapTab('工具箱')
  await phone.tap('实时天气')
  await phone.see(/显示的是.*的数据/)
  await phone.network(true)
  // Fresh data has to replace the kept data by itself: nothing is tapped after the network
  // returns.
  await phone.gone(/显示的是.*的数据/)
  await phone.see('体感')
  expect(phone.errors).toEqual([])
})

test('a start page that is cut off on the way is asked for again', async () => {
  const phone = await world.phone()
  await phone.once('**/', async route => {
    const page = await (await route.fetch()).text()
    // The answer has status 200 and looks complete to the browser, though its text stops after
    // 1500 characters.
    await route.fulfill({ contentType: 'text/html', body: page.slice(0, 1500) })
  })
  await phone.startAnew()
})

test('a start that loses one of its scripts on the way asks for it again', async () => {
  const lose = (phone: Phone, script: string) => phone.once(`**/${script}-*.js`, route => route.abort())
  const newcomer = await world.phone()
  // Each handler is in place before the page opens. The newcomer meets the agreement, so the
  // scripts of that way are the ones to lose.
  for (const script of ['index', 'AgreementBlockPage']) await lose(newcomer, script)
  await newcomer.open()
  await newcomer.tap('不同意')
  await newcomer.see('需要您的同意')

  // With consent already stored, this phone goes straight to the map and needs other scripts.
  const known = await world.phone({}, { 'CapacitorStorage.privacy_agreed': 'true' })
  for (const script of ['main', 'home', 'engine']) await lose(known, script)
  await known.open()
  await known.mapDrawn()
})

import { cpSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { builtApp, testWorld } from './world'

const folder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
const appFolder = join(folder, 'app')
const world = testWorld(appFolder)
afterAll(() => rmSync(folder, { recursive: true }))

const worker = 'appFilesWorker.js'

function install() {
  rmSync(appFolder, { recursive: true, force: true })
  cpSync(builtApp, appFolder, { recursive: true })
}

/** A build without the files that begin so, and without the copy that browsers keep for starts without a network. */
function installWithout(missing: string) {
  install()
  for (const name of readdirSync(appFolder, { recursive: true, encoding: 'utf8' }))
    if (name.startsWith(worker) || name.startsWith(missing)) rmSync(join(appFolder, name))
}

/** The worker's first line lists the files that it keeps; all after that is its code. */
function renamed(name: string, text: string): string {
  if (name !== worker) return text.replaceAll('assets/', 'assets/new/')
  const [list = '', ...code] = text.split('\n')
  return [renamed('', list).replace('"version":"', '"version":"new '), ...code].join('\n')
}

/** The same app under other names, and nothing of the build before. */
function update({ keepsFiles = false } = {}) {
  const next = join(folder, 'next')
  cpSync(builtApp, next, { recursive: true })
  renameSync(join(next, 'assets'), join(next, 'moved'))
  cpSync(join(next, 'moved'), join(next, 'assets/new'), { recursive: true })
  rmSync(join(next, 'moved'), { recursive: true })
  for (const name of readdirSync(next, { recursive: true, encoding: 'utf8' })) {
    const path = join(next, name)
    if (/\.(br|gz)$/.test(name) || (name === worker && !keepsFiles)) rmSync(path)
    else if (/\.(js|css|html)$/.test(name)) writeFileSync(path, renamed(name, readFileSync(path, 'utf8')))
  }
  rmSync(appFolder, { recursive: true })
  renameSync(next, appFolder)
}

const isNew = () => [...document.scripts].some(({ src }) => src.includes('/new/'))

test('a tab that was open during an update goes over to the new build, but not under a form', async () => {
  installWithout('assets/CompassPage')
  const [walker, writer] = [await world.phone(), await world.phone()]
  await walker.startAnew()
  await writer.startAnew()
  await walker.find('汀溪水库', '水域')
  await walker.see('此水域禁钓')
  await walker.back()
  // These pages have come before the update, so that nothing else is missing afterwards.
  await walker.tapTab('工具箱')
  await walker.see('指南针')
  await writer.tapTab('我的')
  await writer.tap('设置')
  await writer.see('字体大小')
  await writer.back()
  await writer.tap('立即登录')
  await writer.tap('《用户协议》')
  await writer.see(/^用户协议$/)
  await writer.back()
  await writer.type('请输入手机号', '13900000001')
  update()

  await walker.tap('指南针')
  await walker.page.waitForFunction(isNew)
  await walker.tap('指南针')
  await walker.see('不支持指南针')
  await walker.back()
  await walker.tapTab('地图')
  await walker.tapMap({ right: 0, down: 0 }, '汀溪水库饮用水源保护区')

  await writer.tap('《用户协议》')
  await writer.back()
  expect(await writer.page.getByLabel('请输入手机号').inputValue()).toBe('13900000001')
  await writer.back()
  const asked = writer.page.waitForResponse(answer => new URL(answer.url()).pathname === '/')
  await writer.tap('设置')
  await asked
  await writer.atRest()
  await writer.back()
  await writer.tap('设置')
  await writer.page.waitForFunction(isNew)
  await writer.see('字体大小')
  expect([...walker.errors, ...writer.errors]).toEqual([])
})

test('a window that keeps the app goes on with the old build until it has all of the new one, and a backup has ended', async () => {
  install()
  const phone = await world.phone()
  await phone.startSignedIn('13900000021')
  await phone.filesKept()
  await phone.tapTab('地图')
  await phone.pressMap({ right: -60, down: -80 })
  await phone.tap('加标记')
  await phone.tap('保存标记')
  await phone.see('标记已创建')
  update({ keepsFiles: true })

  const openSettings = async () => {
    await phone.tap('设置')
    await phone.see('字体大小')
  }
  const isNewNow = () => phone.page.evaluate(isNew)
  const hasNewFiles = () =>
    phone.page.evaluate(async () => {
      const { installing, waiting, active } = (await navigator.serviceWorker.getRegistration())!
      const kept = await Promise.all((await caches.keys()).map(name => caches.open(name)))
      const pages = await Promise.all(kept.map(each => each.match('/index.html').then(page => page?.text())))
      const isActive = !installing && !waiting && active?.state === 'activated'
      return isActive && pages.some(page => page?.includes('/new/'))
    })
  await phone.tapTab('我的')
  await openSettings()
  await phone.back()
  await openSettings()
  if (await isNewNow()) expect(await hasNewFiles()).toBe(true)
  await expect.poll(hasNewFiles, { timeout: 60_000 }).toBe(true)
  // The window may still need any file of its own build, of which the server has none.
  const browser = await phone.page.context().newCDPSession(phone.page)
  await browser.send('Network.clearBrowserCache')
  const missing = await phone.page.evaluate(
    async names => {
      const answers = await Promise.all(names.map(name => fetch(`/assets/${name}`)))
      return answers.filter(({ ok }) => !ok).map(({ url }) => url)
    },
    readdirSync(join(builtApp, 'assets')).filter(name => !/\.(br|gz)$/.test(name)),
  )
  expect(missing).toEqual([])
  await phone.back()

  const before = await isNewNow()
  let answer = () => {}
  const answered = new Promise<void>(resolve => (answer = resolve))
  await phone.once('**/map/sync/push', async route => {
    await answered
    await route.continue()
  })
  await phone.tap('同步云端')
  await openSettings()
  expect(await isNewNow()).toBe(before)
  await phone.back()
  answer()
  await phone.see('同步成功')
  await openSettings()
  await phone.page.waitForFunction(isNew)
  await phone.network(false)
  await phone.open()
  await phone.see('地图')
  expect(await isNewNow()).toBe(true)
  expect(phone.errors).toEqual([])
})

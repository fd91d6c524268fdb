import { cpSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { builtApp, testWorld } from './world'

const folder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
const appFolder = join(folder, 'app')
const world = testWorld(appFolder)
afterAll(() => rmSync(folder, { recursive: true }))

/** A build without the files that begin so, and without the copy that browsers keep for starts without a network. */
function install(missing: string) {
  cpSync(builtApp, appFolder, { recursive: true })
  for (const name of readdirSync(appFolder, { recursive: true, encoding: 'utf8' }))
    if (name.startsWith('appFilesWorker') || name.startsWith(missing)) rmSync(join(appFolder, name))
}

/** The same app under other names, and nothing of the build before. */
function update() {
  const next = join(folder, 'next')
  cpSync(builtApp, next, { recursive: true })
  renameSync(join(next, 'assets'), join(next, 'moved'))
  cpSync(join(next, 'moved'), join(next, 'assets/new'), { recursive: true })
  rmSync(join(next, 'moved'), { recursive: true })
  for (const name of readdirSync(next, { recursive: true, encoding: 'utf8' })) {
    const path = join(next, name)
    if (/\.(br|gz)$/.test(name) || name.startsWith('appFilesWorker')) rmSync(path)
    else if (/\.(js|css|html)$/.test(name))
      writeFileSync(path, readFileSync(path, 'utf8').replaceAll('assets/', 'assets/new/'))
  }
  rmSync(appFolder, { recursive: true })
  renameSync(next, appFolder)
}

const isNew = () => [...document.scripts].some(({ src }) => src.includes('/new/'))

test('a tab that was open during an update goes over to the new build, but not under a form', async () => {
  install('assets/CompassPage')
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

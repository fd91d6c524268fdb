/*
 * Replaces the served app under an open window and checks that the window recovers. The world
 * serves a temporary folder, which install fills first with the normal build and then with one
 * whose assets have other paths, so files the old page still wants are gone.
 */
import { cpSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { builtApp, testWorld } from './world'

const folder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
const appFolder = join(folder, 'app')
const world = testWorld(appFolder)
afterAll(() => rmSync(folder, { recursive: true }))

/** Without the copy that browsers keep for starts without a network. */
function install(build: string) {
  rmSync(appFolder, { recursive: true, force: true })
  cpSync(build, appFolder, { recursive: true })
  for (const name of readdirSync(appFolder))
    if (name.startsWith('appFilesWorker')) rmSync(join(appFolder, name))
}

/** The same app under other names. */
function newerBuild(): string {
  const next = join(folder, 'next')
  cpSync(builtApp, next, { recursive: true })
  // Takes a detour over another name, because a folder can't be copied into itself.
  renameSync(join(next, 'assets'), join(next, 'moved'))
  cpSync(join(next, 'moved'), join(next, 'assets/new'), { recursive: true })
  rmSync(join(next, 'moved'), { recursive: true })
  for (const name of readdirSync(next, { recursive: true, encoding: 'utf8' })) {
    const path = join(next, name)
    // Compressed copies would still hold the old paths.
    if (/\.(br|gz)$/.test(name)) rmSync(path)
    else if (/\.(js|css|html)$/.test(name))
      writeFileSync(path, readFileSync(path, 'utf8').replaceAll('assets/', 'assets/new/'))
  }
  return next
}

test('a window that has been open for two updates is loaded anew when the server has lost its page, and stays where it was', async () => {
  install(builtApp)
  const phone = await world.phone()
  await phone.startAnew()
  await phone.tapTab('工具箱')
  await phone.see('指南针')
  install(newerBuild())
  await phone.page.waitForFunction(() => performance.now() > 10_000)
  await phone.tap('指南针')
  // Only a page loaded anew has scripts from there. The reload uses up the first tap, hence the
  // second one below.
  await phone.page.waitForFunction(() => [...document.scripts].some(({ src }) => src.includes('/new/')))
  await phone.see('指南针')
  await phone.tap('指南针')
  await phone.see('不支持指南针')
  expect(phone.errors).toEqual([])
})

/*
 * Checks that the app recovers when what the browser keeps of it is damaged, cleared or replaced
 * by a notice. The tests share a temporary folder with a copy of the built app, which the test
 * world is given, and a browser profile for each damaged phone.
 */
import { cpSync, mkdtempSync, readdirSync, readFileSync, rmSync, truncateSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { builtApp, testWorld } from './world'

const folder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
const appFolder = join(folder, 'app')
// A copy, because the last test overwrites the start page.
cpSync(builtApp, appFolder, { recursive: true })
// What comes first ends last: by then no browser writes there any more.
afterAll(() => rmSync(folder, { recursive: true, force: true }))
const world = testWorld(appFolder)

/** As on a phone that lost its power while it wrote them: some were never written, others have holes. */
const damages = {
  lists: { files: /\/index$/, spoil: (file: string) => truncateSync(file) },
  'files themselves': {
    files: /_0$/,
    // The length stays as it was, only a tenth turns to zeros: of 1000 bytes, those from 400 to
    // 499. A file of three bytes stays whole, as both bounds round down to 1.
    spoil(file: string) {
      const bytes = readFileSync(file)
      writeFileSync(file, bytes.fill(0, Math.floor(0.4 * bytes.length), Math.floor(0.5 * bytes.length)))
    },
  },
}

test.each(Object.entries(damages))(
  'a phone on which the %s were damaged opens the app, and keeps it anew',
  async (what, { files, spoil }) => {
    const profile = mkdtempSync(join(folder, 'phone-'))
    const before = await world.keptPhone(profile)
    await before.startAnew()
    await before.filesKept()
    // The browser must be closed before its files are changed, and before the same profile is
    // opened again.
    await before.page.context().close()
    const cacheFolder = join(profile, 'Default/Service Worker/CacheStorage')
    const damaged = readdirSync(cacheFolder, { recursive: true, encoding: 'utf8' }).filter(name =>
      files.test(name),
    )
    for (const name of damaged) spoil(join(cacheFolder, name))
    // Without this the test could pass although nothing was damaged.
    expect(damaged.length).toBeGreaterThan(1)

    const phone = await world.keptPhone(profile)
    await phone.open()
    await phone.filesKept()
    const isMapKept = () => caches.match('/tiles/satellite/5/26/12.jpg').then(Boolean)
    // Single tiles come anew when they are seen.
    if (what === 'lists')
      await expect.poll(() => phone.page.evaluate(isMapKept).catch(() => false)).toBe(true)
    await phone.network(false)
    await phone.open()
    await phone.see('地图')
    await phone.tapTab('工具箱')
    await phone.see('实时天气')
    expect([...before.errors, ...phone.errors]).toEqual([])
  },
)

test('a notice that the server is away is never kept as the app, and what the browser has cleared is fetched again', async () => {
  const startPage = join(appFolder, 'index.html')
  const page = readFileSync(startPage)
  // The compressed copies would still hold the real page after the plain one is overwritten.
  for (const ending of ['.br', '.gz']) rmSync(startPage + ending, { force: true })
  const phone = await world.phone()
  await phone.open()
  writeFileSync(startPage, '<h1>维护中</h1>')
  // Listening starts before the agreement, as the worker may appear at once.
  const tried = phone.page.context().waitForEvent('serviceworker')
  await phone.agree()
  await tried
  const isWorking = () => phone.page.evaluate(() => navigator.serviceWorker.getRegistration().then(Boolean))
  await expect.poll(isWorking).toBe(false)

  // The real page must be back before the next start, or the notice would be fetched again.
  writeFileSync(startPage, page)
  await phone.open()
  await phone.filesKept()
  await phone.page.evaluate(async () => {
    for (const name of await caches.keys()) await caches.delete(name)
  })
  await phone.open()
  await phone.filesKept()
  // With the notice in place once more, seeing the app proves that the start page comes from what
  // was kept.
  writeFileSync(startPage, '<h1>维护中</h1>')
  await phone.open()
  await phone.see('地图')
  await phone.network(false)
  await phone.open()
  await phone.see('地图')
  expect(phone.errors).toEqual([])
})

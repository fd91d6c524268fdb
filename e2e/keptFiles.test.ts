import { mkdtempSync, readdirSync, rmSync, truncateSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { testWorld } from './world'

const profile = mkdtempSync(join(tmpdir(), 'ostrelle-'))
const world = testWorld()
afterAll(() => rmSync(profile, { recursive: true, force: true }))

/** As on a phone that lost its power while it wrote them. */
function damageCaches() {
  const folder = join(profile, 'Default/Service Worker/CacheStorage')
  const damaged = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter(name =>
    /\/index$/.test(name),
  )
  for (const name of damaged) truncateSync(join(folder, name))
  return damaged.length
}

test('a phone whose kept files were damaged opens the app, and keeps app and map anew', async () => {
  const before = await world.keptPhone(profile)
  await before.startAnew()
  await before.filesKept()
  await before.page.context().close()
  expect(damageCaches()).toBeGreaterThan(1)

  const phone = await world.keptPhone(profile)
  await phone.open()
  await phone.filesKept()
  const isMapKept = () => caches.match('/tiles/satellite/5/26/12.jpg').then(Boolean)
  await expect.poll(() => phone.page.evaluate(isMapKept).catch(() => false)).toBe(true)
  await phone.network(false)
  await phone.open()
  await phone.see('地图')
  await phone.tapTab('工具箱')
  await phone.see('实时天气')
  expect([...before.errors, ...phone.errors]).toEqual([])
})

import { mkdtemp, readlink, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import type { Phone } from './phone'
import { testWorld } from './world'

const world = testWorld()

async function startRecording(phone: Phone) {
  await phone.tapTab('工具箱')
  await phone.tap('轨迹记录')
  await phone.tap('开始记录')
  await phone.see('录制中')
}

/** What the panel says, in metres; from a kilometre on it rounds to tens. */
async function recordedMetres(phone: Phone) {
  const text = (await phone.page.getByLabel('轨迹记录').locator('strong').textContent()) ?? ''
  return Number.parseFloat(text) * (text.endsWith('km') ? 1000 : 1)
}

test('a track is recorded, paused and ended, and outlives its page and the login', async () => {
  const phone = await world.phone()
  await phone.startSignedIn('13800000001')
  await startRecording(phone)
  await phone.see('锁屏可能中断')
  let position = await phone.run(5)
  world.endLogins()
  // The login page opens at the next question to the server, whoever asks it.
  await Promise.any([phone.tapTab('我的'), phone.see('先去逛逛')])
  await phone.see('先去逛逛')
  position = await phone.run(5, position)
  await phone.back()
  await phone.tapTab('地图')
  expect(await recordedMetres(phone)).toBeGreaterThan(35)

  await phone.page.getByRole('button', { name: '暂停' }).dblclick()
  await phone.see('暂停中')
  await phone.run(3, position)
  const paused = await recordedMetres(phone)
  await phone.hold('长按结束', 800)
  await phone.see('暂停中')
  expect(await recordedMetres(phone)).toBe(paused)
  await phone.hold('长按结束', 1300)
  await phone.see('当前时刻')
  expect(phone.errors).toEqual([])
})

test('without a position nothing starts, and the user hears why', async () => {
  const phone = await world.phone({ position: null })
  await phone.startAnew()
  await phone.tapTab('工具箱')
  await phone.tap('轨迹记录')
  await phone.tap('开始记录')
  await phone.see('浏览器未允许定位')
  await phone.see('待开始')
})

/** A longer run finds rarer moments: `RECORDING_KILLS=40`. */
const kills = Number(process.env.RECORDING_KILLS ?? 3)

test(`a track goes on by itself after the browser was killed, ${kills} times`, {
  timeout: 60_000 + kills * 40_000,
}, async () => {
  const folder = await mkdtemp(join(tmpdir(), 'ostrelle-phone-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true, maxRetries: 5 }))
  let phone = await world.keptPhone(folder)
  await phone.startAnew()
  await startRecording(phone)
  let position: Awaited<ReturnType<Phone['run']>> | undefined
  for (let kill = 0; kill < kills; kill++) {
    position = await phone.run(6, position)
    // Each time at another moment between two positions.
    await phone.page.waitForTimeout(Math.random() * 1000)
    const before = await recordedMetres(phone)
    await killBrowser(folder)
    phone = await world.keptPhone(folder, { position })
    await phone.open()
    await phone.see('录制中')
    const lastFix = before < 1000 ? 10 : 20
    expect(await recordedMetres(phone)).toBeGreaterThanOrEqual(before - lastFix)
    expect(before).toBeGreaterThan(20 * (kill + 1))
  }
})

test('only one window records, and another goes on when that one is closed', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  const other = await phone.openInNewTab()
  await startRecording(phone)
  await phone.run(5)
  await other.tapTab('工具箱')
  await other.tap('轨迹记录')
  await other.tap('开始记录')
  await other.see('另一个窗口正在记录轨迹')
  await phone.page.close()
  await other.see('录制中')
  expect(await recordedMetres(other)).toBeGreaterThan(15)
  expect(other.errors).toEqual([])
})

/** By force, with all of its processes: they are a group of their own. */
async function killBrowser(folder: string) {
  const owner = await readlink(join(folder, 'SingletonLock'))
  process.kill(-Number(owner.split('-').at(-1)), 'SIGKILL')
}

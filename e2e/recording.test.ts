import { mkdtemp, readlink, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { Dice } from '../server/world/dice'
import type { Phone } from './phone'
import { testWorld } from './world'

const world = testWorld()

type Place = Awaited<ReturnType<Phone['run']>>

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

/** Runs until the track has grown by so many metres. Gives where the phone is then, and what the panel has said. */
async function run(phone: Phone, metres: number, position?: Place) {
  const said = [await recordedMetres(phone)]
  const enough = said[0]! + metres
  while (said.at(-1)! < enough) {
    position = await phone.run(1, position)
    said.push(await recordedMetres(phone))
  }
  return { position, said }
}

/** What the phone has surely stored: the panel shows the newest fix before that. */
const stored = (said: number[]) => said.findLast(metres => metres !== said.at(-1))!

test('a track is recorded, paused and ended, and outlives its page and the login', async () => {
  const phone = await world.phone()
  await phone.startSignedIn('13800000001')
  await startRecording(phone)
  await phone.see('锁屏可能中断')
  const { position } = await run(phone, 20)
  world.endLogins()
  // The login page opens at the next question to the server, whoever asks it.
  await Promise.any([phone.tapTab('我的'), phone.see('先去逛逛')])
  await phone.see('先去逛逛')
  const later = await run(phone, 20, position)
  await phone.back()
  await phone.tapTab('地图')

  await phone.tapQuickly('暂停', 2)
  await phone.see('暂停中')
  await phone.run(3, later.position)
  const paused = await recordedMetres(phone)
  await phone.hold('长按结束', '继续按住')
  await phone.see('暂停中')
  expect(await recordedMetres(phone)).toBe(paused)
  await phone.hold('长按结束', '当前时刻')
  expect(phone.errors).toEqual([])
})

test('without a position nothing starts, and the user hears why', async () => {
  const phone = await world.phone({ position: null })
  await phone.startAnew()
  await phone.tapTab('工具箱')
  await phone.tap('轨迹记录')
  await phone.tap('开始记录')
  await phone.see('允许使用位置')
  await phone.see('待开始')
})

/** `RECORDING_KILLS=40` finds rarer moments, `SEED=17` meets those of an earlier run again. */
const kills = Number(process.env.RECORDING_KILLS ?? 3)
const seed = Number(process.env.SEED ?? Math.floor(Math.random() * 1e6))

test(`a track goes on by itself after the browser was killed, ${kills} times (seed ${seed})`, {
  timeout: 60_000 + kills * 40_000,
}, async () => {
  const folder = await mkdtemp(join(tmpdir(), 'ostrelle-phone-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true, maxRetries: 5 }))
  let phone = await world.keptPhone(folder)
  await phone.startAnew()
  await startRecording(phone)
  const dice = new Dice(seed)
  let position: Place | undefined
  for (let kill = 0; kill < kills; kill++) {
    const way = await run(phone, 20, position)
    position = way.position
    // Each time at another moment between two positions.
    await phone.page.waitForTimeout(dice.between(0, 1000))
    const said = [...way.said, await recordedMetres(phone)]
    await killBrowser(folder)
    phone = await world.keptPhone(folder, { position })
    await phone.open()
    await phone.see('录制中')
    expect(await recordedMetres(phone)).toBeGreaterThanOrEqual(stored(said))
  }
})

test('the window that was opened last has the app, and the recording goes on there', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await startRecording(phone)
  const { said, position } = await run(phone, 20)
  const other = await phone.openInNewTab()
  await other.see('录制中')
  await phone.see('Ostrelle已在另一个窗口打开')
  const later = await run(other, 20, position)
  expect(later.said[0]).toBeGreaterThanOrEqual(stored(said))
  await phone.tap('在这里继续')
  await phone.see('录制中')
  await other.see('在这里继续')
  expect(await recordedMetres(phone)).toBeGreaterThanOrEqual(stored(later.said))
  expect([...phone.errors, ...other.errors]).toEqual([])
})

/** By force, with all of its processes: they are a group of their own. */
async function killBrowser(folder: string) {
  const owner = await readlink(join(folder, 'SingletonLock'))
  process.kill(-Number(owner.split('-').at(-1)), 'SIGKILL')
}

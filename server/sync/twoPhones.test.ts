import { createCanvas } from '@napi-rs/canvas'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startTestServer } from '../testing'
import { History } from './History'
import { connectTo, newPhone, type SimulatedPhone } from './SimulatedPhone'

vi.mock('../../src/net/usageLog', () => ({ reportRetentionEvent: () => {} }))
vi.mock('../../src/platform/log', () => ({
  logDebug() {},
  logInfo() {},
  logWarning() {},
  logError() {},
}))
vi.mock('../../src/net/sendForm', () => ({
  async sendForm(url: string, body: FormData) {
    const answer = await fetch(url, { method: 'POST', body })
    return { status: answer.status, body: await answer.json() }
  },
}))

const server = await startTestServer({ sampleWorld: false })
afterAll(() => server.close())

let a: SimulatedPhone
let b: SimulatedPhone
beforeAll(async () => {
  connectTo(server)
  a = await newPhone(server)
  b = await newPhone(server)
})

let people = 0
const newUser = () => server.users.arrive('phone', String(13900000000 + people++)).user.id

const marker = (phone: SimulatedPhone, id: string, changes = {}) => {
  const { syncMeta: _, ...blank } = phone.readMapObject({ id })!
  return { ...blank, ...phone.placedAt({ type: 'Point', coordinates: [118.1, 24.5] }), ...changes }
}

test('what one phone makes appears on the other', async () => {
  const user = newUser()
  await a.signIn(user)
  await b.signIn(user)
  await a.addMapObject(marker(a, 'm', { title: 'rock' }))
  expect(await a.backup()).toBe('同步成功')
  expect(await b.pull()).toBe('下拉成功')
  expect(b.mapObjects.items).toMatchObject([{ id: 'm', title: 'rock', syncMeta: { syncState: 'synced' } }])
  await b.saveWithPendingUpsert('m', { title: 'pier' })
  await a.moveMapObject('m', 'f')
  expect(await b.backup()).toBe('同步成功')
  expect(await a.backup()).toBe('同步成功')
  await b.pull()
  for (const phone of [a, b]) expect(phone.mapObjects.items).toMatchObject([{ title: 'pier', folderId: 'f' }])
})

const photo = new Blob([new Uint8Array(createCanvas(2, 2).toBuffer('image/jpeg'))])

/** `HISTORIES=10000` plays so many, `SEED=17` that one alone. */
const { HISTORIES = '200', SEED } = process.env
const seeds = SEED ? [Number(SEED)] : Array.from({ length: Number(HISTORIES) }, (_, seed) => seed + 1)

test('whatever happens to two phones and their backups, both end with the same, and nothing is lost', {
  timeout: 60_000 + seeds.length * 1000,
}, async () => {
  for (const seed of seeds) {
    const history = new History(seed, { server, phones: [a, b], photo, newUser })
    try {
      await history.play()
    } catch (error) {
      console.error(`SEED=${seed} repeats this:\n${history.story.join('\n')}`)
      throw error
    }
  }
})

import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { createCanvas } from '@napi-rs/canvas'
import { afterAll, afterEach, expect, test, vi } from 'vitest'
import { DrawingOffice } from '../drawing/DrawingOffice'
import { drawPhoto } from '../samples/album/drawPhoto'
import { drawAvatar } from '../samples/avatars'
import { drawCatch } from '../samples/catches/drawCatch'
import { fishLooks } from '../world/fish/pictures/fishLooks'
import { recogniseFish } from './recognise'
import { learntNetwork } from './recognition/learnt'

const office = new DrawingOffice()
afterAll(office.close)
afterEach(() => vi.unstubAllEnvs())

const nameOf = (photo: Uint8Array) =>
  recogniseFish(Buffer.from(photo), office).then(
    ([first]) => first!.fishId,
    (error: Error) => error.message,
  )
const unknown = '没有认出是什么鱼，请换张照片再试。虾、蟹和贝类还不能识别'

test('names the fish of photos whose grounds and lights it was never taught, and rather none than a wrong one', async () => {
  const ids = Object.keys(fishLooks)
  expect(learntNetwork().ids, 'run scripts/fish/trainFish.ts').toEqual(ids)
  const named = await Promise.all(
    ids.map(async (id, number) => ({ id, name: await nameOf(drawCatch(id, 700 + number)) })),
  )
  const share = (test: (each: (typeof named)[number]) => boolean) => named.filter(test).length / named.length
  expect(share(({ id, name }) => name === id)).toBeGreaterThan(0.85)
  expect(share(({ id, name }) => name !== id && name !== unknown)).toBeLessThan(0.02)
})

test('refuses what is no fish, and what is no picture', async () => {
  const views = [3, 7, 11, 15, 19].map(number => drawPhoto(number, 1_700_000_000))
  const strangers = [...views, drawAvatar(1), drawAvatar(3), createCanvas(90, 60).toBuffer('image/jpeg')]
  const answers = await Promise.all(strangers.map(nameOf))
  expect(new Set(answers)).toEqual(new Set([unknown]))
  expect(await nameOf(Buffer.from('no picture'))).toBe('只能上传图片文件')
})

test('a service that the settings name answers instead, and its failure is told', async () => {
  let answer = ''
  const says = (...matches: [scientificName: string, score: unknown][]) => {
    answer = JSON.stringify(matches.map(([scientificName, score]) => ({ scientificName, score })))
  }
  const asked: (string | undefined)[] = []
  const service = createServer((request, reply) => {
    asked.push(request.headers.authorization, request.headers['content-type'])
    reply.end(answer)
  })
  await new Promise<void>(done => service.listen(0, done))
  vi.stubEnv('FISH_SERVICE', `http://localhost:${(service.address() as AddressInfo).port}/`)
  vi.stubEnv('FISH_SERVICE_KEY', 'secret')
  says(['pagrus major', '0.8'], ['Nemo nemo', 0.3], ['Cyprinus carpio', 0.04], ['Takifugu niphobles', 0.04])
  expect(await recogniseFish(Buffer.from('photo'), office)).toEqual([{ fishId: '306', score: 0.8 }])
  expect(asked).toEqual(['Bearer secret', 'image/jpeg'])

  // The likeliest is a fish that the app doesn't know: the next one would be a wrong name.
  says(['Nemo nemo', 0.9], ['Pagrus major', 0.8])
  expect(await nameOf(Buffer.from('photo'))).toBe(unknown)
  says(['Thamnaconus modestus', 0.6], ['Takifugu niphobles', 0.3])
  expect(await nameOf(Buffer.from('photo'))).toMatch('可能是河鲀。河鲀有剧毒')
  says(['Hucho taimen', 0.5])
  expect(await nameOf(Buffer.from('photo'))).toMatch('请立即放流')
  // Another photo would mean to touch it again; but a harmless fish that looks like it keeps its name.
  says(['Inimicus japonicus', 0.6], ['Sebastiscus marmoratus', 0.3])
  expect(await nameOf(Buffer.from('photo'))).toMatch('不要用手碰')
  says(['Sebastiscus marmoratus', 0.6], ['Inimicus japonicus', 0.3])
  expect(await nameOf(Buffer.from('photo'))).toBe('304')

  answer = 'out of order'
  expect(await nameOf(Buffer.from('photo'))).toBe('识鱼服务暂时不可用，请稍后重试')
  service.close()
})

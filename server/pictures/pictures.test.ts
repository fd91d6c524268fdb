import { createCanvas } from '@napi-rs/canvas'
import { imageSize } from 'image-size'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer } from '../testing'

let clock = Date.parse('2026-06-01T08:00:00+08:00')
let server: Awaited<ReturnType<typeof startTestServer>>
beforeAll(async () => {
  server = await startTestServer({ now: () => clock })
})
afterAll(() => server.close())

const photo = createCanvas(900, 600).toBuffer('image/jpeg')

async function pass() {
  return (await server.guest.get('/v1/getUpToken/users', { fileName: 'test' })).data
}

function upload({ authorization, policy }: { authorization: string; policy: string }, file: Uint8Array) {
  const form = new FormData()
  form.append('authorization', authorization)
  form.append('policy', policy)
  form.append('file', new Blob([new Uint8Array(file)]), '../x.jpg')
  return server.app.inject({ method: 'POST', url: '/upload', payload: form })
}

test('a picture is kept without its position, and given in the sizes that the app asks for', async () => {
  const exif = Buffer.from('ffe1001045786966000047505320323420', 'hex')
  const tagged = Buffer.concat([photo.subarray(0, 2), exif, Buffer.alloc(1), photo.subarray(2)])
  const stored = await upload(await pass(), tagged)
  const { url } = stored.json()
  expect(url).toMatch(/^\/files\/[0-9a-f]{24}\.jpg$/)
  const sizes = {
    '': [900, 600],
    '?x-oss-process=style/x200': [300, 200],
    '?x-oss-process=style/x500': [750, 500],
    '!/both/200x200': [200, 200],
    '!p200': [300, 200],
  }
  for (const [style, [width, height]] of Object.entries(sizes)) {
    const { rawPayload } = await server.app.inject(url + style)
    expect(imageSize(rawPayload), style).toMatchObject({ width, height, type: 'jpg' })
    expect(rawPayload.includes('GPS')).toBe(false)
  }
})

test('a used, old or foreign pass and a file that is no picture are refused', async () => {
  const used = await pass()
  expect((await upload(used, photo)).statusCode).toBe(200)
  expect((await upload(used, photo)).statusCode).toBe(403)
  expect((await upload({ ...(await pass()), policy: used.policy.slice(1) }, photo)).statusCode).toBe(403)
  const text = await upload(await pass(), Buffer.from('<svg onload="alert(1)"/>'))
  expect([text.statusCode, text.json().msg]).toEqual([415, '只能上传图片文件'])
  expect((await upload(await pass(), photo.subarray(0, 300))).statusCode).toBe(415)
  const old = await pass()
  clock += 6 * 60_000
  expect((await upload(old, photo)).statusCode).toBe(403)
})

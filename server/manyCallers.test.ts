/*
 * Checks that the costly requests of some don't hold up the others. While such work runs, a guest
 * asks a cheap question again and again, and the middle one of the waits has to stay below 200 ms.
 * A second test sends what is too large and expects a refusal.
 */
import { createCanvas } from '@napi-rs/canvas'
import { afterAll, expect, test } from 'vitest'
import { startTestServer } from './server.testing'

const server = await startTestServer()
afterAll(() => server.close())

const hour = Math.floor(Date.now() / 3_600_000)

/**
 * Takes two steps, as an upload needs the authorization and policy that getUpToken gives out.
 * Returns the HTTP status.
 */
async function upload(file: Uint8Array) {
  const { data } = await server.guest.get('/v1/getUpToken/users', { fileName: 'test' })
  const form = new FormData()
  form.append('authorization', data.authorization)
  form.append('policy', data.policy)
  form.append('file', new Blob([new Uint8Array(file)]), 'x')
  return (await server.app.inject({ method: 'POST', url: '/upload', payload: form })).statusCode
}

/** Small files that take much memory once decoded; the second is a single pixel that claims to be so large. */
const large = createCanvas(5000, 5000).toBuffer('image/jpeg')
const tooLarge = createCanvas(1, 1).toBuffer('image/png')
tooLarge.writeUInt32BE(10_900, 16)
tooLarge.writeUInt32BE(5000, 20)

const costly: Record<string, () => Promise<unknown>> = {
  'large photos': () => Promise.all(Array.from({ length: 3 }, () => upload(large))),
  'a dozen cloud pictures': () =>
    Promise.all(Array.from({ length: 12 }, (_, i) => server.app.inject(`/cloud-map/hours/${hour + i}.webp`))),
  'a search for thousands of words': () =>
    server.guest.post('/v1/water/searchKeyword', { keyword: '海 '.repeat(15_000) }),
}

test.each(Object.entries(costly))('others get their answers during %s', async (_, start) => {
  let busy = true
  // Also runs when the work fails, so the loop below ends in either case.
  const work = start().finally(() => {
    busy = false
  })
  const waits: number[] = []
  while (busy) {
    const asked = performance.now()
    await server.guest.get('/v1/ipCoordinate')
    waits.push(performance.now() - asked)
    await new Promise(done => setTimeout(done, 10))
  }
  // Makes the test fail if the work itself did.
  await work
  // The middle one, as this machine may have other things to do.
  expect(waits.sort((a, b) => a - b)[Math.floor(waits.length / 2)]).toBeLessThan(200)
})

test('what would cost too much is refused before it does', async () => {
  expect(await upload(tooLarge)).toBe(413)
  const answer = await server.guest.post('/v1/users/appLog', { action: 'x'.repeat(100_000), title: 'x' })
  expect(answer).toEqual({ code: 500, msg: '内容太大，无法提交', data: null })
})

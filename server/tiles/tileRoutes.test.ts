import { loadImage } from '@napi-rs/canvas'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer } from '../testing'

let server: Awaited<ReturnType<typeof startTestServer>>
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.close())

test.each([
  ['/tiles/satellite/12/3391/1751.jpg', 'image/jpeg'],
  ['/tiles/standard-wgs84/5/26/13.png', 'image/png'],
  ['/tiles/roads/18/217071/112080.png', 'image/png'],
])('%s is a picture', { timeout: 60_000 }, async (url, type) => {
  const answer = await server.app.inject({ url })
  expect(answer.headers['content-type']).toBe(type)
  expect((await loadImage(answer.rawPayload)).width).toBe(512)
})

test.each([
  '/tiles/satellite/2/1/1.jpg',
  '/tiles/satellite/5/32/1.jpg',
  '/tiles/other/5/1/1.jpg',
  '/tiles/roads/5/1/..%2f1.png',
])('%s does not exist', async url => {
  expect((await server.app.inject({ url })).statusCode).toBe(404)
})

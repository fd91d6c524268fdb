/*
 * Checks the tile addresses against a test server: which ones answer with a WebP picture, which
 * with 404, how two sea tiles differ, and what closing does to requests still open. One server
 * serves the tests that use `inject`, which needs no port; the last test starts its own because it
 * has to close it.
 */
import type { Server } from 'node:net'
import { createCanvas, loadImage } from '@napi-rs/canvas'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startTestServer } from '../server.testing'

let server: Awaited<ReturnType<typeof startTestServer>>
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.close())

test.each([
  '/tiles/satellite/12/3391/1751.jpg',
  '/tiles/standard-wgs84/5/26/13.png',
  '/tiles/roads/18/217071/112080.png',
  '/tiles/coasts/6/52/27.png',
])('%s is a picture', { timeout: 60_000 }, async url => {
  const answer = await server.app.inject({ url })
  expect(answer.headers['content-type']).toBe('image/webp')
  expect((await loadImage(answer.rawPayload)).width).toBe(512)
})

// In turn: a zoom below 3, a column past the last one of zoom 5 (0 to 31), an unknown kind, and a
// file that decodes to `../1.png` and so isn't digits with an ending.
test.each([
  '/tiles/satellite/2/1/1.jpg',
  '/tiles/satellite/5/32/1.jpg',
  '/tiles/other/5/1/1.jpg',
  '/tiles/roads/5/1/..%2f1.png',
])('%s does not exist', async url => {
  expect((await server.app.inject({ url })).statusCode).toBe(404)
})

test('where small islands are unknown, the open sea says so', async () => {
  /** Of the darkest pixel in the middle of a tile, its red: letters have less than any sea. */
  const darkestOf = async (tile: string) => {
    const { rawPayload } = await server.app.inject({ url: `/tiles/standard-wgs84/${tile}.png` })
    const pen = createCanvas(512, 512).getContext('2d')
    pen.drawImage(await loadImage(rawPayload), 0, 0)
    // Four bytes to a pixel, red first, so the indices 0, 4, 8 and so on are the reds.
    return Math.min(...pen.getImageData(150, 240, 200, 20).data.filter((_, at) => at % 4 === 0))
  }
  const [abroad, atHome] = await Promise.all(['12/3415/1910', '12/3430/1750'].map(darkestOf))
  expect(abroad).toBeLessThan(100)
  expect(atHome).toBeGreaterThan(130)
})

test('the server ends at once while phones wait for tiles', async () => {
  const { app } = await startTestServer()
  const address = await app.listen({ port: 0, host: '127.0.0.1' })
  const asked = [1, 2, 3].map(x => fetch(`${address}/tiles/satellite/5/${x}/13.jpg`).catch(() => 'cut off'))
  // Closing before all three are connected would not show what happens to waiting requests.
  await vi.waitFor(async () => expect(await connectionsOf(app.server)).toBe(3))
  await app.close()
  expect(await Promise.all(asked)).toEqual(['cut off', 'cut off', 'cut off'])
})

const connectionsOf = (server: Server) =>
  new Promise<number>((done, failed) =>
    server.getConnections((error, count) => (error ? failed(error) : done(count))),
  )

/*
 * Asks a test server, whose clock stands still, for the files and hourly pictures behind the cloud
 * map, first with made-up weather and then with a weather service set.
 */
import { loadImage } from '@napi-rs/canvas'
import { expect, test } from 'vitest'
import { startTestServer } from '../server.testing'

const now = Date.parse('2026-12-31T14:20:00+08:00')
const hour = Math.floor(now / 3_600_000)

test('the cloud map’s page has its script, its library and a picture of each hour that it offers', async () => {
  const { app, close } = await startTestServer({ now: () => now })
  const status = async (url: string) => (await app.inject({ url })).statusCode
  expect((await app.inject({ url: '/cloud-map/?velmar=true' })).body).toContain('气象云图')
  expect(await status('/cloud-map/cloudMap.js')).toBe(200)
  expect(await status('/cloud-map/maplibre-gl.mjs')).toBe(200)

  const picture = await app.inject({ url: `/cloud-map/hours/${hour + 24}.webp` })
  expect((await loadImage(picture.rawPayload)).width).toBeGreaterThan(100)
  // Only whole hours within 48 of now are drawn: 1000 hours ahead, 0 and -1 lie too far away, "x"
  // becomes NaN, and 1.5 isn't whole.
  for (const odd of [hour + 1000, 0, 'x', '-1', '1.5']) {
    expect(await status(`/cloud-map/hours/${odd}.webp`)).toBe(404)
  }
  await close()
})

test('beside real weather there are no made-up clouds', async () => {
  const { app, close } = await startTestServer({ now: () => now, weather: { address: 'http://localhost:1' } })
  expect((await app.inject({ url: '/cloud-map/ground.json' })).json()).toMatchObject({ hasClouds: false })
  expect((await app.inject({ url: `/cloud-map/hours/${hour}.webp` })).statusCode).toBe(404)
  await close()
})

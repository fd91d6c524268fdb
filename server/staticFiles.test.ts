/*
 * Asks a running test server for pages and built files, with a throwaway folder in place of the
 * built app. The folder has to be filled before the server starts, and it goes away only after the
 * server has closed. The tests share both, and the last one deletes a file for good.
 */
import fs, { createReadStream, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { startTestServer } from './server.testing'

const appFolder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
mkdirSync(join(appFolder, 'assets'))
// The ".br" file holds plain text too, which is enough as only status and headers of built files
// are looked at.
for (const name of ['index.html', 'assets/page.js', 'assets/page.js.br']) {
  writeFileSync(join(appFolder, name), 'built')
}
const server = await startTestServer({ appFolder, sampleWorld: false })
afterAll(async () => {
  await server.close()
  rmSync(appFolder, { recursive: true })
})

test('every page address is there, also for who asks only that', async () => {
  for (const method of ['GET', 'HEAD'] as const) {
    const statusOf = async (url: string) => (await server.app.inject({ method, url })).statusCode
    expect([await statusOf('/'), await statusOf('/settings'), await statusOf('/none.js')]).toEqual([
      200, 200, 404,
    ])
  }
})

test('our own pages have folders of their own beside the app’s', async () => {
  for (const url of ['/claim/', '/report', '/xieyi.html'])
    expect((await server.app.inject(url)).body).toContain('<title>')
})

test('a built file that an update takes away while it is asked for is missing, and no browser keeps that', async () => {
  const ask = () => server.app.inject({ url: '/assets/page.js', headers: { 'accept-encoding': 'br' } })
  expect((await ask()).headers).toMatchObject({
    'cache-control': expect.stringContaining('immutable'),
    'content-encoding': 'br',
  })

  // The file is found first and vanishes just before it is opened. The spy sits on the default
  // export, so the function imported by name still is the real one and fails on the missing path.
  vi.spyOn(fs, 'createReadStream').mockImplementationOnce((path, options) => {
    rmSync(path)
    return createReadStream(path, options)
  })
  const { statusCode, headers } = await ask()
  expect(statusCode).toBe(404)
  expect(headers).not.toHaveProperty('cache-control')
  expect(headers).not.toHaveProperty('content-encoding')
})

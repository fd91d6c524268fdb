import fs, { createReadStream, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { startTestServer } from './testing'

test('a built file that an update takes away while it is asked for is missing, and no browser keeps that', async () => {
  const appFolder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
  mkdirSync(join(appFolder, 'assets'))
  for (const name of ['page.js', 'page.js.br']) writeFileSync(join(appFolder, 'assets', name), 'built')
  const server = await startTestServer({ appFolder, sampleWorld: false })
  const ask = () => server.app.inject({ url: '/assets/page.js', headers: { 'accept-encoding': 'br' } })
  expect((await ask()).headers).toMatchObject({
    'cache-control': expect.stringContaining('immutable'),
    'content-encoding': 'br',
  })

  vi.spyOn(fs, 'createReadStream').mockImplementationOnce((path, options) => {
    rmSync(path)
    return createReadStream(path, options)
  })
  const { statusCode, headers } = await ask()
  expect(statusCode).toBe(404)
  expect(headers).not.toHaveProperty('cache-control')
  expect(headers).not.toHaveProperty('content-encoding')
  await server.close()
  rmSync(appFolder, { recursive: true })
})

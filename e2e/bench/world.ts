/*
 * Builds the bare pages into a temporary folder and serves them from the same origin as the built
 * app, with a browser context set up for a phone. Requests pass two hooks before they reach the
 * app: one answers tiles drawn earlier from memory, the other gives the answers that a caller has
 * put into `answers.instead`. The caller has to call `close` at the end, also after a failure, or
 * browser, server and folder stay.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import serveStatic from '@fastify/static'
import { chromium } from 'playwright-core'
import { build } from 'vite'
import { findChromium } from '../../scripts/chromium'
import { buildApp } from '../../server/app'
import { phoneOptions } from '../phones'
import { bearNames } from './openPhone'

const here = fileURLToPath(new URL('.', import.meta.url))
const builtApp = process.env.APP ?? fileURLToPath(new URL('../../dist', import.meta.url))

/** The built app, the bare page beside it on the same server, and one browser for both. */
export async function openWorld() {
  const bareFolder = mkdtempSync(join(tmpdir(), 'bare-map-'))
  await build({
    root: here,
    configFile: false,
    base: '/bare/',
    logLevel: 'warn',
    build: {
      outDir: bareFolder,
      emptyOutDir: true,
      chunkSizeWarningLimit: 2000,
      target: 'es2022',
      rolldownOptions: { input: [join(here, 'bare.html'), join(here, 'records.html')] },
    },
  })
  const { app } = await buildApp({ sampleWorld: true, appFolder: builtApp })
  /** Nobody measures here how long the server draws. */
  const tiles = new Map<string, unknown>()
  // A reply sent in this hook ends the request, so the server doesn't draw the tile again. The key
  // is the whole address, query included.
  app.addHook('onRequest', async ({ url }, reply) => {
    if (tiles.has(url)) await reply.type('image/webp').send(tiles.get(url))
  })
  app.addHook('onSend', async ({ url }, _, tile) => {
    // Only addresses with a digit after the tile set's name are kept, such as `/tiles/name/13/`.
    if (/^\/tiles\/[\w-]+\/\d/.test(url)) tiles.set(url, tile)
  })
  /** Answers that take the place of the sample world's, by a part of the call's address. */
  const answers: { instead: Record<string, string> } = { instead: {} }
  app.addHook('onRequest', async (request, reply) => {
    // Looked up anew at each request, so a caller can replace `instead` while the server runs.
    // Where several parts fit, the first one put in wins.
    const part = Object.keys(answers.instead).find(each => request.url.includes(each))
    if (part) await reply.type('application/json').send(answers.instead[part])
  })
  // A reply can be given `sendFile` only once, so this second folder goes without.
  await app.register(serveStatic, { root: bareFolder, prefix: '/bare/', decorateReply: false })
  // Port 0 lets the system choose a free one; the address tells which.
  const address = await app.listen({ port: 0, host: '127.0.0.1' })
  const browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-first-run'] })
  const context = await browser.newContext(phoneOptions({ sharp: true }))
  await bearNames(context)
  const close = async () => {
    await browser.close()
    await app.close()
    rmSync(bareFolder, { recursive: true, force: true })
  }
  return { address, context, answers, close }
}

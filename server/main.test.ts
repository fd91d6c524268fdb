/*
 * Starts the server twice in a row on one port and one data folder, and ends each with SIGTERM.
 * The signal goes to npm, so the second start succeeds only if the first server has ended too and
 * let go of the port.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'

/**
 * Port 0 makes the system choose a free one. It is closed again before its number is returned, as
 * the server has to take it.
 */
async function freePort(): Promise<string> {
  const server = createServer().listen(0, 'localhost')
  await once(server, 'listening')
  const address = server.address()
  server.close()
  await once(server, 'close')
  return String(typeof address === 'object' && address?.port)
}

test('a signal to "npm start" ends the server, so that the next one finds its port free', async () => {
  const DATA = mkdtempSync(join(tmpdir(), 'ostrelle-'))
  const env = { ...process.env, DATA, PORT: await freePort(), SAMPLE_WORLD: 'off' }
  for (const _ of ['first', 'next']) {
    const npm = spawn('npm', ['start', '--ignore-scripts'], { env })
    // An early exit answers false, so a failed start fails the test at once instead of waiting for
    // its timeout.
    const started = new Promise<boolean>(done => {
      npm.stdout.on('data', text => String(text).includes('http://') && done(true))
      npm.on('exit', () => done(false))
    })
    expect(await started).toBe(true)
    npm.kill('SIGTERM')
    await once(npm, 'exit')
  }
  rmSync(DATA, { recursive: true })
})

/*
 * Runs the real script as a process of its own against marks written here, and judges it by its
 * exit code.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { cpSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'

const home = mkdtempSync(join(tmpdir(), 'ostrelle-'))
afterAll(() => rmSync(home, { recursive: true }))
/**
 * Two folders deep, because the script looks for the mark two levels above itself.
 */
const script = join(home, 'version/scripts/awaitUpdate.mjs')
cpSync(join(import.meta.dirname, 'awaitUpdate.mjs'), script)

/** Gives whether the server may start, once that is said. */
async function start(mark: unknown) {
  writeFileSync(join(home, 'updating'), String(mark))
  const [code] = await once(spawn('node', [script]), 'exit')
  return code === 0
}

test('a start waits for an update, but not for one that a power cut has ended', async () => {
  expect(await start('')).toBe(true)
  // Another process has the number by now.
  expect(await start(process.pid)).toBe(true)
  // The last argument does nothing but put the path that the script seeks into the process's
  // command line.
  const update = spawn('node', ['-e', 'setTimeout(() => {}, 1000)', 'server/commands/update.ts'])
  expect(await start(update.pid)).toBe(false)
  // Still null if the script had not waited for the end.
  expect(update.exitCode).toBe(0)
})

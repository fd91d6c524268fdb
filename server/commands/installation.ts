import { execFileSync } from 'node:child_process'
import {
  existsSync,
  readFileSync,
  realpathSync,
  renameSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'
import { SetupError } from '../SetupError'

/** The folder of this version, the one around it that holds all versions, and the link to the one that is in use. */
export function findInstallation() {
  const here = realpathSync(fileURLToPath(new URL('../..', import.meta.url)))
  const home = dirname(here)
  const current = join(home, 'current')
  if (!existsSync(current) || realpathSync(current) !== here)
    throw new SetupError(
      `${current} has to lead to ${here}: docs/server.md tells how each version lies there.`,
    )
  const owner = statSync(here).uid
  if (process.getuid && process.getuid() !== owner)
    throw new SetupError(`${here} belongs to another user. Run this as its owner: sudo -u '#${owner}' …`)
  return { here, home, current }
}

export function git(folder: string, ...order: string[]): string {
  try {
    return execFileSync('git', ['-C', folder, ...order], { encoding: 'utf8', stdio: 'pipe' }).trim()
  } catch (error) {
    const { stderr, message } = error as Error & { stderr?: string }
    throw new SetupError(`Git says of ${folder}: ${stderr?.trim() || message}`)
  }
}

/** In one step, so that a start finds either version. */
export function lead(current: string, version: string) {
  rmSync(`${current}.next`, { force: true })
  symlinkSync(basename(version), `${current}.next`)
  renameSync(`${current}.next`, current)
}

/** Written by a server that systemd starts again when it ends. */
const pidFile = (dataFolder: string) => join(dataFolder, 'server.pid')

export function notePid(dataFolder: string) {
  if (process.env.INVOCATION_ID) writeFileSync(pidFile(dataFolder), `${process.pid}`)
}

/** Gives whether there was one that comes again by itself. */
export async function endServer(dataFolder: string): Promise<boolean> {
  const file = pidFile(dataFolder)
  const pid = existsSync(file) ? Number(readFileSync(file, 'utf8')) : 0
  if (!isServer(pid)) return false
  process.kill(pid, 'SIGTERM')
  while (isServer(pid)) await setTimeout(200)
  return true
}

const isServer = (pid: number) => isRunning('server/main.ts', pid)

/** After a sudden end its number may belong to something else. */
export function isRunning(script: string, pid: number): boolean {
  try {
    return pid > 0 && readFileSync(`/proc/${pid}/cmdline`, 'utf8').includes(script)
  } catch {
    return false
  }
}

/** Until it is over, `scripts/awaitUpdate.mjs` lets no server start. Gives what `endServer` does. */
export async function whileStopped(home: string, dataFolder: string, work: () => void): Promise<boolean> {
  const mark = join(home, 'updating')
  writeFileSync(mark, `${process.pid}`)
  try {
    const comesAgain = await endServer(dataFolder)
    work()
    return comesAgain
  } finally {
    rmSync(mark, { force: true })
  }
}

/**
 * `npm run update`: builds the newest version in a folder of its own and goes over to it; with the name of a branch behind
 * it, to that one. `npm run update -- back` puts the version before in its place again, and the data as they were then.
 */
import '../settingsFile'
import { execFileSync } from 'node:child_process'
import { cpSync, existsSync, realpathSync, rmSync } from 'node:fs'
import { freemem } from 'node:os'
import { basename, join, resolve, sep } from 'node:path'
import { Database } from '../database'
import { endWithReason, SetupError } from '../SetupError'
import { readSettings } from '../settings'
import { formerBuild } from '../staticFiles'
import { dataInVersion } from './dataInVersion'
import { findDataFolder } from './existingDatabase'
import { freePath } from './freePath'
import { endServer, findInstallation, git, isRunning, lead, whileStopped } from './installation'
import { changesIn, changeUpdates, readUpdates, removeMade } from './madeByUpdates'
import { putBack, tellReplaced } from './putBack'

/** Bytes that a build takes. */
const memoryOfBuild = 1_000_000_000

type Place = ReturnType<typeof findInstallation>

async function update({ here, home, current }: Place, wanted?: string) {
  const dataFolder = realpathSync(findDataFolder())
  if (dataFolder.startsWith(here + sep)) throw dataInVersion(dataFolder, home)
  const { branch, newest } = findNewest(here, wanted)
  if (newest === git(here, 'rev-parse', 'HEAD')) return console.log('This is the newest version.')
  refuseChanged(here)

  const version = freePath(join(home, newest.slice(0, 10)))
  const backup = freePath(join(home, `before-${basename(version)}.db`))
  const { made, former } = readUpdates(home)
  const names = [version, backup].map(path => basename(path))
  refuseSecond(home)
  changeUpdates(home, { made: [...made, ...names], pid: process.pid })
  const goOver = () => {
    // Ctrl+C ends the step that runs, and what was made so far goes, too.
    const goOn = () => {}
    process.on('SIGINT', goOn)
    try {
      git(home, 'clone', '--quiet', '--branch', branch, git(here, 'remote', 'get-url', 'origin'), version)
      build(here, version)
      backUp(dataFolder, backup)
      changeUpdates(home, { former: { version: basename(here), backup: basename(backup) } })
      lead(current, version)
    } catch (error) {
      for (const path of [version, backup]) rmSync(path, { recursive: true, force: true })
      changeUpdates(home, { made, former })
      throw error
    } finally {
      process.off('SIGINT', goOn)
    }
  }
  let comesAgain: boolean
  if (freemem() > memoryOfBuild) {
    goOver()
    comesAgain = await endServer(dataFolder)
  } else {
    console.log(
      'There is too little memory to build while people are there: the server stops for some minutes.',
    )
    comesAgain = await whileStopped(home, dataFolder, goOver)
  }
  console.log(`${version} is in use${comesAgain ? '' : ' from the next start on'}.`)
  removeMade(home, [...names, basename(here)])
}

function findNewest(here: string, wanted?: string) {
  const told = git(here, 'ls-remote', '--heads', 'origin').matchAll(/^(\w+)\trefs\/heads\/(.+)$/gm)
  const branches = new Map([...told].map(([, commit = '', name = '']) => [name, commit]))
  const branch = wanted ?? git(here, 'branch', '--show-current')
  const newest = branches.get(branch)
  if (newest) return { branch, newest }
  throw new SetupError(
    `${branch ? `There is no branch ${branch} where ${here} came from` : `${here} follows no branch`}. Name the one to go on with: npm run update -- ${[...branches.keys()].join(' | ')}`,
  )
}

/** The new version would lack them. */
function refuseChanged(here: string) {
  const changed = changesIn(here)
  if (changed.length === 0) return
  throw new SetupError(
    `${here} has changes that a new version would lack: ${changed.join(', ')}. Logins belong into a file of their own, as docs/server.md tells. Take the others to the branch that it came from, or undo them.`,
  )
}

function build(here: string, version: string) {
  const run = (...order: string[]) => {
    try {
      execFileSync('node', order, { cwd: version, stdio: 'inherit' })
    } catch {
      throw new SetupError('The new version cannot start here, for the reason above. Nothing has changed.')
    }
  }
  run('scripts/install.mjs')
  run('--import', 'tsx', 'scripts/buildApp.ts')
  keepScripts(here, version)
  run('--import', 'tsx', 'server/commands/tryStart.ts')
}

/** Windows that are open go on asking for the scripts of the version that they run, if it ever got so far. */
function keepScripts(left: string, next: string) {
  const built = join(left, 'dist')
  if (existsSync(built)) cpSync(built, formerBuild(join(next, 'dist')), { recursive: true })
}

function backUp(dataFolder: string, file: string) {
  const database = new Database(dataFolder)
  database.backUp(file)
  database.close()
}

/** Each would delete what the other one is making. */
function refuseSecond(home: string) {
  if (isRunning('server/commands/update.ts', readUpdates(home).pid ?? 0))
    throw new SetupError('Another update is under way. Wait until it has ended.')
}

async function goBack({ here, home, current }: Place) {
  refuseSecond(home)
  const { made, former } = readUpdates(home)
  const version = join(home, former?.version ?? '')
  if (!former || version === here || !existsSync(version)) throw new SetupError('There is no version before.')
  const { dataFolder } = readSettings(process.env)
  const [ours, theirs] = [here, version].map(each => resolve(each, dataFolder))
  await whileStopped(home, ours!, () => {
    // Data that lie inside the version before are still as it left them.
    if (ours === theirs) tellReplaced(putBack(join(home, former.backup), ours!).replaced)
    keepScripts(here, version)
    lead(current, version)
    changeUpdates(home, { made, former: undefined })
  })
  console.log(`${version} is in use again, with the data as they were before the update.`)
}

async function run([wanted]: string[]) {
  const place = findInstallation()
  await (wanted === 'back' ? goBack(place) : update(place, wanted))
}

await run(process.argv.slice(2)).catch(endWithReason)

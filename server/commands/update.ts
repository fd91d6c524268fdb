/**
 * `npm run update`: builds the newest version in a folder of its own and goes over to it; with the name of a branch behind
 * it, to that one. `npm run update -- back` puts the version before in its place again, and the data as they were then.
 */
import '../settingsFile'
import { execFileSync } from 'node:child_process'
import { cpSync, existsSync, realpathSync, rmSync } from 'node:fs'
import { freemem } from 'node:os'
import { basename, join, sep } from 'node:path'
import { Database } from '../database'
import { endWithReason, SetupError } from '../SetupError'
import { formerBuild } from '../staticFiles'
import { findDataFolder } from './existingDatabase'
import { freePath } from './freePath'
import { endServer, findInstallation, git, lead, whileStopped } from './installation'
import { changesIn, changeUpdates, readUpdates, removeMade } from './madeByUpdates'
import { putBack, tellReplaced } from './putBack'

/** Bytes that a build takes. */
const memoryOfBuild = 1_000_000_000

type Installation = ReturnType<typeof findInstallation> & { dataFolder: string }

async function update(installation: Installation, wanted?: string) {
  const { here, home, dataFolder } = installation
  const { branch, newest } = findNewest(here, wanted)
  if (newest === git(here, 'rev-parse', 'HEAD')) return console.log('This is the newest version.')
  refuseChanged(here)

  const version = freePath(join(home, newest.slice(0, 10)))
  const backup = freePath(join(home, `before-${basename(version)}.db`))
  const { made, former } = readUpdates(home)
  const names = [version, backup].map(path => basename(path))
  changeUpdates(home, { made: [...made, ...names] })
  const goOver = () => {
    // Ctrl+C ends the step that runs, and what was made so far goes, too.
    const goOn = () => {}
    process.on('SIGINT', goOn)
    try {
      git(home, 'clone', '--quiet', '--branch', branch, git(here, 'remote', 'get-url', 'origin'), version)
      build(installation, version)
      backUp(dataFolder, backup)
      changeUpdates(home, { former: { version: basename(here), backup: basename(backup) } })
      lead(installation.current, version)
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

function build({ here }: Installation, version: string) {
  const run = (...order: string[]) => {
    try {
      execFileSync('node', order, { cwd: version, stdio: 'inherit' })
    } catch {
      throw new SetupError('The new version cannot start here, for the reason above. Nothing has changed.')
    }
  }
  run('scripts/install.mjs')
  run('--import', 'tsx', 'scripts/buildApp.ts')
  cpSync(join(here, 'dist'), formerBuild(join(version, 'dist')), { recursive: true })
  run('--import', 'tsx', 'server/commands/tryStart.ts')
}

function backUp(dataFolder: string, file: string) {
  const database = new Database(dataFolder)
  database.backUp(file)
  database.close()
}

async function goBack({ here, home, current, dataFolder }: Installation) {
  const { made, former } = readUpdates(home)
  const version = join(home, former?.version ?? '')
  if (!former || version === here || !existsSync(version)) throw new SetupError('There is no version before.')
  await whileStopped(home, dataFolder, () => {
    tellReplaced(putBack(join(home, former.backup), dataFolder).replaced)
    lead(current, version)
    changeUpdates(home, { made, former: undefined })
  })
  console.log(`${version} is in use again, with the data as they were before the update.`)
}

/** Of which nothing is touched yet. */
function findAll(): Installation {
  const installation = findInstallation()
  const { here, home } = installation
  const dataFolder = realpathSync(findDataFolder())
  if (!dataFolder.startsWith(here + sep)) return { ...installation, dataFolder }
  const place = freePath(join(home, 'data'))
  throw new SetupError(
    `The data lie in ${dataFolder}, inside this version, and a new one would not have them. Stop the server, move them by "mv ${dataFolder} ${place}", and write DATA=${place} into ${home}/ostrelle.env, on a line of its own.`,
  )
}

async function run([wanted]: string[]) {
  const installation = findAll()
  await (wanted === 'back' ? goBack(installation) : update(installation, wanted))
}

await run(process.argv.slice(2)).catch(endWithReason)

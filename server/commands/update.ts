/**
 * `npm run update`: builds the newest version in a folder of its own and goes over to it. `npm run update -- back` puts
 * the version before in its place again, and the data as they were then.
 */
import '../settingsFile'
import { execFileSync } from 'node:child_process'
import { cpSync, existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { freemem } from 'node:os'
import { join, resolve } from 'node:path'
import { Database } from '../database'
import { endWithReason, SetupError } from '../SetupError'
import { readSettings } from '../settings'
import { formerBuild } from '../staticFiles'
import { endServer, findInstallation, git, lead, whileStopped } from './installation'
import { putBack, tellReplaced } from './putBack'

/** Bytes that a build takes. */
const memoryOfBuild = 1_000_000_000

interface Former {
  version: string
  /** As the data were when it was left. */
  backup: string
}

const { here, home, current } = findInstallationOrEnd()
const dataFolder = resolve(here, readSettings(process.env).dataFolder)
const formerFile = join(home, 'former.json')
const former: Former | undefined = existsSync(formerFile)
  ? JSON.parse(readFileSync(formerFile, 'utf8'))
  : undefined

async function update() {
  const [branch, mine] = [git(here, 'branch', '--show-current'), git(here, 'rev-parse', 'HEAD')]
  const [newest = ''] = git(here, 'ls-remote', 'origin', `refs/heads/${branch}`).split('\t')
  if (newest === mine) return console.log('This is the newest version.')
  const next = join(home, newest.slice(0, 10))
  rmSync(next, { recursive: true, force: true })
  git(home, 'clone', '--quiet', '--branch', branch, git(here, 'remote', 'get-url', 'origin'), next)

  const goOver = () => {
    for (const step of [['scripts/install.mjs'], ['--import', 'tsx', 'scripts/buildApp.ts']])
      execFileSync('node', step, { cwd: next, stdio: 'inherit' })
    cpSync(join(here, 'dist'), formerBuild(join(next, 'dist')), { recursive: true })
    const backup = join(home, `before-${newest.slice(0, 10)}.db`)
    rmSync(backup, { force: true })
    const database = new Database(dataFolder)
    database.backUp(backup)
    database.close()
    lead(current, next)
    forget(former)
    writeFileSync(formerFile, JSON.stringify({ version: here, backup } satisfies Former))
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
  console.log(`${next} is in use${comesAgain ? '' : ' from the next start on'}.`)
}

async function goBack() {
  if (!former) throw new SetupError('There is no version before.')
  await whileStopped(home, dataFolder, () => {
    tellReplaced(putBack(former.backup, dataFolder).replaced)
    lead(current, former.version)
    rmSync(formerFile)
  })
  console.log(`${former.version} is in use again, with the data as they were before the update.`)
}

function forget(old?: Former) {
  if (!old) return
  rmSync(old.backup, { force: true })
  if (old.version !== here) rmSync(old.version, { recursive: true, force: true })
}

function findInstallationOrEnd() {
  try {
    return findInstallation()
  } catch (error) {
    return endWithReason(error)
  }
}

await (process.argv[2] === 'back' ? goBack() : update()).catch(endWithReason)

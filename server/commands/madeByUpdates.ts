import { existsSync, readFileSync, realpathSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { git } from './installation'

/** All names are those of files and folders beside the versions. */
interface Updates {
  /** Versions and backups. Updates delete these, and nothing that they have only found. */
  made: string[]
  /** Where `-- back` leads: the version that the last update left, and the data as they were then. */
  former?: { version: string; backup: string }
  /** Of the last update, which may still run. */
  pid?: number
}

/** "0a1b2c3d4e" and "before-0a1b2c3d4e.db", with a number behind where the name was taken. */
const byUpdate = /^(before-)?[\da-f]{10}(-\d+)?(\.db(-\d+)?)?$/

const listIn = (home: string) => join(home, 'updates.json')

/** Versions before this one noted only the way back, by whole paths. */
const olderNote = (home: string) => join(home, 'former.json')

export function readUpdates(home: string): Updates {
  const list = listIn(home)
  const known: Updates = existsSync(list) ? JSON.parse(readFileSync(list, 'utf8')) : { made: [] }
  if (!existsSync(olderNote(home))) return known
  const paths: NonNullable<Updates['former']> = JSON.parse(readFileSync(olderNote(home), 'utf8'))
  const former = { version: basename(paths.version), backup: basename(paths.backup) }
  // The first version came from the operator, the one in use from the update that wrote this.
  const names = [former.version, former.backup, basename(realpathSync(join(home, 'current')))]
  const made = names.filter(name => byUpdate.test(name))
  return { made: [...new Set([...known.made, ...made])], former }
}

/** A power cut leaves the old list or the new one. */
export function changeUpdates(home: string, change: Partial<Updates>) {
  const draft = `${listIn(home)}.unfinished`
  writeFileSync(draft, JSON.stringify({ ...readUpdates(home), ...change }, null, 2))
  renameSync(draft, listIn(home))
  rmSync(olderNote(home), { force: true })
}

/** Deletes what updates have made and nobody needs any more. What somebody has put into it since is told, and stays. */
export function removeMade(home: string, needed: string[]) {
  const { made } = readUpdates(home)
  for (const name of made.filter(each => byUpdate.test(each) && !needed.includes(each))) {
    const path = join(home, name)
    const own = filesOfOthers(path)
    if (own.length > 0) console.log(`${path} is no longer used. It stays, as it holds ${own.join(', ')}.`)
    else rmSync(path, { recursive: true, force: true })
  }
  changeUpdates(home, { made: made.filter(name => needed.includes(name)) })
}

/** What an operator has changed in a version, committed or not. */
export const changesIn = (version: string): string[] => [
  ...namesIn(version, 'log', '--format=', '--name-only', 'HEAD', '--not', '--remotes', '--tags'),
  ...namesIn(version, 'diff', '--name-only', 'HEAD'),
  ...namesIn(version, 'ls-files', '--others', '--exclude-standard'),
]

/** The same, with what Git leaves out, such as data, and what lies in other branches. A version without a build was never in use. */
function filesOfOthers(path: string): string[] {
  if (!existsSync(join(path, 'dist'))) return []
  const commits = namesIn(path, 'log', '--format=', '--name-only', '--all', '--not', '--remotes', '--tags')
  const files = namesIn(path, 'ls-files', '--others', '--directory')
  const own = files.filter(name => !/^(node_modules|dist[\w-]*)\/?$/.test(name))
  return [...new Set([...changesIn(path), ...commits, ...own])]
}

const namesIn = (version: string, ...order: string[]) => [
  ...new Set(
    git(version, '-c', 'core.quotePath=off', '-c', 'core.fileMode=off', ...order)
      .split('\n')
      .filter(Boolean),
  ),
]

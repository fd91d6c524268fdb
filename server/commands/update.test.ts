/*
 * Checks updates, the way back and restores with real Git clones and child processes in a
 * temporary folder. Before the tests, the code under server and src becomes the repository origin,
 * and a test server leaves a data folder with one member. Each test lays out installations from
 * these two, runs commands in them, and looks at what they print and which files are there. The
 * tests share origin, so commits that one adds stay for those after it.
 */
import { execFileSync, spawnSync } from 'node:child_process'
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readlinkSync,
  renameSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer } from '../server.testing'

const project = join(import.meta.dirname, '../..')
const folder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
const [origin, data] = [join(folder, 'origin'), join(folder, 'data')]
afterAll(() => rmSync(folder, { recursive: true }))

const author = ['-c', 'user.name=Li', '-c', 'user.email=li@example.com']
const git = (where: string, ...order: string[]) =>
  execFileSync('git', ['-C', where, ...author, ...order], { encoding: 'utf8', stdio: 'pipe' }).trim()

/**
 * Gives the first ten characters of the commit, the same cut by which update.ts names the folder
 * of a version.
 */
function commit(where: string, name: string) {
  writeFileSync(join(where, name), 'text')
  git(where, 'add', '.')
  git(where, 'commit', '--quiet', '--message', name)
  return git(where, 'rev-parse', 'HEAD').slice(0, 10)
}

/** This program, which installs and builds itself at once. */
beforeAll(async () => {
  for (const part of ['server', 'src', 'package.json', 'tsconfig.json'])
    cpSync(join(project, part), join(origin, part), { recursive: true })
  mkdirSync(join(origin, 'scripts'))
  const modules = JSON.stringify(join(project, 'node_modules'))
  // Instead of installing, this links to the modules of the project, in the folder where the
  // script runs. As it is a link, node_modules stands in .gitignore without a slash at its end:
  // with one, Git would match only directories and take the link for a new file.
  const install = `import { symlinkSync } from 'node:fs'; symlinkSync(${modules}, 'node_modules')`
  writeFileSync(join(origin, 'scripts/install.mjs'), install)
  writeFileSync(join(origin, 'scripts/buildApp.ts'), `import { mkdirSync } from 'node:fs'; mkdirSync('dist')`)
  writeFileSync(join(origin, '.gitignore'), 'node_modules\n/dist*/\n/data/\n')
  git(folder, 'init', '--quiet', '--initial-branch', 'main', origin)
  commit(origin, 'first')
  git(origin, 'tag', 'v1')

  const server = await startTestServer({ dataFolder: data, sampleWorld: false })
  server.users.add({ nickName: '老林' }, 'phone', '13900000001')
  await server.close()
})

/** Versions beside each other, with the data of one member, as the page for operators tells. */
function install(name: string, dataFolder: string, ...how: string[]) {
  const home = join(folder, name)
  mkdirSync(home)
  git(folder, 'clone', '--quiet', ...how, origin, join(home, 'first'))
  execFileSync('node', ['scripts/install.mjs'], { cwd: join(home, 'first') })
  mkdirSync(join(home, 'first/dist'))
  symlinkSync('first', join(home, 'current'))
  // A relative DATA counts from the folder of the version: ../data lies beside the versions, data
  // inside first.
  writeFileSync(join(home, 'ostrelle.env'), `DATA=${dataFolder}\nSAMPLE_WORLD=off\n`)
  // This process still holds the file that it has closed.
  cpSync(data, join(home, 'first', dataFolder), { recursive: true })
  return home
}

/** Gives what the command says. */
function run(home: string, command: string, ...words: string[]) {
  const order = ['--import', 'tsx', `server/commands/${command}.ts`, ...words]
  // Waits until the command ends and does not throw when it fails, so a refusal can be read like
  // any other output.
  const { stdout, stderr } = spawnSync('node', order, { cwd: join(home, 'current'), encoding: 'utf8' })
  return stdout + stderr
}

/** Without what Git and SQLite note for themselves. */
const filesIn = (home: string) =>
  execFileSync('find', [home, '-name', '.git', '-prune', '-o', '-type', 'f', '-print'], { encoding: 'utf8' })
    .split('\n')
    .filter(path => !/-(wal|shm)$/.test(path))
    .sort()

test('an update that cannot go on says why, and touches nothing', () => {
  const detached = install('detached', '../data', '--branch', 'v1')
  const inside = install('inside', 'data')
  const renamed = install('renamed', '../data')
  git(join(renamed, 'first'), 'branch', '--move', 'master')
  const changed = install('changed', '../data')
  // By an update, which names versions by their commits.
  renameSync(join(changed, 'first'), join(changed, git(origin, 'rev-parse', 'HEAD').slice(0, 10)))
  rmSync(join(changed, 'current'))
  symlinkSync(git(origin, 'rev-parse', 'HEAD').slice(0, 10), join(changed, 'current'))
  // This commit also makes HEAD differ from the newest of origin. Without it, the first check
  // would end at "This is the newest version." before update looks for changes.
  commit(join(changed, 'current'), 'logins.ts')
  writeFileSync(join(changed, 'current/notes.txt'), 'mine')

  const check = () => {
    for (const [home, reason] of [
      [detached, 'follows no branch'],
      [renamed, 'There is no branch master'],
      [inside, 'The data lie in'],
      [changed, 'logins.ts, notes.txt'],
    ] as const) {
      const before = filesIn(home)
      expect(run(home, 'update')).toContain(reason)
      expect(filesIn(home)).toEqual(before)
    }
  }
  // Here detached and renamed already hold the newest commit and are refused all the same, as
  // update looks for the branch before it compares commits. At the second check all four lack a
  // commit of origin.
  check()
  commit(origin, 'news')
  check()
  expect(run(detached, 'update', 'main')).toContain('is in use')
  expect(git(join(detached, 'current'), 'branch', '--show-current')).toBe('main')
})

test('a version that has left its data in the one before begins no empty world, and leads back', () => {
  const home = install('left', 'data')
  git(folder, 'clone', '--quiet', origin, join(home, 'next'))
  symlinkSync(join(project, 'node_modules'), join(home, 'next/node_modules'))
  rmSync(join(home, 'current'))
  symlinkSync('next', join(home, 'current'))
  // No such backup is ever made here. As DATA is relative, next/data and first/data are different
  // folders, so the way back uses the data in first as they are and puts no backup over them.
  const former = { version: join(home, 'first'), backup: join(home, 'before-next.db') }
  writeFileSync(join(home, 'former.json'), JSON.stringify(former))
  const before = filesIn(home)
  // The path leads from server/commands to the server itself. It has to end on its own, as run
  // waits for it.
  expect(run(home, '../main')).toContain(`mv ${home}/first/data ${home}/data`)
  expect(filesIn(home)).toEqual(before)
  run(home, 'update', 'back')
  expect(readlinkSync(join(home, 'current'))).toBe('first')
  expect(run(home, 'club', 'find', '老林')).toContain('13900000001')
})

test('updates, the way back and restores delete only what updates have made', () => {
  const home = install('home', '../data')
  const current = () => readlinkSync(join(home, 'current'))
  const own = filesIn(home)
  const expectOwn = () => {
    const there = new Set(filesIn(home))
    expect(own.filter(path => !there.has(path))).toEqual([])
  }
  expect(run(home, 'update')).toContain('This is the newest version.')

  const second = commit(origin, 'second')
  run(home, 'update')
  expect(current()).toBe(second)
  // As versions before this one note it.
  const former = { version: join(home, 'first'), backup: join(home, `before-${second}.db`) }
  writeFileSync(join(home, 'former.json'), JSON.stringify(former))
  rmSync(join(home, 'updates.json'))
  run(home, 'update', 'back')
  expect(current()).toBe('first')
  expect(run(home, 'update', 'back')).toContain('There is no version before.')
  expectOwn()

  run(home, 'update')
  // Going back left the folder of second in its place, so the same commit now gets a name with -2.
  // Once that one is in use, the older folder is cleared away.
  expect(current()).toBe(`${second}-2`)
  expect(existsSync(join(home, second))).toBe(false)
  // Git ignores data/, so the letter does not stop the next update as a change would. The update
  // to third keeps this version as the one before; the update to fourth would remove it, but for
  // the letter.
  mkdirSync(join(home, current(), 'data'))
  writeFileSync(join(home, current(), 'data/letter'), 'of somebody')
  for (const name of ['third', 'fourth']) {
    const next = commit(origin, name)
    const told = run(home, 'update')
    expect(current()).toBe(next)
    if (name === 'fourth') expect(told).toContain('It stays, as it holds data/')
  }
  expectOwn()

  const backup = readdirSync(home).find(name => /^before-.*\.db$/.test(name))!
  for (const _ of ['monday', 'tuesday']) {
    expect(run(home, 'restore', join(home, backup))).toContain('1 members are back')
  }
  expectOwn()
  // One from the way back and one from each of the two restores, so none has overwritten another.
  expect(readdirSync(join(home, 'data')).filter(name => name.includes('replaced'))).toHaveLength(3)
})

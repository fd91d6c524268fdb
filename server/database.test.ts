/*
 * Tests how the database behaves through clean ends, backups, failures, locks and changes of
 * version, partly through `Database` itself and partly through a whole server. Files lie in one
 * temporary folder, with a subfolder for each test that needs one, and go away at the end. A
 * second connection to the same file plays the command, shell or newer server that runs beside the
 * first.
 */
import { copyFileSync, mkdirSync, mkdtempSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Libsql from 'libsql'
import { afterAll, expect, test } from 'vitest'
import { buildApp } from './app'
import { Database } from './database'
import { SetupError } from './SetupError'
import { Caller, startTestServer } from './server.testing'

const folder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
afterAll(() => rmSync(folder, { recursive: true }))

const follow = ({ database }: { database: Database }, placeId: number) =>
  database.run('INSERT INTO follows VALUES (7, ?, 0)', placeId)

test('after a clean end the database file is whole by itself', async () => {
  const [here, copy] = [join(folder, 'here'), join(folder, 'copy')]
  const server = await startTestServer({ dataFolder: here })
  for (let i = 0; i < 400; i++) follow(server, i)
  // Closing moves what still lies in the WAL file into the database file. The copy below takes
  // only the latter and would otherwise lack the latest rows.
  await server.close()
  mkdirSync(copy)
  copyFileSync(join(here, 'ostrelle.db'), join(copy, 'ostrelle.db'))
  const { app, database } = await buildApp({ dataFolder: copy })
  expect(database.all('SELECT * FROM follows')).toHaveLength(400)
  await app.close()
})

test('a backup made while the server writes has everything that was saved, for its owner alone, and replaces no file', async () => {
  const [here, file] = [join(folder, 'running'), join(folder, 'backup.db')]
  const server = await startTestServer({ dataFolder: here })
  for (let i = 0; i < 50; i++) follow(server, i)
  const running = new Database(here)
  running.backUp(file)
  // This 51st row comes after the backup, so the restored copy must hold 50.
  follow(server, 50)
  expect(() => running.backUp(file)).toThrow(SetupError)
  // The mask covers all rights of the group and of others; none may be set.
  expect(statSync(file).mode & 0o77).toBe(0)
  running.close()
  await server.close()

  const restored = join(folder, 'restored')
  mkdirSync(restored)
  copyFileSync(file, join(restored, 'ostrelle.db'))
  const { app, database } = await buildApp({ dataFolder: restored })
  expect(database.all('SELECT * FROM follows')).toHaveLength(50)
  await app.close()
})

test('what fails half way leaves nothing, also of the steps that were done', () => {
  const database = new Database()
  database.tables('rods', ['CREATE TABLE rods (name TEXT)'])
  // Called inside `fail`, this joins the outer transaction instead of committing by itself, so its
  // row is rolled back with the rest.
  const add = (name: string) => database.transaction(() => database.run('INSERT INTO rods VALUES (?)', name))
  const fail = () =>
    database.transaction(() => {
      add('before the failure')
      throw new Error('half way')
    })
  expect(fail).toThrow('half way')
  add('after it')
  expect(database.all('SELECT name FROM rods')).toEqual([{ name: 'after it' }])
  database.close()
})

test('when the disk turns read-only people go on reading, newcomers too, and learn why nothing is saved', async () => {
  const server = await startTestServer()
  const li = server.angler(10001)
  // SQLite now refuses writes on this connection with the same kind of error as for a read-only
  // file, and reads go on.
  server.database.all('PRAGMA query_only = ON')
  const newcomer = new Caller(server, '', 'another-client-0123456789abcdef0')
  expect((await newcomer.get('/v3/shop/nearShopPage')).data.records.length).toBeGreaterThan(0)
  expect((await li.get('/v2/users/center')).data.id).toBe(10001)
  expect(await li.get('/v1/water/setWaterFollowed', { ids: '18001' })).toMatchObject({
    code: 500,
    msg: '服务器暂时只能查看，无法保存',
  })
  server.database.all('PRAGMA query_only = OFF')
  expect((await li.get('/v1/water/setWaterFollowed', { ids: '18001' })).msg).toBe('已收藏')
  await server.close()
})

test('while a shell holds the database people go on reading, none waits long, and nothing ends', async () => {
  const held = join(folder, 'held')
  const server = await startTestServer({ dataFolder: held })
  const li = server.angler(10001)
  await li.get('/v2/users/center')
  const shell = new Libsql(join(held, 'ostrelle.db'))
  // Takes the write lock at once, without writing anything. In WAL mode readers are not held up by
  // it.
  shell.exec('BEGIN IMMEDIATE')
  expect((await li.get('/v2/users/center')).data.id).toBe(10001)
  const follow = async () => (await li.get('/v1/water/setWaterFollowed', { ids: '18001' })).code
  expect(await follow()).toBe(429)
  const begun = performance.now()
  // The server waits 100 milliseconds for a lock, so five tries take about half a second; the
  // limit leaves room for slow machines.
  for (let i = 0; i < 5; i++) expect(await follow()).toBe(429)
  expect(performance.now() - begun).toBeLessThan(1500)
  shell.exec('ROLLBACK')
  // The refused tries must not have left a statement waiting, or this write would fail or never be
  // settled.
  expect((await li.get('/v1/water/setWaterFollowed', { ids: '18001' })).msg).toBe('已收藏')
  shell.close()
  await server.close()
})

test('a folder or file that cannot serve ends the start with one line', async () => {
  const noFolder = join(folder, 'file')
  writeFileSync(noFolder, 'no folder')
  const noDatabase = join(folder, 'other')
  mkdirSync(noDatabase)
  writeFileSync(join(noDatabase, 'ostrelle.db'), 'no database')
  // The first is a file where a folder should be and fails the folder check; the second fails only
  // when SQLite reads the file.
  for (const dataFolder of [noFolder, noDatabase]) {
    const start = buildApp({ dataFolder })
    await expect(start).rejects.toThrow(SetupError)
    // The pattern allows no line break, so the whole message fits on one line.
    await expect(start).rejects.toThrow(/^The [^\n]+\.$/)
  }
})

test('what runs beside the server changes no tables, be it a newer one, and nothing goes on from data of a later version', async () => {
  const dataFolder = join(folder, 'versions')
  // With `asItIs` a missing database is an error and isn't created, so the server's opening below
  // still starts from nothing.
  expect(() => new Database(dataFolder, { asItIs: true })).toThrow(SetupError)
  const server = new Database(dataFolder)
  server.tables('rods', ['CREATE TABLE rods (name TEXT)'])
  const command = new Database(dataFolder, { asItIs: true })
  // All steps have run already, so there is nothing to change and the call passes.
  command.tables('rods', ['CREATE TABLE rods (name TEXT)'])
  const next = ['CREATE TABLE rods (name TEXT)', 'ALTER TABLE rods ADD COLUMN length INTEGER']
  expect(() => command.tables('rods', next)).toThrow('earlier version')
  expect(() => command.tables('reels', ['CREATE TABLE reels (name TEXT)'])).toThrow('earlier version')
  const newer = new Database(dataFolder)
  // Before its first change it must leave WAL mode for a moment, which SQLite refuses while the
  // other two connections are open.
  expect(() => newer.tables('rods', next)).toThrow('database is locked')
  newer.close()
  expect(server.all('SELECT * FROM pragma_table_info(?)', 'rods')).toHaveLength(1)
  // This connection was alone when it made its first change and doesn't ask again, so the step
  // runs although the command is still open.
  server.tables('rods', next)
  // One step is known here while the file is at version 2, so both refuse to go on.
  for (const each of [server, command])
    expect(() => each.tables('rods', next.slice(1))).toThrow('later version')
  for (const each of [server, command]) each.close()
})

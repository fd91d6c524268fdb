import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { buildApp } from '../app'
import { Database } from '../database'
import { serverName } from '../restoredServer'
import { startTestServer } from '../server.testing'
import { makeRoomFor, nameFor, removeOlder } from './keptBackups'
import { putBack } from './putBack'

const folder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
afterAll(() => rmSync(folder, { recursive: true }))

test('a backup takes the place of what is there, but not under a running server, nor from an odd file', async () => {
  const [backup, empty] = [join(folder, 'backup.db'), join(folder, 'empty.db')]
  const running = join(folder, 'running')
  const server = await startTestServer({ dataFolder: running })
  server.database.backUp(backup)
  expect(() => putBack(backup, running)).toThrow('The server still runs')
  server.users.add({ nickName: '后来的人' }, 'phone', '13900000099')
  const later = join(folder, 'later')
  mkdirSync(later)
  server.database.backUp(join(later, 'ostrelle.db'))
  await server.close()

  new Database(join(folder, 'other')).backUp(empty)
  expect(() => putBack(empty, later)).toThrow('holds no members')
  expect(() => putBack(backup, join(folder, 'missing'))).toThrow('There is no folder')
  expect(() => putBack(backup, later, 12345)).toThrow('belongs to another user')

  // Twice within a second: neither takes the other's place.
  const tries = [backup, backup].map(file => putBack(file, later))
  expect(tries.map(({ replaced }) => existsSync(replaced!))).toEqual([true, true])
  const again = await buildApp({ dataFolder: later })
  expect(again.database.all('SELECT id FROM users')).toHaveLength(tries[0]!.members)
  expect(again.users.arrive('phone', '13900000099').isNew).toBe(true)
  const name = serverName(again.database)
  await again.app.close()

  // It had not been the backup's fault.
  const undone = join(folder, 'undone')
  mkdirSync(undone)
  putBack(tries[0]!.replaced!, undone)
  const newest = await buildApp({ dataFolder: undone })
  expect(newest.users.arrive('phone', '13900000099').isNew).toBe(false)
  expect(serverName(newest.database)).not.toBe(name)
  await newest.app.close()
})

test('a data folder whose database is lost begins no empty world', async () => {
  const dataFolder = join(folder, 'lost')
  mkdirSync(dataFolder)
  writeFileSync(join(dataFolder, 'ostrelle.db-wal'), '')
  await expect(buildApp({ dataFolder })).rejects.toThrow(/holds ostrelle.db-wal, but no database/)
})

test('a week of backups stays, the oldest make room, and the newest one only goes when the next is whole', () => {
  const backups = join(folder, 'backups')
  mkdirSync(backups)
  const fileOf = (day: number) => join(backups, nameFor(new Date(2027, 0, day)))
  const write = (day: number) => writeFileSync(fileOf(day), '')
  for (let day = 1; day <= 9; day++) write(day)
  writeFileSync(join(backups, 'before-update.db'), '')
  removeOlder(fileOf(9))
  expect(readdirSync(backups)).toHaveLength(8)
  // The clock had been ahead for a week.
  write(1)
  removeOlder(fileOf(1))
  expect([1, 3, 4, 9].map(day => existsSync(fileOf(day)))).toEqual([true, false, true, true])
  makeRoomFor(fileOf(2), 100, () => 0)
  expect(readdirSync(backups)).toEqual(['before-update.db', nameFor(new Date(2027, 0, 1))])
})

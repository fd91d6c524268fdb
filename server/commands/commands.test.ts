/*
 * Tries backup, check, restore and the clearing of old backups on real files. All tests work below
 * one temporary folder, each with names of its own there, and a server is closed before its data
 * folder is copied, damaged or replaced. What a restore has brought back is told by which members
 * are known afterwards.
 */
import {
  closeSync,
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  openSync,
  readdirSync,
  rmSync,
  writeFileSync,
  writeSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import Libsql from 'libsql'
import { afterAll, expect, test } from 'vitest'
import { buildApp } from '../app'
import { Database } from '../database'
import { namedPicturesIn } from '../pictures/namedPictures'
import { serverName } from '../restoredServer'
import { SetupError } from '../SetupError'
import { startTestServer } from '../server.testing'
import { checkBackup } from './checkBackup'
import { goingAgain } from './goingAgain'
import { makeRoomFor, nameFor, removeOlder } from './keptBackups'
import { putBack } from './putBack'

const folder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
afterAll(() => rmSync(folder, { recursive: true }))

test('a backup takes the place of what is there, but not under a running server', async () => {
  const backup = join(folder, 'backup.db')
  const running = join(folder, 'running')
  const server = await startTestServer({ dataFolder: running })
  // Taken before the next member joins, while the copy in `later` is taken after. Whether his
  // number is new tells the two states apart.
  server.database.backUp(backup)
  expect(() => putBack(backup, running)).toThrow('The server still runs')
  server.users.add({ nickName: '后来的人' }, 'phone', '13900000099')
  const later = join(folder, 'later')
  mkdirSync(later)
  // Under the name of a live database, which makes `later` a data folder that can be restored
  // into.
  server.database.backUp(join(later, 'ostrelle.db'))
  await server.close()

  expect(() => putBack(backup, join(folder, 'missing'))).toThrow('There is no folder')
  expect(() => putBack(backup, later, 12345)).toThrow('belongs to another user')

  // Twice within a second: neither takes the other's place.
  const tries = [backup, backup].map(file => putBack(file, later))
  expect(tries.map(replaced => existsSync(replaced!))).toEqual([true, true])
  const again = await buildApp({ dataFolder: later })
  // New, as the backup is older than he is. Asking also adds him again.
  expect(again.users.arrive('phone', '13900000099').isNew).toBe(true)
  // The folder copied below starts with this same name, and has to have another after its
  // restores.
  const name = serverName(again.database)
  await again.app.close()

  // It had not been the backup's fault. This process still holds the files that it has closed.
  const undone = join(folder, 'undone')
  cpSync(later, undone, { recursive: true })
  // The inner call gives the path of the database it has set aside, and the outer one puts that
  // back, which undoes the restore.
  putBack(putBack(backup, undone)!, undone)
  const newest = await buildApp({ dataFolder: undone })
  expect(newest.users.arrive('phone', '13900000099').isNew).toBe(false)
  expect(serverName(newest.database)).not.toBe(name)
  await newest.app.close()
})

test('a data folder whose database is lost begins no empty world', async () => {
  const dataFolder = join(folder, 'lost')
  mkdirSync(dataFolder)
  // A write-ahead log without its database is the trace that there once was one.
  writeFileSync(join(dataFolder, 'ostrelle.db-wal'), '')
  await expect(buildApp({ dataFolder })).rejects.toThrow(/holds ostrelle.db-wal, but no database/)
})

/** Half a page in the middle of what `table` holds, as a failing disk leaves it. */
function damage(file: string, table: string) {
  const database = new Libsql(file)
  // Pages are numbered from 1, so number times size is where a page ends. OFFSET 3 picks the
  // fourth page of the table.
  const sql = 'SELECT pageno * pgsize AS place FROM dbstat WHERE name = ? LIMIT 1 OFFSET 3'
  const [page] = database.prepare(sql).all(table) as { place: number }[]
  database.close()
  const disk = openSync(file, 'r+')
  // With pages of 4096 bytes, page 10 ends at 40960, and the zeros cover 38912 to 40959, its
  // second half.
  writeSync(disk, new Uint8Array(2048), 0, 2048, page!.place - 2048)
  closeSync(disk)
}

test('a damaged copy gets no name of a backup, and is put back only if that is wanted', async () => {
  const here = join(folder, 'damaged')
  const server = await startTestServer({ dataFolder: here })
  const file = join(folder, 'whole.db')
  server.database.backUp(file)
  await server.close()
  damage(join(here, 'ostrelle.db'), 'reviews')
  // Else the photos of those reviews would go.
  expect(() => namedPicturesIn(join(here, 'ostrelle.db'))).toThrow('all photos stay')
  const next = new Database(here, { asItIs: true })
  expect(() => next.backUp(join(folder, 'next.db'))).toThrow('the data are damaged')
  next.close()
  // The prefix also catches a half-written file with something behind its name.
  expect(readdirSync(folder).filter(name => name.startsWith('next.db'))).toEqual([])

  expect(await checkBackup(file)).toBeGreaterThan(10)
  damage(file, 'reviews')
  await expect(checkBackup(file)).rejects.toThrow('is damaged')
  // With `true` the search for damage is left out. The members can still be counted, since only
  // pages of the reviews were hit.
  expect(await checkBackup(file, true)).toBeGreaterThan(10)
})

test('nothing is replaced by an odd file, nor by data of a later version', async () => {
  const [empty, later] = [join(folder, 'empty.db'), join(folder, 'later.db')]
  // A database in a new folder has no members, and the count of 0 is what gets it refused.
  new Database(join(folder, 'other')).backUp(empty)
  await expect(checkBackup(empty)).rejects.toThrow('holds no members')
  writeFileSync(join(folder, 'odd.db'), 'odd')
  await expect(checkBackup(join(folder, 'odd.db'))).rejects.toThrow(SetupError)
  // A folder does exist, but it is no file, so it gets the same answer as a missing path.
  for (const file of [join(folder, 'missing.db'), folder])
    await expect(checkBackup(file)).rejects.toThrow('There is no file')
  const server = await startTestServer()
  // One table with a higher version than a newly built server has is enough to make the backup a
  // later one.
  server.database.run("UPDATE table_versions SET version = 9 WHERE name = 'map'")
  server.database.backUp(later)
  await server.close()
  await expect(checkBackup(later)).rejects.toThrow('later version')
})

test('a restore names whom its next start deletes again', async () => {
  const [running, dataFolder] = [join(folder, 'deleting'), join(folder, 'deleted')]
  const server = await startTestServer({ dataFolder: running, sampleWorld: false })
  const { user } = server.users.arrive('phone', '13900000077')
  // A second member who is not deleted, and so must not be named below.
  server.users.arrive('phone', '13900000078')
  const backup = join(folder, 'before deletion.db')
  server.database.backUp(backup)
  server.users.remove(user.id)
  await server.close()
  cpSync(running, dataFolder, { recursive: true })
  // The database set aside here is the one that knows of the deletion; the backup put in its place
  // does not.
  const replaced = putBack(backup, dataFolder)!
  expect(goingAgain(dataFolder)).toEqual({
    members: [`member ${user.id} "${user.nickName}" 13900000077`],
    files: [replaced],
  })
  // Without that file nothing tells of the deletion any more, and the account would stay.
  rmSync(replaced)
  expect(goingAgain(dataFolder)).toEqual({ members: [], files: [] })
})

test('a week of backups stays, the oldest make room, and the newest one only goes when the next is whole', () => {
  const backups = join(folder, 'backups')
  mkdirSync(backups)
  const fileOf = (day: number, world = '5c1f') => join(backups, nameFor(new Date(2027, 0, day), world))
  // The 100 bytes matter: the steps on free room below reckon with them.
  const write = (day: number) => writeFileSync(fileOf(day), 'x'.repeat(100))
  const days = () => Array.from({ length: 31 }, (_, i) => i + 1).filter(day => existsSync(fileOf(day)))
  for (let day = 1; day <= 9; day++) write(day)
  // A server that began anew, as its disk was missing, and others beside it.
  const others = [fileOf(2, '20a7'), join(backups, 'before-update.db')]
  for (const other of others) writeFileSync(other, '')
  writeFileSync(`${fileOf(9)}.unfinished`, '')
  // A path on another file system than the backups, so that here only the number of backups
  // counts.
  const elsewhere = '/proc'
  removeOlder(fileOf(9), elsewhere)
  expect(days()).toEqual([3, 4, 5, 6, 7, 8, 9])
  // The clock had been ahead for a week.
  write(1)
  removeOlder(fileOf(1), elsewhere)
  // Day 1 has the oldest name but was just written, so it stays and day 3 goes. Seven are left
  // again.
  expect(days()).toEqual([1, 4, 5, 6, 7, 8, 9])

  // None goes in vain, nor where the disk tells of no room at all.
  expect(() => makeRoomFor(fileOf(10), 1000, () => 50)).toThrow('has no room')
  makeRoomFor(fileOf(10), 1000, () => 0)
  expect(days()).toHaveLength(7)
  // 200 are needed and 50 are free. Without day 1 there are 150, without day 4 there are 250,
  // which is enough.
  makeRoomFor(fileOf(10), 200, () => 50)
  expect(days()).toEqual([5, 6, 7, 8, 9])
  write(10)
  // Beside the data.
  removeOlder(fileOf(10), backups, () => (days().length > 4 ? 1e9 : 3e9))
  expect(days()).toEqual([7, 8, 9, 10])
  // Room never suffices here, so all go but the one just written.
  removeOlder(fileOf(10), backups, () => 0)
  expect(days()).toEqual([10])
  // The unfinished file of day 9 is gone as well, while the other world's backup and the one with
  // a name of its own were left alone.
  expect(readdirSync(backups).toSorted()).toEqual(
    [...others, fileOf(10)].map(file => basename(file)).toSorted(),
  )
})

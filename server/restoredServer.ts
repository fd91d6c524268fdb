import { randomBytes, randomInt } from 'node:crypto'
import type { Database } from './database'

const tables = 'CREATE TABLE server_name (name TEXT NOT NULL)'

/**
 * Phones note what a server has of theirs. One that begins anew has nothing, and a backup that was put back knows nothing
 * of what came after it. So either gets a name of its own, by which phones notice, and numbers that no other can have
 * given to anything in the meantime. One that ends before it is ready begins anew.
 */
export function nameServer(database: Database, now: number) {
  database.tables('server name', [`${tables}; PRAGMA application_id = ${randomInt(0x1000, 0x10000)}`])
  if (serverName(database) && !database.isPutBack) return
  database.transaction(() => {
    database.run('DELETE FROM server_name')
    database.run('INSERT INTO server_name VALUES (?)', randomBytes(6).toString('hex'))
    const numbered = "SELECT name FROM sqlite_schema WHERE sql LIKE '%AUTOINCREMENT%'"
    for (const { name } of database.all<{ name: string }>(numbered)) {
      database.run('DELETE FROM sqlite_sequence WHERE name = ?', name)
      // No server gives a thousand numbers a second for long.
      database.run('INSERT INTO sqlite_sequence VALUES (?, ?)', name, now)
    }
  })
}

export const serverName = (database: Database) =>
  database.get<{ name: string }>('SELECT name FROM server_name')?.name

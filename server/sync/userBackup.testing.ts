import type { ServerParts } from '../api'
import type { Database, SqlValue } from '../database'
import { nameServer } from '../restoredServer'

type Rows = Record<string, SqlValue>[]
export type Backup = Map<string, Rows>

const synced = ['sync_records', 'sync_operations', 'track_points', 'picture_notes']

/** For random histories, which can't start a new server for each restore: what a server has of one user. */
export const backupOf = (database: Database, userId: number, tables = synced): Backup =>
  new Map(tables.map(table => [table, database.all(`SELECT * FROM ${table} WHERE user_id = ?`, userId)]))

/** The same as if the server had been started with an earlier copy of its data. */
export function putBack({ database, now }: ServerParts, userId: number, backup: Backup) {
  for (const [table, rows] of backup) {
    database.run(`DELETE FROM ${table} WHERE user_id = ?`, userId)
    for (const row of rows) {
      const names = Object.keys(row)
      const marks = names.map(() => '?').join()
      database.run(`INSERT INTO ${table} (${names.join()}) VALUES (${marks})`, ...Object.values(row))
    }
  }
  database.isPutBack = true
  nameServer(database, now())
  database.isPutBack = false
}

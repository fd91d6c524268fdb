import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import Libsql from 'libsql'

export type SqlValue = string | number | boolean | bigint | Uint8Array | null | undefined

/** The one SQLite file. Values always travel as parameters, never inside the SQL text. */
export class Database {
  private readonly file: Libsql.Database
  private readonly statements = new Map<string, Libsql.Statement>()
  private inTransaction = false

  /** Without a folder everything stays in memory. */
  constructor(folder?: string) {
    this.file = open(folder)
    this.file.exec(
      'CREATE TABLE IF NOT EXISTS table_versions (name TEXT PRIMARY KEY, version INTEGER NOT NULL)',
    )
  }

  /**
   * Brings a feature's tables up to date: each step runs once for every file, in order.
   * Change tables by adding a step, never by editing one that has run somewhere;
   * an empty step keeps the place of one that is no longer wanted.
   */
  tables(feature: string, steps: (string | (() => void))[]) {
    const done =
      this.get<{ version: number }>('SELECT version FROM table_versions WHERE name = ?', feature)?.version ??
      0
    steps.slice(done).forEach((step, i) => {
      this.transaction(() => {
        if (typeof step === 'string') this.file.exec(step)
        else step()
        this.run('INSERT OR REPLACE INTO table_versions VALUES (?, ?)', feature, done + i + 1)
      })
    })
  }

  all<Row>(sql: string, ...values: SqlValue[]): Row[] {
    const rows = this.prepare(sql).all(values.map(bound)) as Record<string, unknown>[]
    return rows.map(withBuffers) as Row[]
  }

  get<Row>(sql: string, ...values: SqlValue[]): Row | undefined {
    // `get` would add its own measurements to the row as a field.
    return this.all<Row>(sql, ...values)[0]
  }

  run(sql: string, ...values: SqlValue[]): { changes: number; lastInsertRowid: number | bigint } {
    return this.prepare(sql).run(values.map(bound))
  }

  /** All or nothing; a transaction inside another belongs to the outer one. */
  transaction<T>(work: () => T): T {
    if (this.inTransaction) return work()
    this.inTransaction = true
    try {
      return this.file.transaction(work)()
    } finally {
      this.inTransaction = false
    }
  }

  close() {
    this.statements.clear()
    this.file.close()
  }

  private prepare(sql: string): Libsql.Statement {
    const known = this.statements.get(sql)
    if (known) return known
    const statement = this.file.prepare(sql)
    this.statements.set(sql, statement)
    return statement
  }
}

function open(folder?: string): Libsql.Database {
  if (folder) mkdirSync(folder, { recursive: true })
  const path = folder ? join(folder, 'ostrelle.db') : ':memory:'
  try {
    const file = new Libsql(path)
    // "npm run dev" may use the same file at the same time: each waits until the other has written.
    file.exec('PRAGMA busy_timeout = 2000')
    file.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON')
    return file
  } catch (cause) {
    throw new Error(`The database ${path} cannot be opened. Repair it, or move it away to start anew.`, {
      cause,
    })
  }
}

/** The driver gives binary values bare. */
function withBuffers(row: Record<string, unknown>): Record<string, unknown> {
  for (const [name, value] of Object.entries(row)) {
    if (value instanceof ArrayBuffer) row[name] = Buffer.from(value)
  }
  return row
}

/** The driver ends the whole process on a truth value and stores whole numbers as real ones. */
function bound(value: SqlValue): string | number | bigint | Uint8Array | null {
  if (value === undefined || value === null) return null
  if (typeof value === 'boolean') return value ? 1n : 0n
  if (typeof value === 'number' && Number.isSafeInteger(value)) return BigInt(value)
  if (typeof value === 'object' && !(value instanceof Uint8Array)) throw new TypeError('Not a value for SQL')
  return value
}

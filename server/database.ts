import {
  accessSync,
  chmodSync,
  constants,
  existsSync,
  mkdirSync,
  readdirSync,
  renameSync,
  rmSync,
  type Stats,
  statSync,
} from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import Libsql from 'libsql'
import { SetupError } from './SetupError'

export type SqlValue = string | number | boolean | bigint | Uint8Array | null | undefined

const fileName = 'ostrelle.db'
export const databaseFile = (folder: string) => join(folder, fileName)

/** What lay there before a backup was put back, each time: "ostrelle.db.replaced-2027-01-02-04-30-00". */
export const replacedFile = (folder: string, time: string) => `${databaseFile(folder)}.replaced-${time}`

export const replacedFiles = (folder: string): string[] =>
  readdirSync(folder)
    .filter(name => /^ostrelle\.db\.replaced-[\d-]+$/.test(name))
    .map(name => join(folder, name))

/** What is saved is on the disk before anybody hears that it is: phones don't send it again after a power cut. */
const atOnce = 'PRAGMA synchronous = FULL'
const unhurried = 'PRAGMA synchronous = NORMAL'

/**
 * Milliseconds for which each waits until another program has written to the same file. All phones wait together with the
 * server, and an open shell may hold the database for hours.
 */
const patience = { server: 100, command: 2000 }

interface Opening {
  /** For whatever runs beside the server: nothing is created or changed to fit, and a missing file is an error. */
  asItIs?: boolean
}

const tableVersions =
  'CREATE TABLE IF NOT EXISTS table_versions (name TEXT PRIMARY KEY, version INTEGER NOT NULL)'

/** The one SQLite file. Values always travel as parameters, never inside the SQL text. */
export class Database {
  private readonly file: Libsql.Database
  private readonly statements = new Map<string, Libsql.Statement>()
  private inTransaction = false

  /** Since the first step that changed its tables. */
  private isChanging = false

  /** Which file is open, whatever its path leads to by now. */
  private readonly opened?: Stats

  /** Without a folder everything stays in memory. */
  constructor(
    private readonly folder?: string,
    private readonly opening: Opening = {},
  ) {
    this.file = open(folder, opening)
    if (folder) this.opened = statSync(databaseFile(folder))
  }

  /** Whether its path still leads to the file that is open. Somebody may have moved it, or unmounted its disk. */
  get isInPlace(): boolean {
    if (!this.folder) return true
    const found = statSync(databaseFile(this.folder), { throwIfNoEntry: false })
    return found?.dev === this.opened!.dev && found.ino === this.opened!.ino
  }

  /**
   * Brings a feature's tables up to date: each step runs once for every file, in order.
   * Change tables by adding a step, never by editing one that has run somewhere.
   */
  tables(feature: string, steps: (string | (() => void))[]) {
    const done =
      this.get<{ version: number }>('SELECT version FROM table_versions WHERE name = ?', feature)?.version ??
      0
    if (done > steps.length) throw laterData(this.folder)
    if (done < steps.length && this.opening.asItIs)
      throw new SetupError(
        `The data in ${this.folder} come from an earlier version of Ostrelle. Use this command of the version that the server runs.`,
      )
    if (done < steps.length) this.beAlone()
    steps.slice(done).forEach((step, i) => {
      this.transaction(() => {
        this.run('REPLACE INTO table_versions VALUES (?, ?)', feature, done + i + 1)
        if (typeof step === 'string') this.file.exec(step)
        else step()
      })
    })
  }

  /** Fails while anybody else has the file open: a server would go on with tables that it doesn't know. */
  private beAlone() {
    if (this.isChanging) return
    this.file.exec('PRAGMA journal_mode = DELETE; PRAGMA journal_mode = WAL')
    this.isChanging = true
  }

  /** Rows in the app's values: NULL is missing, and what is called `is…` is true or false. */
  all<Row>(sql: string, ...values: SqlValue[]): Row[] {
    const rows = this.execute('all', sql, values) as Record<string, unknown>[]
    return rows.map(inAppValues) as Row[]
  }

  get<Row>(sql: string, ...values: SqlValue[]): Row | undefined {
    // `get` would add its own measurements to the row as a field.
    return this.all<Row>(sql, ...values)[0]
  }

  /** Whether there is any such row. */
  has(sql: string, ...values: SqlValue[]): boolean {
    return this.all(sql, ...values).length > 0
  }

  run(sql: string, ...values: SqlValue[]): { changes: number; lastInsertRowid: number | bigint } {
    return this.execute('run', sql, values)
  }

  /** For what may be lost, also with the power: false when the disk takes nothing more, or somebody else holds the database. */
  runIfPossible(sql: string, ...values: SqlValue[]): boolean {
    try {
      if (!this.inTransaction) this.file.exec(unhurried)
      this.run(sql, ...values)
      return true
    } catch (error) {
      if (whyNotWritten(error)) return false
      throw error
    } finally {
      if (!this.inTransaction) this.file.exec(atOnce)
    }
  }

  /** All or nothing; a transaction inside another belongs to the outer one. */
  transaction<T>(work: () => T): T {
    if (this.inTransaction) return work()
    this.inTransaction = true
    this.file.exec('BEGIN')
    try {
      const result = work()
      this.file.exec('COMMIT')
      return result
    } catch (error) {
      // A full disk has ended it already.
      if (this.file.inTransaction) this.file.exec('ROLLBACK')
      throw error
    } finally {
      this.inTransaction = false
    }
  }

  /** Reads another database, whose tables stand below this name meanwhile. */
  besides(name: string, file: string, read: () => void) {
    this.run(`ATTACH DATABASE ? AS ${name}`, file)
    try {
      read()
    } finally {
      // They would look for the tables of the next one where those of this one lay.
      this.statements.clear()
      this.run(`DETACH DATABASE ${name}`)
    }
  }

  /** How much a copy takes. */
  get usedBytes(): number {
    const sql = `SELECT (page_count - freelist_count) * page_size AS bytes
      FROM pragma_page_count, pragma_freelist_count, pragma_page_size`
    return this.get<{ bytes: number }>(sql)!.bytes
  }

  /** Writes a whole copy into a new file, while others go on reading and writing. */
  backUp(file: string) {
    if (existsSync(file)) throw new SetupError(`${file} exists already. Choose another name for the backup.`)
    // Under its own name stands only a copy that is whole.
    const draft = `${file}.unfinished`
    try {
      rmSync(draft, { force: true })
      this.run('VACUUM INTO ?', draft)
      closeToOthers(draft)
      markCopy(draft)
      // The copy, as one that is made from a damaged index is whole again.
      const damage = damageOf(draft)
      if (damage) throw new Error(`the data are damaged, ${damage}`)
      renameSync(draft, file)
    } catch (error) {
      rmSync(draft, { force: true })
      throw new SetupError(`The backup ${file} cannot be written: ${(error as Error).message}.`)
    }
  }

  /** Another number whenever somebody else has written, such as a command beside the server. */
  get writtenByOthers(): number {
    return this.get<{ data_version: number }>('PRAGMA data_version')!.data_version
  }

  /** The same in all copies, and another one wherever a server has begun anew. */
  get world(): string {
    return this.get<{ application_id: number }>('PRAGMA application_id')!.application_id.toString(16)
  }

  /** Whether this is a copy, and no server has gone on from it yet. */
  get isPutBack(): boolean {
    return this.isCopy('main')
  }

  set isPutBack(isIt: boolean) {
    this.file.exec(`PRAGMA user_version = ${isIt ? 1 : 0}`)
  }

  /** The same of one that is read `besides`. */
  isCopy = (name: string): boolean =>
    this.get<{ user_version: number }>(`PRAGMA ${name}.user_version`)?.user_version === 1

  close() {
    this.statements.clear()
    try {
      // What was written last lies in a file beside it; whoever copies the database now shall have all of it.
      this.file.exec('PRAGMA wal_checkpoint(TRUNCATE)')
    } catch (error) {
      if (!whyNotWritten(error)) throw error
      console.warn(`The disk is full: ${fileName} is whole only together with ${fileName}-wal.`)
    } finally {
      this.file.close()
    }
  }

  private execute<How extends 'all' | 'run'>(how: How, sql: string, values: SqlValue[]) {
    const statement = this.prepare(sql)
    const given = values.map(bound)
    try {
      return statement[how](given) as ReturnType<Libsql.Statement[How]>
    } catch (error) {
      // The driver leaves it waiting, and nothing that is written from then on would get out of the WAL file.
      if (isBusy(error)) this.endWaiting(() => statement.run(given))
      throw error
    }
  }

  /** Where nothing may be written the statement fails at once, and for good. */
  private endWaiting(runAgain: () => void) {
    this.file.exec('PRAGMA query_only = ON')
    try {
      runAgain()
    } catch {
      // As it should.
    } finally {
      this.file.exec('PRAGMA query_only = OFF')
    }
  }

  private prepare(sql: string): Libsql.Statement {
    const known = this.statements.get(sql)
    if (known) return known
    const statement = this.file.prepare(sql)
    this.statements.set(sql, statement)
    return statement
  }
}

/** What is wrong with a database file; nothing where all of it can be read. */
export function damageOf(file: string): string | undefined {
  const database = openExisting(file)
  try {
    const [first] = database.prepare('PRAGMA integrity_check(1)').all() as { integrity_check: string }[]
    const told = first!.integrity_check
    return told === 'ok' ? undefined : told.replace(/^\*.*\n/, '')
  } catch (error) {
    return (error as Error).message
  } finally {
    database.close()
  }
}

export const laterData = (place = '') =>
  new SetupError(
    `The data in ${place} come from a later version of Ostrelle. Use that one, or put a backup back that is older.`,
  )

/** The driver would make a missing file. */
export const openExisting = (file: string) => new Libsql(`${pathToFileURL(file)}?mode=rw`)

/** So that the server which goes on from it knows that something may have come after it. */
export function markCopy(file: string) {
  const copy = new Libsql(file)
  copy.exec('PRAGMA user_version = 1')
  copy.close()
}

/** Another server or an open shell has held the database for longer than this one waits. */
export const isBusy = (error: unknown) =>
  error instanceof Error && 'code' in error && /^SQLITE_BUSY/.test(String(error.code))

/** In words for the user, when nothing can be saved now; reading goes on meanwhile. */
export function whyNotWritten(error: unknown): string | undefined {
  const code = error instanceof Error && 'code' in error ? String(error.code) : ''
  if (isBusy(error)) return '服务器正忙，暂时无法保存，请稍后重试'
  if (code === 'SQLITE_FULL') return '服务器存储空间已满，暂时无法保存'
  return /^SQLITE_(READONLY|IOERR)/.test(code) ? '服务器暂时只能查看，无法保存' : undefined
}

function open(folder: string | undefined, { asItIs }: Opening): Libsql.Database {
  if (folder) checkFolder(folder)
  const path = folder ? databaseFile(folder) : ':memory:'
  try {
    const file = asItIs ? openExisting(path) : new Libsql(path)
    if (folder) closeToOthers(path)
    file.exec(`PRAGMA busy_timeout = ${asItIs ? patience.command : patience.server}`)
    file.exec(`${atOnce}; PRAGMA foreign_keys = ON`)
    if (!asItIs) file.exec(`PRAGMA journal_mode = WAL; ${tableVersions}`)
    return file
  } catch (error) {
    if (isBusy(error) || whyNotWritten(error)) throw error
    const reason = error instanceof Error ? error.message : error
    throw new SetupError(
      `The database ${path} cannot be used: ${reason}. Put a good copy in its place, or move it away to start anew.`,
    )
  }
}

/** SQLite would open what it cannot write, and fail at the first change, or begin an empty database in place of a lost one. */
function checkFolder(folder: string) {
  const file = databaseFile(folder)
  try {
    mkdirSync(folder, { recursive: true, mode: 0o700 })
    accessSync(folder, constants.R_OK | constants.W_OK)
    if (existsSync(file)) accessSync(file, constants.W_OK)
  } catch (error) {
    const { code } = error as NodeJS.ErrnoException
    throw new SetupError(
      `The server cannot write to its data folder ${folder} (${code}). Allow it, or choose another one with the setting DATA.`,
    )
  }
  const left = readdirSync(folder).find(name => name.startsWith(fileName))
  if (left && !existsSync(file))
    throw new SetupError(
      `${folder} holds ${left}, but no database. Put a backup back with "npm run restore -- FILE", or move ${left} away to begin anew.`,
    )
}

/** It tells where people were, and their numbers: nobody else on the machine reads it. */
function closeToOthers(file: string) {
  const { uid, mode } = statSync(file)
  if (uid === process.getuid?.() && mode & 0o77) chmodSync(file, 0o600)
}

function inAppValues(row: Record<string, unknown>): Record<string, unknown> {
  for (const [name, value] of Object.entries(row)) {
    if (value === null) row[name] = undefined
    else if (value instanceof ArrayBuffer) row[name] = Buffer.from(value)
    else if (/^is[A-Z]/.test(name)) row[name] = value === 1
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

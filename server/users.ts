/*
 * Keeps the users and their sessions in the database. `startSession` hands out a random token and
 * stores its digest, by which `ofToken` later finds the user again; both lookups go through
 * `read`, which shapes a row into a `User`. Other features register with `whenRemoved`, and
 * `remove` calls them before it deletes the user's own rows.
 */
import { createHash, randomBytes } from 'node:crypto'
import type { Database } from './database'
import { anglers } from './world/anglers'

export interface User {
  id: number
  nickName: string
  /** A path on the image host, or empty. */
  avatarUrl: string
  province: string
  city: string
  admin: boolean
}

/**
 * Both INSERT statements below give their values by position, so a column added or moved here has
 * to be matched there.
 */
const tables = `
  CREATE TABLE users (
    id INTEGER PRIMARY KEY AUTOINCREMENT, phone TEXT UNIQUE, nick_name TEXT NOT NULL,
    avatar_url TEXT NOT NULL DEFAULT '', province TEXT NOT NULL DEFAULT '', city TEXT NOT NULL DEFAULT '',
    admin INTEGER NOT NULL DEFAULT 0, created_at INTEGER NOT NULL DEFAULT 0);
  CREATE TABLE sessions (token_digest TEXT PRIMARY KEY, user_id INTEGER NOT NULL, created_at INTEGER NOT NULL);
`

/**
 * Leaves out `phone`, so a `User` never carries it.
 */
const columns = 'users.id, nick_name AS nickName, avatar_url AS avatarUrl, province, city, admin'

export class Users {
  private readonly removals: ((userId: number) => void)[] = []

  constructor(
    private readonly database: Database,
    private readonly now: () => number,
  ) {
    database.tables('users', [tables, () => this.settleAnglers()])
  }

  find(id: number): User | undefined {
    return this.read('WHERE id = ?', id)
  }

  /** Whose session this is; only a digest of the token is kept. */
  ofToken(token: string): User | undefined {
    return this.read('JOIN sessions ON sessions.user_id = users.id WHERE token_digest = ?', digest(token))
  }

  startSession(userId: number): string {
    // 32 bytes make 43 characters. The caller gets the only copy, since the token can't be worked
    // out from the stored digest.
    const token = randomBytes(32).toString('base64url')
    this.database.run('INSERT INTO sessions VALUES (?, ?, ?)', digest(token), userId, this.now())
    return token
  }

  /** A feature that keeps something of its users says here how to remove it. */
  whenRemoved(forget: (userId: number) => void) {
    this.removals.push(forget)
  }

  remove(userId: number) {
    this.database.transaction(() => {
      // Runs in the order of registration, while the user's row and sessions still exist, so a
      // callback can still look them up.
      for (const forget of this.removals) forget(userId)
      this.database.run('DELETE FROM sessions WHERE user_id = ?', userId)
      this.database.run('DELETE FROM users WHERE id = ?', userId)
    })
  }

  private read(condition: string, value: string | number): User | undefined {
    // `condition` becomes part of the SQL itself, so it has to be fixed text; whatever varies goes
    // in as `value`.
    const row = this.database.get<Omit<User, 'admin'> & { admin: number }>(
      `SELECT ${columns} FROM users ${condition}`,
      value,
    )
    // The table holds `admin` as a number, and only 1 counts as true. Without a row the result
    // stays undefined.
    return row && { ...row, admin: row.admin === 1 }
  }

  private settleAnglers() {
    for (const { id, phone, nickName, province, city, admin } of anglers) {
      this.database.run(
        'INSERT INTO users VALUES (?, ?, ?, ?, ?, ?, ?, ?)',
        ...[id, phone, nickName, `/files/angler-${id}.jpg`, province, city, admin ?? false, this.now()],
      )
    }
  }
}

/**
 * Without a salt, the same token gives the same digest each time, which the lookup by equality in
 * `ofToken` needs.
 */
const digest = (token: string) => createHash('sha256').update(token).digest('hex')

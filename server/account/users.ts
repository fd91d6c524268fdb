import { createHash, randomBytes, randomInt } from 'node:crypto'
import type { Database } from '../database'
import { anglers } from '../world/anglers'

export interface User {
  id: number
  nickName: string
  /** A path on the image host, or empty. */
  avatarUrl: string
  province: string
  city: string
  admin: boolean
}

const tables = `
  CREATE TABLE users (
    id INTEGER PRIMARY KEY AUTOINCREMENT, phone TEXT UNIQUE, wechat TEXT UNIQUE, nick_name TEXT NOT NULL,
    avatar_url TEXT NOT NULL DEFAULT '', province TEXT NOT NULL DEFAULT '', city TEXT NOT NULL DEFAULT '',
    admin INTEGER NOT NULL DEFAULT 0, created_at INTEGER NOT NULL DEFAULT 0);
  CREATE TABLE profile_proposals (
    user_id INTEGER PRIMARY KEY, nick_name TEXT, avatar_url TEXT, province TEXT, city TEXT, due_at INTEGER NOT NULL);
  CREATE TABLE sessions (token_digest TEXT PRIMARY KEY, user_id INTEGER NOT NULL, created_at INTEGER NOT NULL);
`

/** So long takes the review of a changed profile. */
const reviewTime = 60_000

const propose = `
  INSERT INTO profile_proposals VALUES (?, ?, ?, ?, ?, ?) ON CONFLICT (user_id) DO UPDATE SET
    nick_name = COALESCE(excluded.nick_name, nick_name), avatar_url = COALESCE(excluded.avatar_url, avatar_url),
    province = COALESCE(excluded.province, province), city = COALESCE(excluded.city, city),
    due_at = excluded.due_at`

const settleProposals = `
  UPDATE users SET
    nick_name = COALESCE(p.nick_name, users.nick_name), avatar_url = COALESCE(p.avatar_url, users.avatar_url),
    province = COALESCE(p.province, users.province), city = COALESCE(p.city, users.city)
  FROM profile_proposals AS p WHERE p.user_id = users.id AND p.due_at <= ?`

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

  /** Whoever comes with this proof for the first time gets an account. */
  arrive(proof: 'phone' | 'wechat', value: string): { user: User; isNew: boolean } {
    const known = this.read(`WHERE ${proof} = ?`, value)
    if (known) return { user: known, isNew: false }
    const nickName = `钓友${randomInt(1000, 10_000)}`
    const sql = `INSERT INTO users (${proof}, nick_name, created_at) VALUES (?, ?, ?)`
    const { lastInsertRowid } = this.database.run(sql, value, nickName, this.now())
    const user = this.find(Number(lastInsertRowid))
    if (!user) throw new Error('The new user is not there')
    return { user, isNew: true }
  }

  /** Takes effect after its review. What comes as it was leaves an earlier proposal standing. */
  proposeProfile(user: User, profile: Partial<Pick<User, 'nickName' | 'avatarUrl' | 'province' | 'city'>>) {
    const changes = (['nickName', 'avatarUrl', 'province', 'city'] as const).map(key =>
      profile[key] === user[key] ? undefined : profile[key],
    )
    this.database.run(propose, user.id, ...changes, this.now() + reviewTime)
  }

  startSession(userId: number): string {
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
      for (const forget of this.removals) forget(userId)
      this.database.run('DELETE FROM sessions WHERE user_id = ?', userId)
      this.database.run('DELETE FROM profile_proposals WHERE user_id = ?', userId)
      this.database.run('DELETE FROM users WHERE id = ?', userId)
    })
  }

  private read(condition: string, value: string | number): User | undefined {
    if (this.database.run(settleProposals, this.now()).changes > 0) {
      this.database.run('DELETE FROM profile_proposals WHERE due_at <= ?', this.now())
    }
    const row = this.database.get<Omit<User, 'admin'> & { admin: number }>(
      `SELECT ${columns} FROM users ${condition}`,
      value,
    )
    return row && { ...row, admin: row.admin === 1 }
  }

  private settleAnglers() {
    for (const { id, phone, nickName, province, city, admin } of anglers) {
      const avatar = `/files/angler-${id}.jpg`
      const row = [id, phone, nickName, avatar, province, city, admin ?? false, this.now()]
      this.database.run('INSERT INTO users VALUES (?, ?, NULL, ?, ?, ?, ?, ?, ?)', ...row)
    }
  }
}

const digest = (token: string) => createHash('sha256').update(token).digest('hex')

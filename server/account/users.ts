import { randomBytes } from 'node:crypto'
import { dayMs } from '../../src/base/chinaTime'
import { type EditTimes, laterEdits, notAfter, readEditTimes } from '../../src/base/editTimes'
import { jsonText } from '../../src/base/readers'
import type { Database } from '../database'
import { digest } from '../digest'
import { freeName, isNameTaken, nameKey } from './nickNames'

export interface User {
  id: number
  nickName: string
  /** A path on the image host, or empty. */
  avatarUrl: string
  province: string
  city: string
  isAdmin: boolean
}

const tables = `
  CREATE TABLE users (
    id INTEGER PRIMARY KEY AUTOINCREMENT, phone TEXT UNIQUE, wechat TEXT UNIQUE, nick_name TEXT NOT NULL,
    name_key TEXT NOT NULL, avatar_url TEXT NOT NULL DEFAULT '', province TEXT NOT NULL DEFAULT '',
    city TEXT NOT NULL DEFAULT '', admin INTEGER NOT NULL DEFAULT 0, created_at INTEGER NOT NULL,
    -- When each field of the profile was changed last, as JSON.
    edits TEXT NOT NULL DEFAULT '{}');
  CREATE INDEX users_by_name ON users (name_key);
  -- Each with the day on which it was last used. One that was signed out stays, so that its phone hears of it.
  CREATE TABLE sessions (
    token_digest TEXT PRIMARY KEY, user_id INTEGER NOT NULL, used_at INTEGER NOT NULL, by_stand_ins INTEGER NOT NULL,
    is_signed_out INTEGER NOT NULL DEFAULT 0);
`

const readEdits = jsonText(readEditTimes)

const profileFields = ['nickName', 'avatarUrl', 'province', 'city'] as const
type Profile = Partial<Pick<User, (typeof profileFields)[number]>>

/** Milliseconds after which a login that nobody has used ends. */
const longestRest = 180 * dayMs

const columns = 'id, nick_name AS nickName, avatar_url AS avatarUrl, province, city, admin AS isAdmin'

const changeProfile = `
  UPDATE users SET nick_name = coalesce(?, nick_name), avatar_url = coalesce(?, avatar_url),
    province = coalesce(?, province), city = coalesce(?, city), name_key = coalesce(?, name_key), edits = ?
  WHERE id = ?`

const ownTables = `
  SELECT tables.name FROM sqlite_schema AS tables, pragma_table_info(tables.name) AS columns
    WHERE tables.type = 'table' AND columns.name = 'user_id'`

/** As the operator knows him. */
export interface Member extends Pick<User, 'id' | 'nickName' | 'isAdmin'> {
  phone?: string
}

export class Users {
  private readonly removals: ((userId: number) => void)[] = []

  constructor(
    private readonly database: Database,
    private readonly now: () => number,
  ) {
    database.tables('users', [tables])
  }

  find(id: number): User | undefined {
    return this.read('id = ?', id)
  }

  /** Who has this number or telephone number; not who calls himself like one. */
  withNumber = (number: string): Member | undefined => this.members('id = ? OR phone = ?', number, number)[0]

  /** Whose names contain this, the newest first. */
  withName = (part: string, most: number): Member[] =>
    this.members('instr(name_key, ?) ORDER BY id DESC LIMIT ?', nameKey(part), most)

  members(condition = 'TRUE', ...values: (string | number)[]): Member[] {
    const sql = `SELECT id, phone, nick_name AS nickName, admin AS isAdmin FROM users WHERE ${condition}`
    return this.database.all(sql, ...values)
  }

  makeAdmin(id: number, isAdmin: boolean) {
    this.database.run('UPDATE users SET admin = ? WHERE id = ?', isAdmin, id)
  }

  /** "138****0007"; missing for whoever signs in otherwise. Only for the user himself. */
  maskedPhone(id: number): string | undefined {
    const { phone } = this.database.get<{ phone?: string }>('SELECT phone FROM users WHERE id = ?', id) ?? {}
    return phone?.replace(/^(\d{3})\d{4}/, '$1****')
  }

  /** Tells whoever signs in from all others, also after his account was removed; missing where nobody can. */
  proofOf(id: number): string | undefined {
    const sql = 'SELECT phone, wechat FROM users WHERE id = ?'
    const { phone, wechat } = this.database.get<{ phone?: string; wechat?: string }>(sql, id) ?? {}
    return phone || wechat ? digest(phone ? `phone ${phone}` : `wechat ${wechat}`) : undefined
  }

  /** Whose session this is; only a digest of the token is kept. */
  ofToken(token: string): User | undefined {
    const known = this.database.get<{ userId: number; usedAt: number }>(
      'SELECT user_id AS userId, used_at AS usedAt FROM sessions WHERE token_digest = ? AND is_signed_out = 0',
      digest(token),
    )
    const now = this.now()
    if (!known || known.usedAt < now - longestRest) return undefined
    if (known.usedAt < now - dayMs)
      this.database.runIfPossible(
        'UPDATE sessions SET used_at = ? WHERE token_digest = ?',
        now,
        digest(token),
      )
    return this.find(known.userId)
  }

  /** Whoever comes with this proof for the first time gets an account. */
  arrive(proof: 'phone' | 'wechat', value: string): { user: User; isNew: boolean } {
    const known = this.read(`${proof} = ?`, value)
    if (known) return { user: known, isNew: false }
    return { user: this.add({ nickName: freeName(this.database) }, proof, value), isNew: true }
  }

  /** Gets a number of his own, unless he brings one. Without a proof nobody can sign in as him. */
  add(user: Partial<User> & Pick<User, 'nickName'>, proof: 'phone' | 'wechat', value?: string): User {
    const { id, nickName, avatarUrl = '', province = '', city = '', isAdmin = false } = user
    const { lastInsertRowid } = this.database.run(
      `INSERT INTO users (id, ${proof}, nick_name, name_key, avatar_url, province, city, admin, created_at)
        VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)`,
      ...[id, value, nickName, nameKey(nickName), avatarUrl, province, city, isAdmin, this.now()],
    )
    return { id: Number(lastInsertRowid), nickName, avatarUrl, province, city, isAdmin }
  }

  /**
   * Of each field the later change holds, whichever phone it comes from, and whenever.
   * Changes nothing and says so when somebody else has the name.
   * @param told when they were changed; without it, those are new that are no longer as they were
   */
  changeProfile(user: User, profile: Profile, told?: EditTimes): boolean {
    const now = this.now()
    const changedAt = (key: (typeof profileFields)[number]) => {
      if (profile[key] === undefined) return 0
      return told ? (told[key] ?? 0) : profile[key] === user[key] ? 0 : now
    }
    return this.database.transaction(() => {
      const known = readEdits(
        this.database.get<{ edits: string }>('SELECT edits FROM users WHERE id = ?', user.id)?.edits,
      )!
      const edits = Object.fromEntries(profileFields.map(key => [key, changedAt(key)]))
      const later = laterEdits(known, notAfter(now, edits, known))
      const changes = profileFields.map(key => (later[key] ? profile[key] : undefined))
      const [name] = changes
      if (name && isNameTaken(this.database, name, user.id)) return false
      const all = JSON.stringify({ ...known, ...later })
      this.database.run(changeProfile, ...changes, name && nameKey(name), all, user.id)
      return true
    })
  }

  /** Nothing that a phone has sent before or sends late brings the former ones back. */
  resetNameAndAvatar(userId: number) {
    const name = freeName(this.database)
    this.database.run(
      `UPDATE users SET nick_name = ?, name_key = ?, avatar_url = '',
        edits = json_patch(edits, json_object('nickName', ?, 'avatarUrl', ?)) WHERE id = ?`,
      ...[name, nameKey(name), this.now(), this.now(), userId],
    )
  }

  startSession(userId: number, byStandIns = false): string {
    this.database.run(
      'DELETE FROM sessions WHERE used_at < ? AND is_signed_out = 0',
      this.now() - longestRest,
    )
    const token = randomBytes(32).toString('base64url')
    const sql = 'INSERT INTO sessions VALUES (?, ?, ?, ?, 0)'
    this.database.run(sql, digest(token), userId, this.now(), byStandIns)
    return token
  }

  /** A phone that is killed at once may forget that its user has signed out, and would show his things to the next one. */
  endSession(token: string) {
    this.database.run('UPDATE sessions SET is_signed_out = 1 WHERE token_digest = ?', digest(token))
  }

  /** On all phones, one of which may be in a stranger's hands. */
  signOut(userId: number) {
    this.database.run('UPDATE sessions SET is_signed_out = 1 WHERE user_id = ?', userId)
  }

  isSignedOut = (token: string) =>
    this.database.has('SELECT 1 FROM sessions WHERE token_digest = ? AND is_signed_out = 1', digest(token))

  /** Nobody knows who is behind them: stand-ins sign anybody in as anybody. */
  endSessionsOfStandIns() {
    this.database.run('DELETE FROM sessions WHERE by_stand_ins = 1 AND is_signed_out = 0')
  }

  /** For what doesn't just lie in a row with his `user_id`: those go by themselves, afterwards. */
  whenRemoved(forget: (userId: number) => void) {
    this.removals.push(forget)
  }

  remove(userId: number) {
    this.database.transaction(() => {
      for (const forget of this.removals) forget(userId)
      // A phone in a stranger's hands has yet to hear that it was signed out.
      this.database.run('UPDATE sessions SET user_id = 0 WHERE user_id = ? AND is_signed_out = 1', userId)
      for (const { name } of this.database.all<{ name: string }>(ownTables))
        this.database.run(`DELETE FROM ${name} WHERE user_id = ?`, userId)
      this.database.run('DELETE FROM users WHERE id = ?', userId)
    })
  }

  private read(condition: string, value: string | number): User | undefined {
    return this.database.get(`SELECT ${columns} FROM users WHERE ${condition}`, value)
  }
}

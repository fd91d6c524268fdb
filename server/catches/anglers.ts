import type { User, Users } from '../account/users'
import type { Database } from '../database'

const tables = `
  CREATE TABLE followed_anglers (
    user_id INTEGER NOT NULL, angler_id INTEGER NOT NULL, created_at INTEGER NOT NULL,
    PRIMARY KEY (user_id, angler_id));
  -- By the proof with which somebody signs in, as he may leave and come back. Without an admin the operator has done it.
  CREATE TABLE silences (
    proof TEXT PRIMARY KEY, word TEXT NOT NULL, created_at INTEGER NOT NULL, admin_id INTEGER);
`

/** Muting a banned angler doesn't lift the ban. */
const silence = `
  INSERT INTO silences VALUES (?, ?, ?, ?)
    ON CONFLICT DO UPDATE SET word = excluded.word, created_at = excluded.created_at, admin_id = excluded.admin_id
    WHERE word <> 'banned'`

/** Who is muted writes no comments, who is banned publishes no catches either. */
export type Silence = 'muted' | 'banned'

/** Who follows whom, and who may no longer write or publish. */
export class Anglers {
  constructor(
    private readonly database: Database,
    private readonly users: Users,
    private readonly now: () => number,
  ) {
    database.tables('anglers', [tables])
    users.whenRemoved(id => database.run('DELETE FROM followed_anglers WHERE angler_id = ?', id))
  }

  isFollowed(anglerId: number, by: User | undefined): boolean {
    const sql = 'SELECT 1 FROM followed_anglers WHERE user_id = ? AND angler_id = ?'
    return by !== undefined && this.database.has(sql, by.id, anglerId)
  }

  /** Says whether the angler is followed now: as is wanted, or else not as before. */
  toggleFollow(anglerId: number, by: User, wanted?: boolean): boolean {
    const sql = 'DELETE FROM followed_anglers WHERE user_id = ? AND angler_id = ?'
    const wasFollowed = this.database.run(sql, by.id, anglerId).changes > 0
    const isFollowed = wanted ?? !wasFollowed
    if (isFollowed)
      this.database.run('INSERT INTO followed_anglers VALUES (?, ?, ?)', by.id, anglerId, this.now())
    return isFollowed
  }

  silence(userId: number, word: Silence, adminId?: number) {
    const proof = this.users.proofOf(userId)
    if (!proof) return
    this.database.run(silence, proof, word, this.now(), adminId)
  }

  silenceOf = (userId: number): Silence | undefined => this.silencing(userId)?.word

  /** With who has done it. */
  silencing(userId: number): { word: Silence; adminId?: number } | undefined {
    const sql = 'SELECT word, admin_id AS adminId FROM silences WHERE proof = ?'
    return this.database.get(sql, this.users.proofOf(userId))
  }

  /** He may write and publish again. */
  endSilence(userId: number) {
    this.database.run('DELETE FROM silences WHERE proof = ?', this.users.proofOf(userId))
  }
}

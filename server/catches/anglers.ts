import type { User, Users } from '../account/users'
import type { Database } from '../database'

const tables = `
  CREATE TABLE followed_anglers (
    user_id INTEGER NOT NULL, angler_id INTEGER NOT NULL, created_at INTEGER NOT NULL,
    PRIMARY KEY (user_id, angler_id));
  CREATE TABLE silenced_anglers (user_id INTEGER PRIMARY KEY, word TEXT NOT NULL, created_at INTEGER NOT NULL);
`

/** Who is muted writes no comments, who is banned publishes no catches either. */
export type Silence = 'muted' | 'banned'

/** Who follows whom, and who may no longer write or publish. */
export class Anglers {
  constructor(
    private readonly database: Database,
    users: Users,
    private readonly now: () => number,
  ) {
    database.tables('anglers', [tables])
    users.haveRowsIn('followed_anglers', 'silenced_anglers')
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

  silence(userId: number, word: Silence) {
    this.database.run('INSERT OR REPLACE INTO silenced_anglers VALUES (?, ?, ?)', userId, word, this.now())
  }

  silenceOf(userId: number): Silence | undefined {
    const sql = 'SELECT word FROM silenced_anglers WHERE user_id = ?'
    return this.database.get<{ word: Silence }>(sql, userId)?.word
  }
}

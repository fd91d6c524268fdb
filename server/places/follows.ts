import type { User } from '../account/users'
import type { Database } from '../database'

const tables = `
  CREATE TABLE follows (
    user_id INTEGER NOT NULL, place_id TEXT NOT NULL, created_at INTEGER NOT NULL, PRIMARY KEY (user_id, place_id));
`

/** The places that people follow, of whatever kind: ids are unique over all of them. */
export class Follows {
  constructor(private readonly database: Database) {
    database.tables('follows', [tables])
  }

  has(user: User | undefined, placeId: string | number): boolean {
    const sql = 'SELECT 1 FROM follows WHERE user_id = ? AND place_id = ?'
    return user !== undefined && this.database.has(sql, user.id, String(placeId))
  }

  /** Says whether the place is followed now: as is wanted, or else not as before. */
  toggle(user: User, placeId: string, now: number, wanted?: boolean): boolean {
    const sql = 'DELETE FROM follows WHERE user_id = ? AND place_id = ?'
    const wasFollowed = this.database.run(sql, user.id, placeId).changes > 0
    const isFollowed = wanted ?? !wasFollowed
    if (isFollowed) this.database.run('INSERT INTO follows VALUES (?, ?, ?)', user.id, placeId, now)
    return isFollowed
  }

  /** Newest first; times in milliseconds. */
  of(user: User): { placeId: string; createdAt: number }[] {
    return this.database.all(
      `SELECT place_id AS placeId, created_at AS createdAt FROM follows
        WHERE user_id = ? ORDER BY created_at DESC, rowid DESC`,
      user.id,
    )
  }
}

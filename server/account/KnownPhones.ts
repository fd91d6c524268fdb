import type { Database } from '../database'
import { digest } from '../digest'

const table = `
  CREATE TABLE known_phones (
    user_id INTEGER, client TEXT, by_stand_ins INTEGER NOT NULL, PRIMARY KEY (user_id, client)) WITHOUT ROWID`

const add = `
  INSERT INTO known_phones VALUES (?, ?, ?)
    ON CONFLICT DO UPDATE SET by_stand_ins = min(by_stand_ins, excluded.by_stand_ins)`

/** From which phones each user has signed in by a code. Each has a secret id, of which only a digest is kept. */
export class KnownPhones {
  constructor(private readonly database: Database) {
    database.tables('known phones', [table])
  }

  add(userId: number, client: string, isByStandIns: boolean) {
    this.database.runIfPossible(add, userId, digest(client), isByStandIns)
  }

  /** Whether whoever has this number has signed in from there. */
  has(number: string, client: string): boolean {
    const sql = 'SELECT 1 FROM users JOIN known_phones ON user_id = users.id WHERE phone = ? AND client = ?'
    return this.database.has(sql, number, digest(client))
  }

  forget(userId: number) {
    this.database.run('DELETE FROM known_phones WHERE user_id = ?', userId)
  }

  /** Anybody may hold them, whoever he signed in as. */
  forgetThoseOfStandIns() {
    this.database.run('DELETE FROM known_phones WHERE by_stand_ins = 1')
  }
}

import type { User, Users } from '../account/users'
import type { Database } from '../database'

const tables = `
  CREATE TABLE user_reports (
    id INTEGER PRIMARY KEY AUTOINCREMENT, user_id INTEGER, created_at INTEGER NOT NULL, report TEXT NOT NULL);
  CREATE INDEX user_reports_by_user ON user_reports (user_id);
`

/** What users found wrong with species and places, for the staff to read. */
export class UserReports {
  constructor(
    private readonly database: Database,
    users: Users,
    private readonly now: () => number,
  ) {
    database.tables('user reports', [tables])
    users.haveRowsIn('user_reports')
  }

  /** A report that comes again, because its answer was lost on the way, counts once. */
  add(report: Record<string, string>, by: User | undefined) {
    const sql = `
      INSERT INTO user_reports (user_id, created_at, report) SELECT ?, ?, ?
      WHERE NOT EXISTS (SELECT 1 FROM user_reports WHERE user_id IS ? AND report = ?)`
    const text = JSON.stringify(report)
    this.database.run(sql, by?.id, this.now(), text, by?.id, text)
  }
}

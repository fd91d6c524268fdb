import type { User, Users } from '../account/users'
import type { Database } from '../database'
import { onRepeat, withDraftIds } from '../draftIds'

const tables = `
  CREATE TABLE user_reports (
    id INTEGER PRIMARY KEY AUTOINCREMENT, user_id INTEGER, created_at INTEGER NOT NULL, report TEXT NOT NULL);
  CREATE INDEX user_reports_by_user ON user_reports (user_id);
`

/** Guests report, too. */
const sender = 'IFNULL(user_id, 0)'

const insert = `
  INSERT INTO user_reports (user_id, created_at, report, draft_id)
    VALUES (?, ?, ?, ?) ${onRepeat(['report'], sender)}`

/** What users found wrong with species and places, for the staff to read. */
export class UserReports {
  constructor(
    private readonly database: Database,
    users: Users,
    private readonly now: () => number,
  ) {
    database.tables('user reports', [tables, withDraftIds('user_reports', sender)])
    users.haveRowsIn('user_reports')
  }

  /** The phone sends a report under the same `draftId` each time. */
  add(report: Record<string, string>, by?: User, draftId?: string) {
    this.database.run(insert, by?.id, this.now(), JSON.stringify(report), draftId)
  }
}

import type { User, Users } from '../account/users'
import type { Database } from '../database'
import { onRepeat, withDraftIds } from '../draftIds'
import type { Tickets } from './tickets'

const tables = `
  CREATE TABLE user_reports (
    id INTEGER PRIMARY KEY AUTOINCREMENT, user_id INTEGER, created_at INTEGER NOT NULL, report TEXT NOT NULL);
  CREATE INDEX user_reports_by_user ON user_reports (user_id);
`

type Report = Partial<Record<string, string>>

/** Guests report, too. */
const sender = 'IFNULL(user_id, 0)'

const insert = `
  INSERT INTO user_reports (user_id, created_at, report, draft_id)
    VALUES (?, ?, ?, ?) ${onRepeat(['report'], sender)}`

/** All that matters, as there is no page that shows it. */
function textOf({ note, options, sid, attach, attach1, attach2, picList }: Report, by?: User): string {
  // A 1 stands where there was nothing to choose.
  const chosen = options === '1' ? undefined : options
  const from = `${by?.nickName ?? '游客'}，编号${sid ?? '不详'}`
  return [from, chosen, note, attach, attach1, attach2, picList].filter(Boolean).join('\n')
}

/** What users found wrong with species and places, for the staff to read. */
export class UserReports {
  constructor(
    private readonly database: Database,
    users: Users,
    private readonly tickets: Tickets,
    private readonly now: () => number,
  ) {
    database.tables('user reports', [tables, withDraftIds('user_reports', sender)])
    users.haveRowsIn('user_reports')
  }

  /** The phone sends a report under the same `draftId` each time. */
  add(report: Report, by?: User, draftId?: string) {
    const isKnown = this.database.has(
      `SELECT 1 FROM user_reports WHERE ${sender} = ? AND draft_id = ?`,
      by?.id ?? 0,
      draftId,
    )
    this.database.run(insert, by?.id, this.now(), JSON.stringify(report), draftId)
    if (!isKnown) this.tickets.tellStaff(`纠错：${report.title ?? ''}`, textOf(report, by))
  }
}

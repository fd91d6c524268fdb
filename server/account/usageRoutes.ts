import { dayMs } from '../../src/base/chinaTime'
import type { ServerParts } from '../api'

const tables = `
  CREATE TABLE usage_events (action TEXT NOT NULL, title TEXT NOT NULL, user_id INTEGER, at INTEGER NOT NULL);
  CREATE INDEX usage_events_by_user ON usage_events (user_id);
`

const byTime = 'CREATE INDEX usage_events_by_time ON usage_events (at)'

/** Milliseconds, and events: no guest may fill the disk with them. */
const kept = { time: 30 * dayMs, count: 200_000 }

/** What the app reports of its use, by users and by guests. */
export function usageRoutes({ api, database }: ServerParts) {
  database.tables('usage', [tables, byTime])

  api.post('/v1/users/appLog', ({ params, user, now }) => {
    const [action, title] = [params.text('action'), params.text('title')]
    if (!action || !title) return
    database.runIfPossible('DELETE FROM usage_events WHERE at < ?', now - kept.time)
    const sql = 'INSERT INTO usage_events VALUES (?, ?, ?, ?)'
    database.runIfPossible(sql, action.slice(0, 100), title.slice(0, 500), user?.id, now)
    database.runIfPossible(
      'DELETE FROM usage_events WHERE rowid <= (SELECT max(rowid) FROM usage_events) - ?',
      kept.count,
    )
  })
}

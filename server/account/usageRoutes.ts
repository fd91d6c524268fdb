import { dayMs } from '../../src/base/chinaTime'
import type { ServerParts } from '../api'
import type { Database } from '../database'

const tables = `
  CREATE TABLE usage_events (action TEXT NOT NULL, title TEXT NOT NULL, user_id INTEGER, at INTEGER NOT NULL);
  CREATE INDEX usage_events_by_user ON usage_events (user_id);
`

const byTime = 'CREATE INDEX usage_events_by_time ON usage_events (at)'

/** Milliseconds, and events: no guest may fill the disk with them. */
const kept = { time: 30 * dayMs, count: 200_000 }

/** What the app reports of its use, by users and by guests. */
export function usageRoutes({ api, database }: ServerParts) {
  database.tables('usage', [tables, byTime, () => forgetOwnWords(database)])

  api.post('/v1/users/appLog', ({ params, user, now }) => {
    const [action, title] = [params.text('action'), params.text('title')]
    if (!action || !title) return
    database.runIfPossible('DELETE FROM usage_events WHERE at < ?', now - kept.time)
    const sql = 'INSERT INTO usage_events VALUES (?, ?, ?, ?)'
    database.runIfPossible(sql, action.slice(0, 100), withoutOwnWords(title).slice(0, 500), user?.id, now)
    database.runIfPossible(
      'DELETE FROM usage_events WHERE rowid <= (SELECT max(rowid) FROM usage_events) - ?',
      kept.count,
    )
  })
}

/**
 * How somebody calls his secret places and what he searches for is nobody's business. Either may contain anything, so it
 * ends only where the last part of the event begins.
 */
const withoutOwnWords = (title: string) =>
  title.replace(/\|名称=.*?(?=\|文件夹=[^|]*$|$)|(?<=^地图搜索):.*?(?=\|结果:\d+$|$)/s, '')

/** Those that were stored before. */
function forgetOwnWords(database: Database) {
  const sql = `SELECT rowid AS id, title FROM usage_events WHERE title LIKE '%|名称=%' OR title LIKE '地图搜索:%'`
  for (const { id, title } of database.all<{ id: number; title: string }>(sql))
    database.run('UPDATE usage_events SET title = ? WHERE rowid = ?', withoutOwnWords(title), id)
}

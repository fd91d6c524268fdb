import { setImmediate } from 'node:timers/promises'
import { dayMs, hourMs } from '../../src/base/chinaTime'
import type { Database } from '../database'
import type { DrawingOffice } from '../drawing/DrawingOffice'
import { regularly } from '../regularly'
import { namedPictures } from './namedPictures'

/**
 * So long photos stay that nothing names. One of a user that nothing has named so far may belong to a marker or a form
 * that his phone has yet to send, and may have no copy there.
 */
const stay = { guest: dayMs, user: 30 * dayMs, unsent: 400 * dayMs }

const noteNamed = `
  UPDATE picture_notes SET was_named = 1 WHERE was_named = 0 AND name IN (SELECT value FROM json_each(?))`

const forgetUnnamed = `
  DELETE FROM picture_notes WHERE name NOT IN (SELECT value FROM json_each(?))
    AND saved_at < CASE
      WHEN user_id IS NULL OR user_id IN (SELECT id FROM gone_things WHERE kind = 'users') THEN ?
      WHEN was_named = 1 THEN ? ELSE ? END`

const forgotten = 'SELECT name FROM pictures WHERE name NOT IN (SELECT name FROM picture_notes)'

/** Takes away photos that nobody needs, every hour, without holding up anybody. */
export class UnusedPictures {
  private readonly stop = regularly(hourMs, () => this.remove())
  private closed = false

  constructor(
    private readonly database: Database,
    private readonly office: DrawingOffice,
    private readonly now: () => number,
  ) {}

  close() {
    this.closed = true
    this.stop()
  }

  async remove() {
    const now = this.now()
    this.refuseMoved()
    const names = JSON.stringify(await this.named())
    if (this.closed) return
    this.refuseMoved()
    this.database.runIfPossible(noteNamed, names)
    this.database.runIfPossible(forgetUnnamed, names, now - stay.guest, now - stay.user, now - stay.unsent)
    await this.removeForgotten()
  }

  /** What lies in its place may name no photo at all. */
  private refuseMoved() {
    if (!this.database.isInPlace)
      throw new Error(
        'The database is no longer where the server opened it. All photos stay until a restart.',
      )
  }

  /** Those without notes can't be seen any more. */
  private async removeForgotten() {
    for (const { name } of this.database.all<{ name: string }>(forgotten)) {
      // SQLite reads all of a photo to give its room free.
      await setImmediate()
      if (this.closed) return
      // The same upload may have come again.
      const sql =
        'DELETE FROM pictures WHERE name = ? AND NOT EXISTS (SELECT 1 FROM picture_notes WHERE name = ?)'
      this.database.runIfPossible(sql, name, name)
    }
  }

  private async named(): Promise<string[]> {
    const [main] = this.database.all<{ file: string }>('PRAGMA database_list')
    // Without a file everything lies in this process's memory.
    if (!main?.file) return namedPictures(sql => this.database.all(sql))
    return this.office.draw(['namedPictures', main.file])
  }
}

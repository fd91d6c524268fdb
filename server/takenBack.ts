import { readEditTimes } from '../src/base/editTimes'
import { jsonText } from '../src/base/readers'
import { type CatchRow, readCatch } from './catches/catch'
import { mergeCatch, removeCatch } from './catches/changeCatch'
import { type Database, replacedFiles } from './database'
import * as lastWords from './lastWords'
import { removeReview } from './reviews/removeReview'
import type { Stores } from './stores'

/** What has gone for good. Another server may give the same numbers, but not at the same time. */
const tables = `
  CREATE TABLE gone_things (
    kind TEXT NOT NULL, id INTEGER NOT NULL, created_at INTEGER NOT NULL, PRIMARY KEY (kind, id)) WITHOUT ROWID;
  ${Object.entries({
    users: 'DELETE ON users',
    catches: 'DELETE ON catches',
    reviews: 'DELETE ON reviews',
    // An empty one may have to hold the place for answers to it.
    comments: 'UPDATE OF user_id ON comments WHEN NEW.user_id = 0',
  })
    .map(
      ([kind, event]) => `
  CREATE TRIGGER note_gone_${kind} AFTER ${event} BEGIN
    INSERT OR IGNORE INTO gone_things VALUES ('${kind}', OLD.id, OLD.created_at);
  END;`,
    )
    .join('')}
`

/** Phones know those that were taken since by their addresses alone. */
const takenPhotos = [
  `INSERT OR IGNORE INTO picture_notes (name, user_id, upload_id, saved_at, was_named)
    SELECT name, user_id, upload_id, saved_at, was_named FROM replaced.picture_notes`,
  `INSERT OR IGNORE INTO pictures (name, jpeg)
    SELECT name, jpeg FROM replaced.pictures
      WHERE name IN (SELECT name FROM main.picture_notes EXCEPT SELECT name FROM main.pictures)`,
]

const changedCatches = `
  SELECT told.*, later.edits
    FROM catches AS here JOIN replaced.catches AS later ON later.id = here.id AND later.created_at = here.created_at
    JOIN replaced.own_catches AS told ON told.id = here.id
    WHERE later.edits <> here.edits`

const readEdits = jsonText(readEditTimes)

const laterDecisions = `
  SELECT later.* FROM replaced.place_decisions AS later LEFT JOIN main.place_decisions AS here USING (place_id)
    WHERE later.decided_at > coalesce(here.decided_at, 0)`

/**
 * A backup that is put back would show to everybody again what its owners have hidden, deleted or removed since, and give
 * back what was taken from somebody. As long as the data that were replaced lie beside it, that stays as was said last.
 */
export function keepTakenBack(database: Database, stores: Stores, dataFolder?: string) {
  database.tables('gone things', [tables + lastWords.tables])
  if (!dataFolder || !database.isPutBack) return
  const { users, catches, comments, pictures } = stores

  function repeatEdits() {
    const changed = database.all<CatchRow & { edits: string }>(changedCatches)
    for (const { edits, ...row } of changed) {
      const known = catches.find(row.id, users.find(row.userId))
      if (!known) continue
      const told = readCatch(row)
      const photos = told.photos.filter(pictures.has)
      mergeCatch(stores, known, { ...told, photos }, readEdits(edits) ?? {})
    }
  }

  const removals: Record<string, (id: number) => unknown> = {
    users: id => users.remove(id),
    catches(id) {
      const sql = 'SELECT user_id AS userId FROM catches WHERE id = ?'
      const { userId = 0 } = database.get<{ userId: number }>(sql, id) ?? {}
      const known = catches.find(id, users.find(userId))
      if (known) removeCatch(stores, known)
    },
    comments: id => comments.remove(id),
    reviews: id => removeReview(stores, id),
  }

  /** A phone that has never heard of it may still send a draft whose catch was deleted. */
  function repeatWithdrawals() {
    database.run(
      'INSERT OR IGNORE INTO gone_catch_drafts SELECT user_id, draft_id FROM replaced.gone_catch_drafts',
    )
  }

  function repeatRemovals() {
    for (const [kind, remove] of Object.entries(removals)) {
      const sql = `SELECT id FROM replaced.gone_things JOIN main.${kind} USING (id, created_at) WHERE kind = ?`
      for (const { id } of database.all<{ id: number }>(sql, kind)) remove(id)
    }
  }

  function bringPhotos() {
    for (const sql of takenPhotos) database.run(sql)
  }

  /** A shop that has closed stays away, and one that was added is there. */
  function repeatDecisions() {
    const later = database.all<{ place_id: number }>(laterDecisions)
    database.run(`INSERT OR REPLACE INTO main.place_decisions ${laterDecisions}`)
    for (const { place_id } of later) stores.places.settle(place_id)
  }

  // It may be damaged, which is what the backup is for. Each step reads another part of it.
  const unread = (error: unknown) =>
    console.error('Something that was taken back since the backup may be seen again:', error)
  const readAll = (steps: (() => void)[]) => {
    for (const file of replacedFiles(dataFolder))
      try {
        database.besides('replaced', file, () => {
          // A backup in whose place another one was put before any server had used it.
          if (database.isCopy('replaced')) return
          for (const step of steps)
            try {
              database.transaction(step)
            } catch (error) {
              unread(error)
            }
        })
      } catch (error) {
        unread(error)
      }
  }
  // First, as one of the files may still have what another one says was removed.
  readAll([bringPhotos, () => lastWords.noteGiven(database)])
  const takeAgain = () => lastWords.takeAgain(database, stores)
  readAll([repeatWithdrawals, repeatRemovals, repeatEdits, takeAgain, repeatDecisions])
}

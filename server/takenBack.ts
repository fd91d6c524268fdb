import { readEditTimes } from '../src/base/editTimes'
import { jsonText } from '../src/base/readers'
import { type CatchRow, readCatch } from './catches/catch'
import { mergeCatch, removeCatch } from './catches/changeCatch'
import { type Database, replacedFiles } from './database'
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

/** What somebody has until it is taken from him. */
interface Right {
  /** Each that takes or gives it, and whom it is about. */
  events: [event: string, about: string, isTaken: string][]
  /** Takes it again from `$taken`: those of whom the replaced data say it later than the backup does. */
  repeat: string | ((stores: Stores, about: number) => void)
}

const rights: Record<string, Right> = {
  admin: {
    events: [['UPDATE OF admin ON users WHEN NEW.admin <> OLD.admin', 'NEW.id', 'NOT NEW.admin']],
    repeat: 'UPDATE main.users SET admin = 0 WHERE admin AND id IN $taken',
  },
  staff: {
    events: [
      ['DELETE ON support_staff', 'OLD.user_id', 'TRUE'],
      ['INSERT ON support_staff', 'NEW.user_id', 'FALSE'],
    ],
    repeat: ({ tickets }, id) => tickets.dismiss(id),
  },
  login: {
    events: [['DELETE ON sessions', 'OLD.token_digest', 'TRUE']],
    repeat: 'DELETE FROM main.sessions WHERE token_digest IN $taken',
  },
  phone: {
    events: [
      ['DELETE ON known_phones', "OLD.user_id || ' ' || OLD.client", 'TRUE'],
      ['INSERT ON known_phones', "NEW.user_id || ' ' || NEW.client", 'FALSE'],
    ],
    repeat: "DELETE FROM main.known_phones WHERE user_id || ' ' || client IN $taken",
  },
  voice: {
    events: [
      ['INSERT ON silences', 'NEW.proof', 'TRUE'],
      ['UPDATE ON silences', 'NEW.proof', 'TRUE'],
      ['DELETE ON silences', 'OLD.proof', 'FALSE'],
    ],
    repeat: `INSERT OR REPLACE INTO main.silences (proof, word, created_at, admin_id)
        SELECT proof, word, created_at, admin_id FROM replaced.silences WHERE proof IN $taken`,
  },
  publicity: {
    events: [
      [
        'UPDATE OF withheld_for ON catches WHEN NEW.withheld_for IS NOT OLD.withheld_for',
        'NEW.id',
        'NEW.withheld_for IS NOT NULL',
      ],
    ],
    repeat: `UPDATE main.catches SET is_shared = 0, withheld_for = later.withheld_for, withheld_by = later.withheld_by
        FROM replaced.catches AS later
        WHERE later.id = catches.id AND later.created_at = catches.created_at AND later.id IN $taken`,
  },
}

/** Who was banned and which catches were withheld before this was noted counts as said then. */
const lastWords = `
  CREATE TABLE last_words (
    right TEXT NOT NULL, about NOT NULL, is_taken INTEGER NOT NULL, said_at INTEGER NOT NULL,
    PRIMARY KEY (right, about)) WITHOUT ROWID;
  INSERT INTO last_words SELECT 'voice', proof, TRUE, created_at FROM silences;
  INSERT INTO last_words SELECT 'publicity', id, TRUE, created_at FROM catches WHERE withheld_for IS NOT NULL;
  ${Object.entries(rights)
    .flatMap(([right, { events }]) => events.map(event => [right, ...event]))
    .map(
      ([right, event, about, isTaken], i) => `
  CREATE TRIGGER note_last_word_${i} AFTER ${event} BEGIN
    INSERT OR REPLACE INTO last_words VALUES ('${right}', ${about}, ${isTaken}, unixepoch('subsec') * 1000);
  END;`,
    )
    .join('')}
`

const takenSince = (right: string) => `
  SELECT about FROM replaced.last_words AS later LEFT JOIN main.last_words AS here USING (right, about)
    WHERE right = '${right}' AND later.is_taken AND later.said_at > coalesce(here.said_at, 0)`

/** What was given doesn't come along, but nor does an older file take it. */
const givenSince = `
  INSERT INTO main.last_words SELECT * FROM replaced.last_words WHERE NOT is_taken
    ON CONFLICT DO UPDATE SET is_taken = FALSE, said_at = excluded.said_at WHERE excluded.said_at > said_at`

/** Phones know those that were taken since by their addresses alone. */
const takenPhotos = [
  `INSERT OR IGNORE INTO picture_notes (name, user_id, upload_id, saved_at, was_named)
    SELECT name, user_id, upload_id, saved_at, was_named FROM replaced.picture_notes`,
  `INSERT OR IGNORE INTO pictures (name, jpeg)
    SELECT name, jpeg FROM replaced.pictures
      WHERE name IN (SELECT name FROM main.picture_notes EXCEPT SELECT name FROM main.pictures)`,
]

/** Who has published the same draft anew still has that catch. */
const withdrawnCatches = `
  SELECT id FROM main.catches JOIN replaced.gone_catch_drafts USING (user_id, draft_id)
    WHERE id NOT IN (SELECT id FROM replaced.catches)`

const changedCatches = `
  SELECT told.*, later.edits
    FROM catches AS here JOIN replaced.catches AS later ON later.id = here.id AND later.created_at = here.created_at
    JOIN replaced.own_catches AS told ON told.id = here.id
    WHERE later.edits <> here.edits`

const readEdits = jsonText(readEditTimes)

/**
 * A backup that is put back would show to everybody again what its owners have hidden, deleted or removed since, and give
 * back what was taken from somebody. As long as the data that were replaced lie beside it, that stays as was said last.
 */
export function keepTakenBack(database: Database, stores: Stores, dataFolder?: string) {
  database.tables('gone things', [tables, lastWords])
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

  /** Versions before this one have noted no more. */
  function repeatWithdrawals() {
    for (const { id } of database.all<{ id: number }>(withdrawnCatches)) removals.catches!(id)
    // A phone that has never heard of it may still send a draft whose catch was deleted.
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

  function repeatLastWords() {
    for (const [right, { repeat }] of Object.entries(rights)) {
      const taken = takenSince(right)
      if (typeof repeat === 'string') database.run(repeat.replace('$taken', `(${taken})`))
      else for (const { about } of database.all<{ about: number }>(taken)) repeat(stores, about)
    }
  }

  // It may be damaged, which is what the backup is for. Each step reads another part of it.
  const unread = (error: unknown) =>
    console.error('Something that was taken back since the backup may be seen again:', error)
  const readAll = (steps: (() => void)[]) => {
    for (const file of replacedFiles(dataFolder))
      try {
        database.besides('replaced', file, () => {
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
  readAll([bringPhotos, () => void database.run(givenSince)])
  readAll([repeatWithdrawals, repeatRemovals, repeatEdits, repeatLastWords])
}

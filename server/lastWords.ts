import type { Database } from './database'
import type { Stores } from './stores'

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
    events: [['UPDATE OF is_signed_out ON sessions WHEN NEW.is_signed_out', 'NEW.token_digest', 'TRUE']],
    // Also where the login is later than the backup: its phone still has to hear of it.
    repeat: `INSERT OR REPLACE INTO main.sessions
        SELECT * FROM replaced.sessions WHERE is_signed_out AND token_digest IN $taken`,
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

export const tables = `
  CREATE TABLE last_words (
    right TEXT NOT NULL, about NOT NULL, is_taken INTEGER NOT NULL, said_at INTEGER NOT NULL,
    PRIMARY KEY (right, about)) WITHOUT ROWID;
  ${Object.entries(rights)
    .flatMap(([right, { events }]) => events.map(event => [right, ...event]))
    .map(
      ([right, event, about, isTaken], i) => `
  CREATE TRIGGER note_last_word_${i} AFTER ${event} BEGIN
    -- Later than what was said before, whose clock may have been ahead. "OR REPLACE" would give way to an "OR IGNORE" of
    -- whatever has set this off.
    UPDATE last_words SET is_taken = ${isTaken}, said_at = max(said_at + 1, unixepoch('subsec') * 1000)
      WHERE right = '${right}' AND about = ${about};
    INSERT INTO last_words SELECT '${right}', ${about}, ${isTaken}, unixepoch('subsec') * 1000
      WHERE NOT EXISTS (SELECT 1 FROM last_words WHERE right = '${right}' AND about = ${about});
  END;`,
    )
    .join('')}
`

const takenSince = (right: string) => `
  SELECT about FROM replaced.last_words AS later LEFT JOIN main.last_words AS here USING (right, about)
    WHERE right = '${right}' AND later.is_taken AND later.said_at > coalesce(here.said_at, 0)`

/** With its time, as whatever is said from now on has to be later. */
const note = (database: Database, isTaken: boolean) =>
  void database.run(
    `INSERT INTO main.last_words SELECT * FROM replaced.last_words WHERE is_taken = ?
      ON CONFLICT DO UPDATE SET is_taken = excluded.is_taken, said_at = excluded.said_at
        WHERE excluded.said_at > said_at`,
    isTaken,
  )

/** What was given since the backup doesn't come along, but nor does an older file take it. */
export const noteGiven = (database: Database) => note(database, false)

/** What was taken since the backup. */
export function takeAgain(database: Database, stores: Stores) {
  for (const [right, { repeat }] of Object.entries(rights)) {
    const taken = takenSince(right)
    if (typeof repeat === 'string') database.run(repeat.replace('$taken', `(${taken})`))
    else for (const { about } of database.all<{ about: number }>(taken)) repeat(stores, about)
  }
  note(database, true)
}

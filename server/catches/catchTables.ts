/*
 * Holds the SQL that `Catches` hands to the database when it is constructed: the table of catches,
 * its indexes, the notes on gone drafts, the awards and three views. Writes go to the table, while
 * lists and single catches are read through the views, which settle who sees what. The column
 * lists below are spliced into the views, so that their rows have the same names whichever view
 * they come from.
 */
import { withDraftIds } from '../draftIds'

/**
 * Goes into every view, also for catches with a hidden place. The city is therefore told to
 * everybody, and a column that gives away more of the place belongs in the next list.
 */
const everything = `
  id, user_id AS userId, species_id AS speciesId, caught_at AS caughtAt, created_at AS createdAt, weight,
  is_big AS isBig, city, is_shared AS isShared, is_place_hidden AS isPlaceHidden, about, praise_num AS praiseCount,
  comment_num AS commentCount`

const place = ['lat', 'lng', 'place_id AS placeId', 'water_id AS waterId', 'address']

/**
 * Turns `place_id AS placeId` into `CASE WHEN is_place_hidden = 0 THEN place_id END AS placeId`; a
 * column without alias, such as `lat`, keeps its name. There is no ELSE, so a hidden place reads
 * as NULL.
 */
const hidden = place.map(column => {
  const [name, alias = name] = column.split(' AS ')
  return `CASE WHEN is_place_hidden = 0 THEN ${name} END AS ${alias}`
})

/** For the catches of a place or water, in each order of their lists and with the columns that these filter by. */
const indexes = ['place_id', 'water_id'].map(
  column => `
  CREATE INDEX catches_by_day_${column} ON catches (${column}, caught_at, species_id, user_id)
    WHERE is_shared = 1 AND is_place_hidden = 0;
  CREATE INDEX catches_by_news_${column} ON catches (${column}, created_at, species_id)
    WHERE is_shared = 1 AND is_place_hidden = 0;
  CREATE INDEX catches_by_praise_${column} ON catches (${column}, praise_num, created_at, species_id)
    WHERE is_shared = 1 AND is_place_hidden = 0;
  CREATE INDEX catches_by_weight_${column} ON catches (${column}, weight, is_big, species_id)
    WHERE is_shared = 1 AND is_place_hidden = 0;`,
)

/**
 * SQLite uses a partial index only where the query's conditions imply the index's own, so those of
 * the place indexes must stay in step with `placed_catches`. AUTOINCREMENT keeps the id of a
 * deleted catch from being given to a new one. The indexes are joined with nothing between them,
 * whereas the column arrays rely on the commas that a template puts between items.
 */
export const catchTables = `
  CREATE TABLE catches (
    id INTEGER PRIMARY KEY AUTOINCREMENT, user_id INTEGER NOT NULL, species_id TEXT NOT NULL,
    caught_at INTEGER NOT NULL, created_at INTEGER NOT NULL, weight REAL, is_big INTEGER NOT NULL,
    is_shared INTEGER NOT NULL, is_place_hidden INTEGER NOT NULL, lat REAL NOT NULL, lng REAL NOT NULL,
    place_id INTEGER, water_id INTEGER, city TEXT NOT NULL, address TEXT NOT NULL, about TEXT NOT NULL,
    praise_num INTEGER NOT NULL DEFAULT 0, comment_num INTEGER NOT NULL DEFAULT 0,
    -- When its author changed each part of what he tells: see \`EditTimes\`.
    edits TEXT NOT NULL DEFAULT '{}',
    -- Why an admin has taken it from all others, and who. Then its author can't share it any more.
    withheld_for TEXT, withheld_by INTEGER);
  ${indexes.join('')}
  CREATE INDEX catches_on_map ON catches (caught_at, lat, lng) WHERE is_shared = 1 AND is_place_hidden = 0;
  CREATE INDEX catches_placed_by ON catches (user_id) WHERE is_shared = 1 AND is_place_hidden = 0;
  CREATE INDEX catches_of_user ON catches (user_id, caught_at);
  CREATE INDEX catches_of_species ON catches (species_id, created_at);
  CREATE INDEX catches_published ON catches (created_at);
  ${withDraftIds('catches')}
  -- Drafts whose catch was deleted or withdrawn: a phone that never heard of it may send them again.
  CREATE TABLE gone_catch_drafts (
    user_id INTEGER NOT NULL, draft_id TEXT NOT NULL, PRIMARY KEY (user_id, draft_id)) WITHOUT ROWID;
  CREATE TRIGGER catch_draft_gone AFTER DELETE ON catches WHEN OLD.draft_id IS NOT NULL BEGIN
    INSERT OR IGNORE INTO gone_catch_drafts VALUES (OLD.user_id, OLD.draft_id);
  END;
  CREATE TABLE catch_awards (catch_id INTEGER PRIMARY KEY REFERENCES catches ON DELETE CASCADE, title TEXT NOT NULL);

  -- For its author alone.
  CREATE VIEW own_catches AS SELECT ${everything}, ${place} FROM catches;
  -- For everybody: without the place where its author hides it.
  CREATE VIEW shared_catches AS SELECT ${everything}, ${hidden} FROM catches WHERE is_shared = 1;
  -- What counts at a place or water.
  CREATE VIEW placed_catches AS SELECT ${everything}, ${place} FROM catches
    WHERE is_shared = 1 AND is_place_hidden = 0;
`

/**
 * Gives the rows of a table the id that the phone has chosen for what it sends. What it sends again, since the answer
 * was lost, then finds its row by `onRepeat` and takes its place, with all that was added meanwhile.
 */
export const withDraftIds = (table: string, owner = 'user_id') => `
  ALTER TABLE ${table} ADD COLUMN draft_id TEXT;
  CREATE UNIQUE INDEX ${table}_of_drafts ON ${table} (${owner}, draft_id);
`

/** Ends an INSERT: what becomes of these columns when the row is there already. */
export const onRepeat = (columns: readonly string[], owner = 'user_id') =>
  `ON CONFLICT (${owner}, draft_id) DO UPDATE SET ${columns.map(name => `${name} = excluded.${name}`)}`

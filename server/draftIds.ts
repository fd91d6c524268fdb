/**
 * Adds a column for the id that the phone chose for what it sends. When the answer was lost, the phone
 * sends it again under the same id, and `onRepeat` changes the row instead of adding another.
 */
export const withDraftIds = (table: string, owner = 'user_id') => `
  ALTER TABLE ${table} ADD COLUMN draft_id TEXT;
  CREATE UNIQUE INDEX ${table}_of_drafts ON ${table} (${owner}, draft_id);
`

/** Ends an INSERT. These columns are written anew when the row is there already. */
export const onRepeat = (columns: readonly string[], owner = 'user_id') =>
  `ON CONFLICT (${owner}, draft_id) DO UPDATE SET ${columns.map(name => `${name} = excluded.${name}`)}`

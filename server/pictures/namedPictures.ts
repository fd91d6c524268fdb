import { openExisting } from '../database'

/** Wherever a photo may be named: in any text but those of large tables that never do so. */
const textColumns = `
  SELECT tables.name AS "table", columns.name AS "column"
    FROM sqlite_schema AS tables, pragma_table_info(tables.name) AS columns
    WHERE tables.type = 'table' AND tables.name NOT IN ('pictures', 'picture_notes', 'track_points')
      AND columns.type NOT IN ('INTEGER', 'REAL', 'BLOB')`

/** What is damaged is often read as if it were empty, and would name no photo. */
const damage = `
  SELECT quick_check AS found FROM sqlite_schema AS tables, pragma_quick_check(tables.name)
    WHERE tables.type = 'table' AND tables.name NOT IN ('pictures', 'track_points') AND quick_check <> 'ok'`

/** The names of all stored photos that anything in the database shows. */
export function namedPictures(rowsOf: <Row>(sql: string) => Iterable<Row>): string[] {
  for (const { found } of rowsOf<{ found: string }>(damage))
    throw new Error(`The data are damaged, and all photos stay: ${found}`)
  const names = new Set<string>()
  for (const { table, column } of [...rowsOf<{ table: string; column: string }>(textColumns)]) {
    const sql = `SELECT "${column}" AS text FROM "${table}" WHERE "${column}" LIKE '%.jpg%'`
    for (const { text } of rowsOf<{ text: string }>(sql))
      for (const [name] of text.matchAll(/[0-9a-f]{24}\.jpg/g)) names.add(name)
  }
  return [...names]
}

/** The same for a file that the server has open: reading it all takes a second or more. */
export function namedPicturesIn(file: string): string[] {
  const database = openExisting(file)
  try {
    // All of it as it is at one moment.
    database.exec('PRAGMA query_only = ON; BEGIN')
    return namedPictures(sql => database.prepare(sql).iterate() as never)
  } finally {
    database.close()
  }
}

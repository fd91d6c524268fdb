import { dayMs } from '../../src/base/chinaTime'
import { type Wgs84, wgs84 } from '../../src/base/coordinates'
import type { Database } from '../database'
import { ExpiringMap } from '../ExpiringMap'
import type { Catch } from './catch'

/** A photo that is to become a catch. */
export interface QuickCatch {
  id: number
  userId: number
  /** Of the photo as the camera stored it. */
  hash: string
  /** On the image host. */
  picture: string
  /** Where and when it was taken, as far as it told. */
  position?: Wgs84
  takenAt?: number
  /** Whether somebody has looked at it; an unknown fish stays without a species. */
  isLookedAt: boolean
  speciesId?: string
  /** In words for its angler, when it may show a fish that nobody may take home. */
  warning?: string
  /** Once it is one. */
  catchId?: number
  /** The photo was published by the form, not from this card. */
  isInForm: boolean
}

type PhotoNotes = Pick<QuickCatch, 'position' | 'takenAt'>

type QuickCatchRow = Omit<QuickCatch, 'position'> & { lat?: number; lng?: number }

/** Whoever deletes the catch may hand over its photo again. */
const tables = `
  CREATE TABLE quick_catches (
    id INTEGER PRIMARY KEY AUTOINCREMENT, user_id INTEGER NOT NULL, hash TEXT NOT NULL, picture TEXT NOT NULL,
    lat REAL, lng REAL, taken_at INTEGER, is_looked_at INTEGER NOT NULL DEFAULT 0, species_id TEXT, warning TEXT,
    catch_id INTEGER REFERENCES catches ON DELETE CASCADE, is_in_form INTEGER NOT NULL DEFAULT 0, UNIQUE (user_id, hash));
  CREATE INDEX quick_catches_by_catch ON quick_catches (catch_id);
`

const select = `
  SELECT id, user_id AS userId, hash, picture, lat, lng, taken_at AS takenAt, is_looked_at AS isLookedAt,
    species_id AS speciesId, warning, catch_id AS catchId, is_in_form AS isInForm FROM quick_catches`

export class QuickCatches {
  /** What the phone says of a photo before it uploads it; `add` asks for it soon after. */
  private readonly notes: ExpiringMap<PhotoNotes>

  constructor(
    private readonly database: Database,
    now: () => number,
  ) {
    this.notes = new ExpiringMap(now, dayMs)
    database.tables('quick catches', [tables])
  }

  /** For him alone: others, who see only the photo, could learn from it where it was taken. */
  notePhoto(userId: number, picture: string, notes: PhotoNotes) {
    this.notes.set(`${userId} ${picture}`, notes)
  }

  /** The same photo is taken once, however often the phone sends it. */
  add(userId: number, hash: string, picture: string): QuickCatch {
    const { position, takenAt } = this.notes.get(`${userId} ${picture}`) ?? {}
    this.database.run(
      `INSERT OR IGNORE INTO quick_catches (user_id, hash, picture, lat, lng, taken_at)
        VALUES (?, ?, ?, ?, ?, ?)`,
      ...[userId, hash, picture, position?.lat, position?.lng, takenAt],
    )
    return this.one('user_id = ? AND hash = ?', userId, hash)!
  }

  find = (id: number, userId: number) => this.one('id = ? AND user_id = ?', id, userId)

  /** The latest first. */
  waitingOf = (userId: number): QuickCatch[] =>
    this.all('user_id = ? AND catch_id IS NULL ORDER BY id DESC LIMIT 100', userId)

  isSaved = (userId: number, hash: string) =>
    this.one('user_id = ? AND hash = ? AND catch_id IS NOT NULL', userId, hash) !== undefined

  named(id: number, { speciesId, warning }: Pick<QuickCatch, 'speciesId' | 'warning'>) {
    this.database.run(
      'UPDATE quick_catches SET is_looked_at = 1, species_id = ?, warning = ? WHERE id = ?',
      ...[speciesId, warning, id],
    )
  }

  /** Notes the photos of a catch that came by the form, so that `isSaved` knows them, too. */
  noteCatch({ id, userId, photos }: Catch, hashes: ReadonlyMap<string, string | undefined>) {
    this.database.run(
      'DELETE FROM quick_catches WHERE catch_id = ? AND picture NOT IN (SELECT value FROM json_each(?))',
      ...[id, JSON.stringify(photos)],
    )
    for (const picture of photos)
      if (hashes.get(picture))
        this.database.run(
          `INSERT INTO quick_catches (user_id, hash, picture, is_looked_at, catch_id, is_in_form)
            VALUES (?, ?, ?, 1, ?, 1) ON CONFLICT DO UPDATE
            SET picture = excluded.picture, catch_id = excluded.catch_id, is_in_form = 1
            WHERE catch_id IS NOT excluded.catch_id`,
          ...[userId, hashes.get(picture), picture, id],
        )
  }

  /** Makes a catch of it, once. */
  save({ id }: QuickCatch, publish: () => number): number {
    return this.database.transaction(() => {
      const catchId = publish()
      this.database.run('UPDATE quick_catches SET catch_id = ? WHERE id = ?', catchId, id)
      return catchId
    })
  }

  remove({ id }: QuickCatch) {
    this.database.run('DELETE FROM quick_catches WHERE id = ?', id)
  }

  private one = (condition: string, ...values: (string | number)[]): QuickCatch | undefined =>
    this.all(condition, ...values)[0]

  private all(condition: string, ...values: (string | number)[]): QuickCatch[] {
    const rows = this.database.all<QuickCatchRow>(`${select} WHERE ${condition}`, ...values)
    return rows.map(({ lat, lng, ...rest }) => ({
      ...rest,
      position: lat === undefined || lng === undefined ? undefined : wgs84(lat, lng),
    }))
  }
}
